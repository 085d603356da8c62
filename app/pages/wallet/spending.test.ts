// @vitest-environment jsdom
// What the user sees of a balance while something is paid from it, at backends that are slow to answer or to book.
import { runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Constant } from '../../constant/constant';
import { signedIn } from '../../http/signed_in';
import { ProphesyData, Wager } from '../../model/prophesy';
import { Shop } from '../../model/shop';
import { UserInfoUtil } from '../../utils/user_info_util';
import { ShowConfirmDialog } from '../../widget/dialogs/show_confirm_dialog';
import { giving } from '../livingroom/gifts/giving';
import { WagerState } from '../livingroom/predictions/wager_state';
import {
  Elsewhere,
  backendAnswers,
  later,
  open,
  signInAnn,
  startPhone,
  topPage,
  wait,
} from '../phone_for_test';
import { ShopDetailPageState } from '../tasks/shop_detail_page';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

const pay = {
  gift: () => void giving.give({ giftId: 5, count: '1', roomId: 'room', cost: 100, currency: 'gold' }),
  stake() {
    const stake = new WagerState(
      open(Elsewhere, {}),
      ProphesyData.create({ id: 'p', odds1: 15, gold: 1000 }),
      1,
      'room',
    );
    stake.type('100');
    void stake.doWager();
  },
  exchange() {
    const shop = Shop.create({ id: 7, silver: 100 });
    new ShopDetailPageState(open(Elsewhere, {}), { shop, onExchange: () => {} }).tap();
    topPage(ShowConfirmDialog).props.onTap(1);
  },
};

beforeEach(async () => {
  await startPhone();
  runInAction(() => (Constant.minWager = 10));
  signInAnn({ gold: 1000, silver: 1000 });
});
afterEach(() => void vi.useRealTimers());

const ANSWERED_AFTER = 1000;

test.each(
  (['gift', 'stake', 'exchange'] as const).flatMap((kind) =>
    [500, 1500].flatMap((askedAfter) => [0, 2000].map((bookedAfter) => ({ kind, askedAfter, bookedAfter }))),
  ),
)(
  'a $kind, with a record asked for after $askedAfter ms and booked after $bookedAfter, is taken off once and stays off',
  async ({ kind, askedAfter, bookedAfter }) => {
    const answer = () => later(Wager.create({ id: 'w', answer: 1, gold: 100, addTime: 5 }), ANSWERED_AFTER);
    backendAnswers({
      'GET user': () => {
        const balance = Date.now() < bookedAfter ? 1000 : 900;
        return { id: 'ann', gold: balance, silver: balance };
      },
      'POST user/reward': answer,
      'POST prophesy/wager': answer,
      'POST shop/exchange': answer,
    });
    pay[kind]();
    const seen = new Set<number | undefined>();
    for (let time = 0; time < 6000; time += 100) {
      if (time === askedAfter) void UserInfoUtil.refreshUser();
      if (time > ANSWERED_AFTER) seen.add(signedIn.user?.[kind === 'exchange' ? 'silver' : 'gold']);
      await wait(100);
    }
    expect([...seen]).toEqual([900]);
  },
);

test('a stake is taken off at once, also where a gift was answered meanwhile', async () => {
  backendAnswers({
    'GET user': { id: 'ann', gold: 1000 },
    'POST user/reward': later('ok'),
    'POST prophesy/wager': later(Wager.create({ id: 'w', answer: 1, gold: 100, addTime: 5 }), ANSWERED_AFTER),
  });
  pay.stake();
  pay.gift();
  await wait(ANSWERED_AFTER + 100);
  expect(signedIn.user?.gold).toBe(800);
});

test('what is won while gifts go on shows, also where the balance was as high before', async () => {
  backendAnswers({ 'GET user': { id: 'ann', gold: 900 } });
  for (let gifts = 0; gifts < 5; gifts++) {
    pay.gift();
    await wait();
  }
  await UserInfoUtil.refreshUser();
  expect(signedIn.user?.gold).toBe(900);
});

test.each([
  [100, 1000],
  [0, 900],
])('where %d come back just after as many were given, %d are shown', async (won, shown) => {
  // One backend has booked both by then, the other neither.
  backendAnswers({ 'GET user': { id: 'ann', gold: 1000 } });
  pay.gift();
  await wait();
  UserInfoUtil.awaitBooking(won);
  await UserInfoUtil.refreshUser();
  expect(signedIn.user?.gold).toBe(shown);
});
