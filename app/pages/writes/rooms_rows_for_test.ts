// What anchors change of their own room, and who waits for it.
import type { Answer } from '../../http/ask';
import { AnchorEntity } from '../../model/anchor_entity';
import { carryOut } from '../../utils/carry_out';
import { Announcements, isRefusal } from '../broadcast/announcements';
import { ModifyAnchorState } from '../broadcast/modify_anchor_page';
import { reminders } from '../livingroom/reminders';
import { carriedOut } from './connected_phone_for_test';
import { makeAnchor, show, somebody, truth, type Row } from './deed_for_test';

export const rooms: Row[] = [
  [
    'a title',
    'PUT room/name',
    (self) => {
      const { room, own } = makeAnchor(self);
      return {
        tap: () => own.changeTitle('新标题'),
        count: () => truth(room.name === '新标题'),
        isSeen: () => own.anchorEntity.name === '新标题',
      };
    },
  ],
  [
    'a type',
    'PUT room/type',
    (self) => {
      const { room, own } = makeAnchor(self);
      return {
        tap: () => own.chooseType(1),
        count: () => truth(room.typeId === 2),
        isSeen: () => own.anchorEntity.roomTypeId === 2,
      };
    },
  ],
  [
    'a cover',
    'PUT room',
    (self) => {
      const { room, own } = makeAnchor(self);
      return {
        tap: () => own.changeCover(new Blob()),
        count: () => truth(room.cover.startsWith('upload/')),
        isSeen: () => own.anchorEntity.cover === room.cover,
      };
    },
  ],
  [
    'a tag',
    'PUT room/tags',
    (self) => {
      const { room, own } = makeAnchor(self);
      // The dialog's button rests meanwhile.
      let saving: Promise<boolean> | null = null;
      const tap = () => (saving ??= own.addTag('激情').finally(() => (saving = null)));
      return { tap, count: () => truth(room.tags === '激情,'), isSeen: () => own.tags.join() === '激情' };
    },
  ],
  [
    'no tag',
    'PUT room/tags',
    (self) => {
      const { room, own } = makeAnchor(self);
      room.tags = '激情,';
      own.anchorEntity.tags = room.tags;
      return {
        tap: () => own.removeTag('激情'),
        count: () => truth(room.tags === ''),
        isSeen: () => own.tags.length === 0,
      };
    },
  ],
  [
    'a notice',
    'PUT room/notice',
    (self) => {
      const { room, own } = makeAnchor(self);
      const state = show(
        (page) => new ModifyAnchorState(page, { kind: 'roomNotice', id: self.id, callback: own.takeNotice }),
      );
      state.type('新公告');
      return {
        tap: () => state.save(),
        count: () => truth(room.notice === '<p>新公告</p>'),
        isSeen: () => own.anchorEntity.notice === room.notice,
      };
    },
  ],
  [
    'muting everybody',
    'PUT room/chatstate',
    (self) => {
      const { room, own } = makeAnchor(self);
      return {
        tap: () => own.toggleChat(),
        count: () => truth(!room.chatOpen),
        isSeen: () => !own.anchorEntity.chatState,
      };
    },
  ],
  [
    'a broadcast that begins',
    'PUT room/playstate',
    (self) => {
      makeAnchor(self);
      const announcements = new Announcements(self.id, { wasOnAir: true });
      // On one connection after another, as the phone is on the air.
      const begin = async (): Promise<Answer<unknown>> => {
        const answer = await announcements.begin(() => true);
        if (answer.ok || isRefusal(answer)) return answer;
        await new Promise((resolve) => setTimeout(resolve, 1000));
        return begin();
      };
      return {
        tap: () => carryOut(begin(), () => {}),
        count: () => truth(carriedOut('PUT room/playstate') > 0),
      };
    },
    { mayRepeat: true },
  ],
  [
    'a reminder',
    'POST remind',
    (self) => {
      const room = AnchorEntity.create({ id: somebody().id });
      return {
        tap: () => reminders.tap(room),
        count: () => truth(self.reminders.has(room.id)),
        isSeen: () => room.isRemind,
      };
    },
  ],
];
