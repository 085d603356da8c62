// Diamonds: buying them, giving them away as gifts, and staking them on predictions.
import { randomBytes } from 'node:crypto';
import { Wager } from '../../app/model/prophesy';
import { OrderInfo, Recharge } from '../../app/model/recharge';
import { Refusal, unixNow, type Api } from '../api';
import { wagerOf } from '../answers';
import { gifts, packages } from '../world/catalogue';
import { objection } from '../world/predictions';

/**
 * Registers the routes that deal in diamonds. Orders, gifts and stakes are checked here, carried
 * out by the world and, for gifts and stakes, then announced in the room. A purchase takes two
 * steps: the pay route places an order and hands out its tradeNo, and the check route reports the
 * state of that order.
 */
export function moneyRoutes(api: Api) {
  const { world, rooms } = api;

  // The position in packages sets the order sent out, counted from 1, and a package without a
  // recommend flag goes out as false.
  api.get('recharge/list', () =>
    packages.map((each, i) =>
      Recharge.toJson(
        Recharge.create({
          ...each,
          name: `${each.gold}钻石`,
          recommend: each.recommend ?? false,
          state: true,
          order: i + 1,
        }),
      ),
    ),
  );

  api.post('wechat/pay', ({ member, fields }) => {
    const order = world.orders.place(member(), fields.int('rechargeId'), fields.text('tradeType'), unixNow());
    if (!order) throw new Refusal('参数错误！');
    return OrderInfo.toJson({
      appId: 'wx-simulated',
      mchId: '1600000000',
      prepayId: `wx${order.tradeNo}`,
      nonceStr: randomBytes(8).toString('hex'),
      timeStamp: String(order.createdAt),
      paySign: randomBytes(16).toString('hex').toUpperCase(),
      tradeNo: order.tradeNo,
    });
  });

  api.get('wechat/pay/check', ({ member, fields }) => {
    const order = world.orders.find(fields.text('tradeNo'));
    // An order of another member gets the same refusal as one that doesn't exist.
    if (!order || order.memberId !== member().id) throw new Refusal('订单不存在');
    const codes = { waiting: 'NOTPAY', confirming: 'USERPAYING', paid: 'SUCCESS', cancelled: 'CLOSED' };
    return { code: codes[order.state] };
  });

  api.post('user/reward', ({ member, fields }) => {
    const giver = member();
    const kind = gifts.find((gift) => gift.id === fields.int('giftId'));
    const room = world.room(fields.text('roomId'));
    const count = fields.int('count');
    if (!kind) throw new Refusal('礼物不存在！');
    if (!room || count > 100_000) throw new Refusal('参数错误！');
    if (count < 1) throw new Refusal('请选择礼物数量');
    // buyGift is an argument and so runs first: if it throws, the room hears nothing and no task
    // is counted.
    rooms.announceGift(room, giver, world.buyGift(giver, room, kind, count, unixNow()));
    // Gifts that cost no gold don't advance the daily gift task.
    if (kind.gold > 0) world.tasks.did(giver, 'gift');
  });

  api.get('prophesy', ({ fields, answers }) => {
    const room = world.room(fields.text('roomId'));
    if (!room) throw new Refusal('直播间不存在');
    const now = unixNow();
    // Settling comes before the list is built, so the answer already shows overdue predictions as
    // settled. The same now goes out with the data.
    rooms.predictions.settleOverdue(room, now);
    const data = room.prophesies.map((prediction) => answers.prediction(prediction, room.id));
    return { data, now };
  });

  api.post('prophesy/wager', ({ member, fields }) => {
    const staker = member();
    const id = fields.text('prophesyId');
    // The request names only the prediction, so its room is found by searching the predictions of
    // each room.
    const room = world.rooms.find((each) => each.prophesies.some((prediction) => prediction.id === id));
    const prediction = room?.prophesies.find((each) => each.id === id);
    const answer = fields.int('answer');
    const gold = fields.int('gold');
    if (!room || !prediction || (answer !== 1 && answer !== 2)) throw new Refusal('参数错误！');
    const now = unixNow();
    // A text from objection becomes the refusal. It has to come before world.stake, and with no
    // await between the two, no other request can slip in.
    const problem = objection(prediction, staker, answer, gold, now);
    if (problem) throw new Refusal(problem);
    const stake = world.stake(staker, room, prediction, answer, gold, now);
    rooms.predictions.announceStakes(room, prediction, staker.id);
    return Wager.toJson(wagerOf(stake, prediction, room.id));
  });
}
