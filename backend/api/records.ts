// What members gave, paid, staked and earned, by month.
import { WyWager } from '../../app/model/prophesy';
import { Reward } from '../../app/model/reward';
import { SilverRecord } from '../../app/model/shop';
import { wagerOf, type Answers } from '../answers';
import { Refusal, type Api, type Fields } from '../api';
import type { GivenGift, Order } from '../world/orders';
import { reasons } from '../world/purse';
import type { PlacedStake } from '../world/world';

/**
 * Serves members their own history of gifts, recharges, stakes and silver. Each list starts from
 * the records of the signed-in member, is cut to a time window, sorted and paged by within, and is
 * then put into its outgoing shape. Single records are looked up in that same member's records, so
 * an id of somebody else's record is simply not found. The 'records' switch changes the order and
 * paging of the lists and blanks the room id of gifts.
 */
export function recordRoutes(api: Api) {
  const { world, switches } = api;
  const giftsOf = (memberId: string) => world.orders.gifts.filter((gift) => gift.memberId === memberId);
  const stakesOf = (memberId: string) => world.stakes.filter(({ stake }) => stake.userId === memberId);

  // A room carries the id of the member who runs it, which is why roomId also finds the anchor's
  // name. The room itself may be absent, and then its name is left undefined.
  const giftRecord = (gift: GivenGift) =>
    Reward.toJson(
      Reward.create({
        id: gift.id,
        type: 1,
        roomId: switches.liberties.has('records') ? null : gift.roomId,
        userId: gift.memberId,
        giftId: gift.giftId,
        giftName: gift.name,
        giftGold: gift.gold,
        giftSilver: gift.silver,
        giftCount: gift.count,
        anchor: world.members.get(gift.roomId).username,
        room: world.room(gift.roomId)?.name,
        remark: '暂无备注',
        createTime: gift.createdAt,
        state: true,
      }),
    );

  // Both callers pass orders from paidBy, so the time of payment serves as creation and update
  // time alike.
  const rechargeRecord = (order: Order) =>
    Reward.toJson(
      Reward.create({
        id: order.tradeNo,
        userId: order.memberId,
        tradeNo: order.tradeNo,
        tradeType: order.tradeType,
        rechargeId: order.package.id,
        rechargeName: `${order.package.gold}钻石`,
        rechargePrice: order.package.price,
        rechargeGold: order.package.gold,
        createTime: order.paidAt,
        updateTime: order.paidAt,
        state: true,
      }),
    );

  // The prediction is added after toJson has run, already in its outgoing form and wrapped in an
  // array of one.
  const stakeRecord = ({ stake, prediction, room }: PlacedStake, answers: Answers) => ({
    ...WyWager.toJson(
      WyWager.create({
        ...wagerOf(stake, prediction, room.id),
        anchorName: world.members.get(room.id).username,
      }),
    ),
    prophesy: [answers.prediction(prediction, room.id)],
  });

  api.get('reward/list', ({ member, fields }) =>
    monthOf(giftsOf(member().id), fields, (gift) => gift.createdAt).map(giftRecord),
  );
  api.get('reward', ({ member, fields }) =>
    giftRecord(single(giftsOf(member().id), ({ id }) => id === fields.text('id'))),
  );

  api.get('rechargeRecord/list', ({ member, fields }) =>
    monthOf(world.orders.paidBy(member().id), fields, (order) => order.paidAt).map(rechargeRecord),
  );
  api.get('rechargeRecord', ({ member, fields }) =>
    rechargeRecord(single(world.orders.paidBy(member().id), ({ tradeNo }) => tradeNo === fields.text('id'))),
  );

  api.get('wager/list', ({ member, fields, answers }) =>
    monthOf(stakesOf(member().id), fields, ({ stake }) => stake.time).map((each) =>
      stakeRecord(each, answers),
    ),
  );
  api.get('wager', ({ member, fields, answers }) =>
    stakeRecord(
      single(stakesOf(member().id), ({ stake }) => stake.id === fields.text('id')),
      answers,
    ),
  );

  api.get('detail/list', ({ member, fields }) => {
    const { id: userId, purse } = member();
    if (fields.text('type') !== 'silverDetail') throw new Refusal('参数错误！');
    // The index in the id counts the member's silver changes before the time window is applied, so
    // a change has the same id whichever window is asked for. The title joins the reason and what
    // it was about, and drops an empty part together with its separator.
    const changes = purse.changes
      .filter(({ currency }) => currency === 'silver')
      .map((change, i) =>
        SilverRecord.create({
          id: `${userId}${i}`,
          userId,
          old: change.old,
          delta: change.delta,
          type: reasons[change.reason].type,
          title: [reasons[change.reason].title, change.about].filter(Boolean).join(' · '),
          addTime: change.time,
        }),
      );
    // What happened in the second that the request names belongs to it.
    const until = fields.int('endTime') + 1;
    // With endTime 2000, until is 2001 and a change at 2000 is included; monthOf would leave it
    // out.
    return within(changes, until, fields, ({ addTime }) => addTime).map(SilverRecord.toJson);
  });

  /** A page of what happened from `startTime` up to, but not including, `endTime`; newest first. */
  function monthOf<T>(list: T[], fields: Fields, timeOf: (each: T) => number) {
    return within(list, fields.int('endTime'), fields, timeOf);
  }

  function within<T>(list: T[], until: number, fields: Fields, timeOf: (each: T) => number) {
    const from = fields.int('startTime');
    const wanted = list.filter((each) => timeOf(each) >= from && timeOf(each) < until);
    // The sort is stable, so reversing first puts the later of two records from the same second in
    // front: a at 5, b at 5, c at 7 come out as c, b, a. filter has made a copy, so the stored
    // list keeps its order.
    const records = wanted.reverse().sort((a, b) => timeOf(b) - timeOf(a));
    // With the switch on, the records go out oldest first, and page gets two further arguments.
    return switches.liberties.has('records') ? fields.page(records.reverse(), 10, 10) : fields.page(records);
  }
}

function single<T>(list: T[], isWanted: (each: T) => boolean): T {
  const found = list.find(isWanted);
  if (!found) throw new Refusal('记录不存在');
  return found;
}
