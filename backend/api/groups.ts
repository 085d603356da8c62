// Chat groups: who is in them, what they are called, and who may do what.
import { Refusal, type Api, type Call } from '../api';
import type { Group, Membership } from '../world/groups';
import { userGrade, type Member } from '../world/members';

/** What members are told of, by the number under which clients know it. */
const INVITED = 200;
const DISSOLVED = 202;
const MUTED = 203;
const UNMUTED = 204;
/**
 * Goes out with the userId of the member concerned, unlike MUTED and UNMUTED, which speak of the
 * whole group and carry no text.
 */
const MEMBER_MUTED = 205;
const MEMBER_UNMUTED = 206;
const REMOVED = 207;
/**
 * Sent to the newcomers, while INVITED tells those who were in the group before them.
 */
const INVITED_YOU = 208;
const RENAMED = 209;
const NOTICE = 210;
const LEFT = 211;
const INVITING = 212;

/**
 * A group may reach exactly this size; bringIn refuses what would go beyond it.
 */
const MOST_MEMBERS = 500;

/**
 * Handlers get their group through ownGroup when membership is enough and through ruledGroup when
 * only the owner may act. They change the group or membership object in place and then mostly tell
 * the members through messages.tellGroup. Where people leave the group, the order of telling and
 * deleting decides who can still be reached.
 */
export function groupRoutes(api: Api) {
  const { world, messages } = api;
  const { members, groups } = world;

  function ownGroup({ fields, member }: Call, key: 'id' | 'groupId' = 'id') {
    const self = member();
    const group = groups.find(fields.text(key));
    const membership = group?.members.get(self.id);
    // An unknown group and one that the caller isn't in get the same answer. The membership handed
    // back is the stored object itself, so setting its fields changes the group.
    if (!group || !membership) throw new Refusal('您不在该群');
    return { self, group, membership, isOwner: group.ownerId === self.id };
  }

  function ruledGroup(call: Call, key?: 'groupId') {
    // An omitted key arrives as undefined, which makes ownGroup fall back to "id".
    const own = ownGroup(call, key);
    if (!own.isOwner) throw new Refusal('只有群主可以操作');
    return own;
  }

  // Takes an entry of the members map as it comes. An empty nickname falls back to the username,
  // which is how clearing it in member/nickname takes effect.
  const person = ([id, { nickname, mute, ban }]: [string, Membership]) => {
    const member = members.get(id);
    return {
      userId: id,
      nickname: nickname || member.username,
      face: member.face,
      sex: member.sex,
      userLevel: userGrade(member),
      mute,
      ban,
    };
  };
  const membersOf = (group: Group) => [...group.members].map(person);
  /** Who holds a group's command may see whom they would join. */
  const invited = new WeakMap<Group, Set<string>>();

  // The card depends on the viewer: mute is their own setting, false if they aren't a member,
  // while ban belongs to the group. The members travel as JSON text inside the card.
  function card(group: Group, viewer: Member) {
    const { id, name, notice, ban, invite, addTime } = group;
    const mute = group.members.get(viewer.id)?.mute ?? false;
    return { id, name, notice, ban, invite, addTime, mute, members: JSON.stringify(membersOf(group)) };
  }

  const selected = ({ fields }: Call) =>
    [...new Set(fields.text('userId', '').split(','))].flatMap((id) => members.find(id) ?? []);

  function bringIn(group: Group, inviter: Member, newcomers: Member[]) {
    const fresh = newcomers.filter(({ id }) => !group.members.has(id));
    // Someone who is already in the group joins without effect: no refusal and no messages.
    if (fresh.length === 0) return;
    // Checked for all newcomers together before the first one joins, so it is all or nothing: 498
    // members take 2 more, but with 3 nobody gets in.
    if (group.members.size + fresh.length > MOST_MEMBERS) throw new Refusal('群成员已满');
    // Has to be collected before the joins, or the newcomers would be told of their own arrival as
    // well.
    const before = [...group.members.keys()].map((id) => members.get(id));
    for (const member of fresh) groups.join(group, member);
    const people = fresh.map(({ id, username }) => ({ userId: id, nickname: username }));
    const by = { userId: inviter.id, nickname: inviter.username };
    messages.tellGroup(group, INVITED, inviter, JSON.stringify({ ...by, members: people }), before);
    messages.tellGroup(group, INVITED_YOU, inviter, JSON.stringify(by), fresh);
  }

  api.get('group/my', ({ member }) => groups.of(member()).map((group) => card(group, member())));
  api.get('group', (call) => {
    const { group, self } = ownGroup(call);
    return card(group, self);
  });
  api.post('group', ({ fields, member }) => {
    const name = fields.text('name').trim();
    if (!name) throw new Refusal('请输入群昵称');
    return card(groups.create(member(), name), member());
  });
  api.delete('group', (call) => {
    const { group, self } = ruledGroup(call);
    // Told first, while the group and its members still exist to be addressed.
    messages.tellGroup(group, DISSOLVED, self);
    groups.dissolve(group);
  });

  api.get('group/command', (call) => ownGroup(call).group.command);
  api.post('group/commandInfo', ({ fields, member }) => {
    const self = member();
    const group = groups.byCommand(fields.text('command'));
    // Remembers the caller for member/list, which then shows them the members before they join.
    // The weak map holds no group alive, so a dissolved one can be collected together with its
    // set.
    if (group) invited.set(group, (invited.get(group) ?? new Set()).add(self.id));
    return { state: group !== undefined, data: group ? card(group, self) : null };
  });

  api.put('group/name', (call) => {
    const { group, self } = ruledGroup(call);
    const name = call.fields.text('name').trim();
    if (!name) throw new Refusal('请输入群昵称');
    group.name = name;
    messages.tellGroup(group, RENAMED, self, name);
  });
  api.put('group/notice', (call) => {
    const { group, self } = ruledGroup(call);
    group.notice = call.fields.text('notice');
    messages.tellGroup(group, NOTICE, self, group.notice);
  });
  api.put('group/ban', (call) => {
    const { group, self } = ruledGroup(call);
    group.ban = call.fields.truth('ban');
    // Reads the value just stored, so the assignment must come first for the right message to be
    // chosen.
    messages.tellGroup(group, group.ban ? MUTED : UNMUTED, self);
  });
  api.put('group/invite', (call) => {
    const { group, self } = ruledGroup(call);
    group.invite = call.fields.truth('invite');
    messages.tellGroup(group, INVITING, self, String(group.invite));
  });

  api.post('group/member', (call) => {
    const { group, self, isOwner } = ownGroup(call, 'groupId');
    if (!isOwner && !group.invite) throw new Refusal('群主未开放邀请');
    bringIn(group, self, selected(call));
  });
  api.delete('group/remove', (call) => {
    const { group, self } = ruledGroup(call, 'groupId');
    // The owner can't be removed, and ids outside the group are dropped, so nobody else is told of
    // a removal.
    const removed = selected(call).filter(({ id }) => id !== self.id && group.members.has(id));
    // The recipients are passed explicitly and told before they are deleted.
    messages.tellGroup(group, REMOVED, self, '', removed);
    for (const { id } of removed) group.members.delete(id);
  });

  api.get('member/list', (call) => {
    const group = groups.find(call.fields.text('groupId'));
    const isInvited = group && invited.get(group)?.has(call.member().id);
    // ownGroup runs only for those not noted by group/commandInfo, and refuses them unless they
    // are members.
    return membersOf(isInvited ? group : ownGroup(call, 'groupId').group);
  });
  api.post('member', ({ fields, member }) => {
    const self = member();
    const group = groups.byCommand(fields.text('command'));
    if (!group) throw new Refusal('群口令已失效');
    // Nobody in particular invited the caller, so the owner stands as inviter in both messages.
    bringIn(group, members.get(group.ownerId), [self]);
  });
  api.delete('member', (call) => {
    const { group, self, isOwner } = ownGroup(call, 'groupId');
    if (isOwner) throw new Refusal('群主不能退出，请解散该群');
    // Deleted before telling, the reverse of removal, so the one who left is no longer among the
    // group's members when the message goes out.
    group.members.delete(self.id);
    messages.tellGroup(group, LEFT, self);
  });
  api.put('member/nickname', (call) => {
    ownGroup(call, 'groupId').membership.nickname = call.fields.text('nickname').trim();
  });
  api.put('member/mute', (call) => {
    ownGroup(call, 'groupId').membership.mute = call.fields.truth('mute');
  });
  api.put('member/ban', (call) => {
    const { group, self } = ruledGroup(call, 'groupId');
    const userId = call.fields.text('userId');
    const membership = group.members.get(userId);
    if (!membership || userId === self.id) throw new Refusal('该用户不在群内');
    membership.ban = call.fields.truth('ban');
    messages.tellGroup(
      group,
      membership.ban ? MEMBER_MUTED : MEMBER_UNMUTED,
      self,
      JSON.stringify({ userId }),
    );
  });
}
