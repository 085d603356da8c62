// What costs or brings diamonds and silver.
import { runInAction } from 'mobx';
import { vi } from 'vitest';
import { wares } from '../../../backend/world/catalogue';
import { Constant } from '../../constant/constant';
import { Gift } from '../../model/gift';
import { Prophesy } from '../../model/prophesy';
import { Shop } from '../../model/shop';
import { wechat } from '../../platform/wechat';
import { GiftChoice } from '../livingroom/gifts/gift_choice';
import { WagerState } from '../livingroom/predictions/wager_state';
import { MyTaskPageState } from '../tasks/my_task_page_state';
import { READING, SilverReward } from '../tasks/silver_reward';
import { ShopDetailPageState } from '../tasks/shop_detail_page';
import { RechargeState } from '../wallet/recharge_state';
import { REFUSAL, backend, fetched, pass } from './connected_phone_for_test';
import { confirm, next, show, type Row } from './deed_for_test';

export const money: Row[] = [
  [
    'an exchange',
    'POST shop/exchange',
    (self) => {
      const ware = { ...wares.find(({ id }) => id === 7)!, limit: 3 };
      const shop = show(
        (page) => new ShopDetailPageState(page, { shop: Shop.create(ware), onExchange: () => {} }),
      );
      const tap = () => {
        shop.tap();
        confirm();
      };
      return { tap, count: () => self.purse.changes.filter(({ reason }) => reason === 'exchange').length };
    },
  ],
  [
    'a gift',
    'POST user/reward',
    async (self) => {
      const choice = show(
        () => new GiftChoice([Gift.create({ id: 5, gold: 10 })], backend.world.rooms[0].id, false),
      );
      return {
        tap: () => choice.send(),
        count: () => self.purse.changes.filter(({ reason }) => reason === 'gift').length,
      };
    },
    { isEachMeant: true },
  ],
  [
    'a stake',
    'POST prophesy/wager',
    async (self) => {
      runInAction(() => (Constant.minWager = 10));
      const room = backend.world.rooms[next() % backend.world.rooms.length];
      backend.rooms.predictions.happen(room, 'open', 1, 300);
      const { data } = await fetched(`prophesy?roomId=${room.id}`, Prophesy.fromJson);
      const prophesy = data!.find(({ endTime }) => endTime * 1000 > Date.now())!;
      const stake = show((page) => new WagerState(page, prophesy, 1, room.id));
      stake.type('100');
      return {
        tap: () => stake.doWager(),
        count: () => self.purse.changes.filter(({ reason }) => reason === 'stake').length,
      };
    },
  ],
  [
    'the daily sign-in',
    'POST dailyTask/signIn',
    async (self) => {
      const page = show((entry) => new MyTaskPageState(entry));
      await pass(500);
      return {
        tap: () => page.doSignIn(),
        count: () => self.signInTimes,
        isSeen: () => page.canSignIn === false,
      };
    },
  ],
  [
    'a reward',
    'POST dailyTask/receive',
    async (self) => {
      backend.world.tasks.did(self, 'comment');
      const page = show((entry) => new MyTaskPageState(entry));
      await pass(500);
      const row = page.rows.find(({ kind }) => kind === 'comment')!;
      return {
        tap: () => page.doReceiver(row),
        count: () => self.purse.changes.filter(({ about }) => about === '发布评论').length,
        isSeen: () => page.rows.every(({ state }) => state !== 'waiting'),
      };
    },
  ],
  [
    'silver for reading',
    'POST dailyTask/watchNews',
    async (self) => {
      let readsOn = false;
      show(() => new SilverReward(READING, (seconds) => readsOn || seconds < READING.goal - 1));
      await pass(READING.goal * 1000);
      return {
        tap: () => (readsOn = true),
        count: () => self.purse.changes.filter(({ reason }) => reason === 'read').length,
      };
    },
    // Who isn't told goes on reading, and earns the next one.
    { isQuiet: true, refusal: REFUSAL, mayRepeat: true },
  ],
  [
    'an order of diamonds',
    'POST wechat/pay',
    async () => {
      const ordered: string[] = [];
      vi.spyOn(wechat, 'pay').mockImplementation(async (placeOrder) => {
        const order = await placeOrder(true);
        if (!order) return null;
        ordered.push(order.tradeNo ?? '');
        return { errCode: -2 };
      });
      const state = show(() => new RechargeState());
      await pass(500);
      return { tap: () => state.getTradeNo(), count: () => ordered.length };
    },
  ],
];
