// Groups: founded, changed, joined and left.
import { vi } from 'vitest';
import { ModifyAnchorState } from '../broadcast/modify_anchor_page';
import { GroupCommand } from '../message/group/group_command';
import { JoinGroupWidget, joinGroup } from '../message/group/join_group_widget';
import { Elsewhere, open, openPages } from '../phone_for_test';
import { backend } from './connected_phone_for_test';
import { confirm, groupPage, grouped, picking, show, somebody, truth, type Row } from './deed_for_test';

export const groups: Row[] = [
  [
    'founding a group',
    'POST group',
    async (self) => {
      const state = await picking(self, 'found');
      const own = () => backend.world.groups.of(self);
      return { tap: () => state.act(), count: () => own().length, isSeen: () => own()[0].members.size === 2 };
    },
  ],
  [
    'members of a new group',
    'POST group/member',
    async (self) => {
      const state = await picking(self, 'found');
      const own = () => backend.world.groups.of(self);
      return {
        tap: () => state.act(),
        count: () => truth(own()[0]?.members.size === 2 && own().length === 1),
      };
    },
  ],
  [
    'more members',
    'POST group/member',
    async (self) => {
      const { row, group } = grouped(self);
      const state = await picking(self, 'add', group);
      return { tap: () => state.act(), count: () => truth(row.members.size === 2) };
    },
  ],
  [
    'fewer members',
    'DELETE group/remove',
    async (self) => {
      const { row, group } = grouped(self, somebody(), somebody());
      const state = await picking(self, 'remove', group);
      // Without anybody left, the group would end.
      state.toggle(state.candidates[0]);
      return { tap: () => state.act(), count: () => truth(row.members.size === 2) };
    },
  ],
  [
    'the last other member removed',
    'DELETE group',
    async (self) => {
      const { row, group } = grouped(self, somebody());
      const state = await picking(self, 'remove', group);
      const tap = () => {
        void state.act();
        confirm();
      };
      return { tap, count: () => truth(backend.world.groups.find(row.id) === undefined) };
    },
  ],
  [
    'dissolving a group',
    'DELETE group',
    (self) => {
      const { row, group } = grouped(self, somebody());
      const page = groupPage(group);
      const tap = () => {
        void page.askToLeave();
        confirm();
      };
      return { tap, count: () => truth(backend.world.groups.find(row.id) === undefined) };
    },
  ],
  [
    'leaving a group',
    'DELETE member',
    (self) => {
      const { row, group } = grouped(somebody(), self);
      const page = groupPage(group);
      const tap = () => {
        void page.askToLeave();
        confirm();
      };
      return { tap, count: () => truth(!row.members.has(self.id)) };
    },
  ],
  [
    'a name for a group',
    'PUT group/name',
    (self) => {
      const { row, group } = grouped(self);
      return {
        tap: () => groupPage(group).doGroupName('新群名'),
        count: () => truth(row.name === '新群名'),
        isSeen: () => group.name === '新群名',
      };
    },
  ],
  [
    'a notice in a group',
    'PUT group/notice',
    (self) => {
      const { row } = grouped(self);
      const callback = vi.fn();
      const state = show(
        (page) => new ModifyAnchorState(page, { kind: 'groupNotice', id: row.id, callback }),
      );
      state.type('新公告');
      return {
        tap: () => state.save(),
        count: () => truth(row.notice === '新公告'),
        isSeen: () => callback.mock.calls.length > 0,
      };
    },
  ],
  [
    'who may invite',
    'PUT group/invite',
    (self) => {
      const { row, group } = grouped(self);
      const page = groupPage(group);
      return {
        tap: () => page.doGroupInvite(),
        count: () => truth(!row.invite),
        isSeen: () => !page.takesInvitations,
      };
    },
  ],
  [
    'muting a group',
    'PUT group/ban',
    (self) => {
      const { row, group } = grouped(self);
      const page = groupPage(group);
      return { tap: () => page.doGroupBan(), count: () => truth(row.ban), isSeen: () => page.isMuted };
    },
  ],
  [
    'the own name in a group',
    'PUT member/nickname',
    (self) => {
      const { row, group } = grouped(self);
      const page = groupPage(group);
      return {
        tap: () => page.doGroupRemark('小安'),
        count: () => truth(row.members.get(self.id)?.nickname === '小安'),
        isSeen: () => page.self?.nickname === '小安',
      };
    },
  ],
  [
    'no notices from a group',
    'PUT member/mute',
    (self) => {
      const { row, group } = grouped(self);
      const page = groupPage(group);
      return {
        tap: () => page.doGroupMute(),
        count: () => truth(row.members.get(self.id)?.mute === true),
        isSeen: () => page.self?.mute === true,
      };
    },
  ],
  [
    'what a command invites into',
    'POST group/commandInfo',
    () => {
      const { row } = grouped(somebody());
      return {
        tap: () => GroupCommand.getGroupCommand({ command: row.command, isCertain: true }, true),
        count: () => truth(openPages().includes(JoinGroupWidget)),
      };
    },
    { endsWithBack: true },
  ],
  [
    'joining a group by its command',
    'POST member',
    (self) => {
      const { row, group } = grouped(somebody());
      const invitation = open(Elsewhere, {});
      return {
        tap: () => joinGroup(invitation, group, row.command),
        count: () => truth(row.members.has(self.id)),
      };
    },
  ],
];
