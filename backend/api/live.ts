// Live rooms: lists, the home page, one room and what belongs to it.
import { Programme } from '../../app/model/broadcast';
import { Gift, giftPicture } from '../../app/model/gift';
import { Recommend } from '../../app/model/recommend';
import { RewardRank } from '../../app/model/reward';
import { Refusal, unixNow, type Api, type Call } from '../api';
import { picture } from '../pictures/pictures';
import { giftsBetween } from '../world/broadcasts';
import { gifts } from '../world/catalogue';
import { userGrade } from '../world/members';
import type { GivenGift } from '../world/orders';
import { byHeat, newRoom, type Room } from '../world/rooms';
import { searchWords } from '../world/texts';

/**
 * Answers requests for live rooms, the home page, programmes, gifts and the ranking of givers.
 * Room lists start from listed, which sorts by heat and leaves out banned and empty rooms, so
 * later filters and cuts keep that order. Routes about one room go through asked, which refuses an
 * unknown roomId before anything else is computed. The ranking draws on the room's running totals
 * or, for a single broadcast, on sums over the recorded gifts.
 */
export function liveRoutes(api: Api) {
  const { world } = api;
  // The test anchor's room, for one, has nothing to show before its first broadcast.
  const listed = () =>
    world.rooms.toSorted(byHeat).filter((room) => !room.banned && (room.live || room.cover !== ''));
  const asked = ({ fields }: Call): Room => {
    const room = world.room(fields.text('roomId'));
    if (!room) throw new Refusal('直播间不存在');
    return room;
  };

  api.get('live/list', ({ fields, answers }) => {
    // streams may be absent, in which case the call is skipped and the list is answered as usual.
    api.streams?.wake();
    const typeId = fields.int('roomTypeId', 0);
    const rooms = listed().filter((room) => typeId === 0 || room.typeId === typeId);
    return fields.page(rooms, 20).map((room) => answers.room(room));
  });

  api.get('live', (call) => call.answers.room(asked(call)));

  api.get('live/anchor', ({ fields, answers }) => fields.page(listed()).map((room) => answers.room(room)));

  api.get('anchor/hot', ({ answers }) =>
    listed()
      .filter((room) => room.live)
      .slice(0, 10)
      .map((room) => answers.room(room)),
  );

  api.get('anchor/info', ({ fields, answers }) => {
    const id = fields.text('id');
    const room = world.room(id);
    // A real room wins; only without one does the member lookup decide between a refusal and a
    // room made up for the answer.
    if (room) return answers.room(room);
    if (!world.members.find(id)) throw new Refusal('用户不存在');
    // Whoever publishes short videos has a home, though perhaps no room.
    return answers.room({ ...newRoom(id, 0), name: '' });
  });

  api.get('recommend/unlive', (call) => {
    const { id, typeId } = asked(call);
    const others = listed().filter((room) => room.live && room.id !== id);
    const alike = others.filter((room) => room.typeId === typeId);
    // Rooms of the same type come first and others fill up to six, each part by heat: with 2 alike
    // and 9 others, the answer holds 2 and 4.
    return [...alike, ...others.filter((room) => room.typeId !== typeId)]
      .slice(0, 6)
      .map((room) => call.answers.room(room));
  });

  api.get('recommend/list', ({ fields }) => {
    if (fields.text('type') === 'search') {
      // Search words link nowhere, so they keep the empty linkId and cover that recommendation
      // puts in.
      return searchWords.map((title, i) => recommendation(i, { title, type: 0 }));
    }
    const [first, second, third] = listed();
    const targets = [
      { title: '今晚焦点战', type: 2, linkId: first.id },
      { title: '主播专访', type: 1, linkId: second.id },
      { title: '本周最佳进球', type: 3, linkId: world.stories[0].id },
      { title: '球迷之夜', type: 2, linkId: third.id },
    ];
    return targets.map((target, i) => recommendation(i, { ...target, cover: picture('banner', i) }));
  });

  api.get('programme', (call) => {
    const room = asked(call);
    // The addTime isn't stored anywhere but derived: 86,400 seconds, one day, before the entry
    // starts.
    return world
      .programmeOf(room, unixNow())
      .map((entry) => Programme.toJson({ ...entry, roomId: room.id, addTime: entry.startTime - 86_400 }));
  });

  api.get('gift/list', () =>
    gifts.map((gift, i) =>
      Gift.toJson(
        Gift.create({
          ...gift,
          hot: gift.hot ?? false,
          cover: giftPicture(gift.id),
          state: true,
          order: i + 1,
        }),
      ),
    ),
  );

  api.get('room/rank/reward', (call) => {
    const { fields } = call;
    const room = asked(call);
    // With a time it is the ranking of one broadcast.
    const givers = fields.has('startTime')
      ? sumOf(giftsBetween(world.orders.gifts, room.id, fields.int('startTime'), fields.int('endTime')))
      : room.givers;
    // Spreading makes an array of its own, so sorting leaves the order of room.givers alone. Equal
    // sums stay in the order of the map, as the sort is stable.
    const ranked = [...givers].sort(([, a], [, b]) => b - a).slice(0, 50);
    return ranked.map(([id, gold]) => {
      const giver = world.members.get(id);
      return RewardRank.toJson({
        userId: id,
        username: giver.username,
        userFace: giver.face,
        userSex: giver.sex,
        userLevel: userGrade(giver),
        gold,
      });
    });
  });
}

/** Diamonds by giver. */
function sumOf(gifts: readonly GivenGift[]): Map<string, number> {
  const givers = new Map<string, number>();
  for (const { memberId, gold } of gifts) {
    // Gifts without diamonds are skipped, so nobody is ranked with 0. Gifts of 10, 0 and 5 from
    // one member add up to 15.
    if (gold > 0) givers.set(memberId, (givers.get(memberId) ?? 0) + gold);
  }
  return givers;
}

function recommendation(index: number, values: Partial<Recommend>) {
  // The values are spread last and so override the defaults, such as the cover of a banner. Index
  // 0 gives id "1" and order 1.
  return Recommend.toJson(
    Recommend.create({
      id: String(index + 1),
      linkId: '',
      cover: '',
      order: index + 1,
      createTime: 1_735_689_600,
      ...values,
    }),
  );
}
