// What users do about each other.
import { ServiceUrl } from '../../http/service_url';
import { RoomMessage } from '../../model/room_message';
import { FollowUtil } from '../../utils/follow_util';
import { BanListState } from '../livingroom/sheets/ban_list_widget';
import { PersonCardState, groupOf, ownRoom } from '../people/person_card_state';
import { doDelete } from '../people/relation_rows';
import { Elsewhere, open, told } from '../phone_for_test';
import { sendReport } from '../sharing/report';
import { backend, carriedOut, pass } from './connected_phone_for_test';
import { confirm, grouped, makeAnchor, show, somebody, truth, type Row } from './deed_for_test';

export const people: Row[] = [
  [
    'a follow',
    'POST follow',
    (self) => {
      const person = { id: somebody().id, isFollow: false, fans: 3 };
      return {
        tap: () => FollowUtil.doFollowOrDelete(person),
        count: () => truth(self.follows.has(person.id)),
        isSeen: () => person.isFollow && person.fans === 4,
      };
    },
  ],
  [
    'the end of a follow',
    'DELETE follow',
    (self) => {
      const person = { id: somebody().id, isFollow: true, fans: 3 };
      self.follows.set(person.id, 1);
      return {
        tap: () => FollowUtil.doFollowOrDelete(person),
        count: () => truth(!self.follows.has(person.id)),
        isSeen: () => !person.isFollow && person.fans === 2,
      };
    },
  ],
  [
    'blocking',
    'POST blacklist',
    (self) => {
      const { id, username } = somebody();
      return {
        tap: () => FollowUtil.block(id, username),
        count: () => truth(self.blacklist.has(id)),
        isSeen: () => told().includes(`已将${username}加入黑名单`),
      };
    },
  ],
  [
    'muting in the own room',
    'POST ban',
    async (self) => {
      const { room } = makeAnchor(self);
      const { id } = somebody();
      const card = show((page) => new PersonCardState(page, id, ownRoom));
      await pass(500);
      const tap = () => {
        card.doBanList();
        confirm();
      };
      return { tap, count: () => truth(room.muted.has(id)), isSeen: () => card.isMuted };
    },
  ],
  [
    'the end of muting, by the card',
    'DELETE ban',
    async (self) => {
      const { room } = makeAnchor(self);
      const { id } = somebody();
      room.muted.set(id, 1);
      const card = show((page) => new PersonCardState(page, id, ownRoom));
      await pass(500);
      return {
        tap: () => card.doBanList(),
        count: () => truth(!room.muted.has(id)),
        isSeen: () => !card.isMuted,
      };
    },
  ],
  [
    'the end of muting, by the list',
    'DELETE ban',
    (self) => {
      const { room } = makeAnchor(self);
      const { id } = somebody();
      room.muted.set(id, 1);
      const user = Object.assign(RoomMessage.create({ userId: id }), { isBan: true });
      const list = show(() => new BanListState());
      return {
        tap: () => list.doRemoveBanlist(user),
        count: () => truth(!room.muted.has(id)),
        isSeen: () => !user.isBan,
      };
    },
  ],
  [
    'muting in a group',
    'PUT member/ban',
    async (self) => {
      const { id } = somebody();
      const { row } = grouped(self, backend.world.members.get(id));
      let isMuted = false;
      const card = show(
        (page) =>
          new PersonCardState(
            page,
            id,
            groupOf(row.id, false, (ban) => (isMuted = ban)),
          ),
      );
      await pass(500);
      const tap = () => {
        card.doBanList();
        confirm();
      };
      return { tap, count: () => truth(row.members.get(id)?.ban === true), isSeen: () => isMuted };
    },
  ],
  [
    'a report',
    'POST report',
    () => {
      const sheet = open(Elsewhere, {});
      const tap = () =>
        sendReport(sheet, '广告欺诈', { type: 'live', selectId: '100001', anchorId: '100001' });
      return { tap, count: () => carriedOut('POST report') };
    },
    { mayRepeat: true },
  ],
  [
    'the end of blocking',
    'DELETE blacklist',
    (self) => {
      const { id } = somebody();
      self.blacklist.set(id, 1);
      const tap = () => doDelete(ServiceUrl.DO_BLACKLIST, 'hmd', id);
      return { tap, count: () => truth(!self.blacklist.has(id)) };
    },
  ],
  [
    'the end of a reminder',
    'DELETE remind',
    (self) => {
      const { id } = somebody();
      self.reminders.add(id);
      const tap = () => doDelete(ServiceUrl.DO_REMIND, 'zqtx', id);
      return { tap, count: () => truth(!self.reminders.has(id)) };
    },
  ],
];
