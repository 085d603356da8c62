// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { OnRefreshFollowStatusEvent } from '../../eventbus/events';
import { signedIn } from '../../http/signed_in';
import { reply } from '../../platform/reply_for_test';
import { SpUtil } from '../../platform/sp_util';
import { send } from '../../platform/transport';
import { type PayResult, wechat } from '../../platform/wechat';
import { pageStack } from '../../routers/page_stack';
import { UserInfoUtil } from '../../utils/user_info_util';
import {
  Elsewhere,
  asked,
  backendAnswers,
  later,
  open,
  signInAnn,
  startPhone,
  told,
  wait,
} from '../phone_for_test';
import { payments } from './payments';
import { RechargeState } from './recharge_state';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

const CHECK = 'GET wechat/pay/check?tradeType=WECHAT_APP&tradeNo=';
const NEWS = {
  SUCCESS: { code: 'SUCCESS' },
  UNPAID: { code: 'NOTPAY' },
  PAYING: { code: 'USERPAYING' },
  CLOSED: { code: 'CLOSED' },
  REFUND: { code: 'REFUND' },
  UNKNOWN: { code: 'ACCEPT' },
};
const CONFIRMING = '支付确认中，到账后会通知您';
const NOTHING_YET = '暂未收到付款，如已支付，到账后会通知您';

let backend: Record<string, unknown>;
let windows: ((result: PayResult) => void)[];
let hasWindow: boolean;
let paid: number;
let reloads: number;
let panel: RechargeState;
let stopFollowing: () => void;
const checks = () => asked.filter(({ request }) => request.startsWith(CHECK)).map(({ request }) => request);
const orders = () => asked.filter(({ request }) => request === 'POST wechat/pay');

/** Each order gets the next number: A, B … */
function nextOrder(tradeNo: string): void {
  backend['POST wechat/pay'] = { tradeNo, prepayId: `wx${tradeNo}` };
}

beforeEach(async () => {
  await startPhone();
  signInAnn({ gold: 7 });
  backend = {
    'GET user': { id: 'ann', gold: 7 },
    'GET recharge/list': [
      200,
      [
        { id: 1, price: 600, gold: 60 },
        { id: 2, price: 3000, gold: 300 },
      ],
    ],
  };
  backendAnswers(backend);
  nextOrder('A');
  windows = [];
  hasWindow = true;
  paid = reloads = 0;
  vi.spyOn(wechat, 'pay').mockImplementation(async (placeOrder) => {
    if (!(await placeOrder(hasWindow))) return null;
    return new Promise((resolve) => windows.push(resolve));
  });
  const news = HotEventBusUtils.on(OnRefreshFollowStatusEvent, () => (reloads += 1));
  const stopRefreshing = UserInfoUtil.watch();
  stopFollowing = payments.watch();
  panel = new RechargeState({ onPaid: () => (paid += 1) });
  panel.initState();
  await wait(100);
  return () => {
    news.cancel();
    panel.dispose();
    stopRefreshing();
    stopFollowing();
  };
});
afterEach(() => void vi.useRealTimers());

/** Buys the first package, as far as WeChat's window. */
async function order(tradeNo = 'A', code: unknown = NEWS.UNPAID): Promise<void> {
  nextOrder(tradeNo);
  backend[`${CHECK}${tradeNo}`] = code;
  void panel.getTradeNo();
  await wait(100);
}

test('asks once a second until the order is paid, and tells it once', async () => {
  panel.choose(1);
  void panel.getTradeNo();
  await order();
  expect(orders().map(({ body }) => body)).toEqual([
    { roomId: '', tradeType: 'WECHAT_APP', rechargeId: '2' },
  ]);
  const before = checks().length;
  windows[0]({ errCode: 0 });
  await wait(1500);
  expect([checks().length - before, payments.isConfirming, told()]).toEqual([2, true, []]);
  backend[`${CHECK}A`] = NEWS.SUCCESS;
  await wait(60_000);
  expect([checks().length - before, payments.isConfirming, told(), paid, reloads]).toEqual([
    3,
    false,
    ['充值成功'],
    1,
    1,
  ]);
});

test.each<[string, PayResult, unknown, string[]]>([
  ['cancelled', { errCode: -2 }, NEWS.UNPAID, ['取消支付']],
  ['cancelled, without a network', { errCode: -2 }, null, ['取消支付']],
  ['cancelled after all money had gone', { errCode: -2 }, NEWS.SUCCESS, ['充值成功']],
  ['failed', { errCode: -1 }, NEWS.UNPAID, ['支付失败']],
  ['failed in the window, but being paid', { errCode: -1 }, NEWS.PAYING, [CONFIRMING]],
  ['paid, and the backend slow', { errCode: 0 }, NEWS.UNPAID, [CONFIRMING]],
  ['paid, and the backend out of reach', { errCode: 0 }, null, [CONFIRMING]],
  ['paid, but the order is dead', { errCode: 0 }, NEWS.CLOSED, ['支付失败']],
  ['window closed, nothing known', { errCode: null }, NEWS.UNPAID, [NOTHING_YET]],
  ['window closed, being paid', { errCode: null }, NEWS.PAYING, [CONFIRMING]],
  ['window closed, order closed', { errCode: null }, NEWS.CLOSED, ['取消支付']],
  ['window closed, paid', { errCode: null }, NEWS.SUCCESS, ['充值成功']],
  ['window taken for a newer order', { errCode: null, isReplaced: true }, NEWS.UNPAID, []],
])('%s: one message, and the choice stays', async (_, result, news, messages) => {
  panel.choose(1);
  await order();
  backend[`${CHECK}A`] = news;
  windows[0](result);
  await wait(30_000);
  expect([told(), panel.chargeIndex]).toEqual([messages, 1]);
});

test('a payment that was made, though its window said "cancelled", is told once the backend hears of it', async () => {
  await order();
  windows[0]({ errCode: -2 });
  await wait(20_000);
  expect([told(), payments.isConfirming]).toEqual([['取消支付'], false]);
  backend[`${CHECK}A`] = NEWS.SUCCESS;
  await wait(10_000);
  expect(told()).toEqual(['取消支付', '充值成功']);
});

test('where nobody takes payments, it says so', async () => {
  vi.mocked(wechat.pay).mockResolvedValue({ errCode: -1, errStr: '暂不支持微信支付' });
  await panel.getTradeNo();
  expect([told(), checks()]).toEqual([['暂不支持微信支付'], []]);
});

test('an order that comes after Back puts WeChat in no page’s place', async () => {
  hasWindow = false;
  open(Elsewhere, {});
  backend['POST wechat/pay'] = later({ tradeNo: 'A', prepayId: 'wxA' });
  void panel.getTradeNo();
  pageStack.back();
  await wait();
  expect([orders().length, windows, SpUtil.getObjectList('orders')]).toEqual([1, [], null]);
});

test('what the backend said before the window closed decides nothing', async () => {
  await order();
  // This check is on its way while the payer decides.
  vi.mocked(send).mockImplementationOnce(async () => {
    await new Promise((resolve) => setTimeout(resolve, 500));
    return reply(NEWS.UNPAID);
  });
  await wait(1000);
  backend[`${CHECK}A`] = NEWS.SUCCESS;
  windows[0]({ errCode: -2 });
  await wait(1000);
  expect([told(), paid]).toEqual([['充值成功'], 1]);
});

test('followed until it is settled: after the sheet has closed, a restart, and an hour', async () => {
  await order();
  panel.dispose();
  await wait(2000);
  // Paid only now.
  windows[0]({ errCode: 0 });
  await wait(10_000);
  expect(told()).toEqual([CONFIRMING]);
  stopFollowing();
  await wait(3600_000);
  const before = checks().length;
  stopFollowing = payments.watch();
  await wait(3600_000);
  expect(checks().length - before).toBeLessThan(70);
  backend[`${CHECK}A`] = NEWS.SUCCESS;
  backend['GET user'] = { id: 'ann', gold: 67 };
  await wait(60_000);
  expect([told(), signedIn.user?.gold, paid]).toEqual([[CONFIRMING, '充值成功'], 67, 0]);
  expect(SpUtil.getObjectList('orders')).toEqual([]);
});

test('diamonds that are booked some seconds after their payment show by themselves', async () => {
  await order();
  backend[`${CHECK}A`] = NEWS.SUCCESS;
  windows[0]({ errCode: 0 });
  await wait(8000);
  expect([told(), signedIn.user?.gold]).toEqual([['充值成功'], 7]);
  backend['GET user'] = { id: 'ann', gold: 67 };
  await wait(5000);
  expect(signedIn.user?.gold).toBe(67);
});

test.each([
  [null, NEWS.UNPAID, NOTHING_YET],
  [-2, NEWS.UNKNOWN, '取消支付'],
])('an order that can no longer be paid is forgotten without a word: %s', async (errCode, news, message) => {
  await order('A', news);
  windows[0]({ errCode });
  await wait(3 * 3600_000);
  expect([told(), SpUtil.getObjectList('orders')]).toEqual([[message], []]);
});

test('only its buyer hears of it', async () => {
  await order();
  windows[0]({ errCode: 0 });
  await wait(100);
  signedIn.forget();
  signInAnn({ id: 'bob' });
  backend[`${CHECK}A`] = NEWS.SUCCESS;
  const before = checks().length;
  await wait(10_000);
  expect([told(), checks().length]).toEqual([[], before]);
  signedIn.forget();
  signInAnn();
  await wait();
  expect(told()).toEqual(['充值成功']);
});

test('its end waits for somebody to look', async () => {
  const look = vi.spyOn(document, 'visibilityState', 'get');
  const turn = (state: DocumentVisibilityState) => {
    look.mockReturnValue(state);
    document.dispatchEvent(new Event('visibilitychange'));
  };
  await order();
  turn('hidden');
  windows[0]({ errCode: null });
  backend[`${CHECK}A`] = NEWS.SUCCESS;
  await wait(60_000);
  expect(told()).toEqual([]);
  turn('visible');
  await wait(100);
  expect([told(), paid]).toEqual([['充值成功'], 1]);
  look.mockRestore();
});

test('two payments in a row are each confirmed, and the panel stays while the second is made', async () => {
  await order('A');
  windows[0]({ errCode: 0 });
  await order('B');
  backend[`${CHECK}A`] = NEWS.SUCCESS;
  await wait(1000);
  expect([told(), paid]).toEqual([['充值成功'], 0]);
  windows[1]({ errCode: 0 });
  backend[`${CHECK}B`] = NEWS.SUCCESS;
  await wait(1100);
  expect([told(), paid, reloads]).toEqual([['充值成功', '充值成功'], 1, 2]);
});

test.each([
  ['paid back before its diamonds were heard of', NEWS.REFUND, ['充值已退款', '充值成功'], false],
  ['said to be something unknown', NEWS.UNKNOWN, [CONFIRMING, '充值成功'], true],
])('an order that is %s keeps no panel open after the next one', async (_, news, messages, isConfirming) => {
  await order('A');
  backend[`${CHECK}A`] = news;
  windows[0]({ errCode: 0 });
  await wait(10_000);
  expect([payments.isConfirming, paid]).toEqual([isConfirming, 0]);
  await order('B');
  backend[`${CHECK}B`] = NEWS.SUCCESS;
  windows[1]({ errCode: 0 });
  await wait(1100);
  expect([told(), paid]).toEqual([messages, 1]);
});

test('an order that comes after the panel has closed is paid all the same', async () => {
  void panel.getTradeNo();
  panel.dispose();
  await wait(100);
  backend[`${CHECK}A`] = NEWS.SUCCESS;
  windows[0]({ errCode: 0 });
  await wait(2000);
  expect(told()).toEqual(['充值成功']);
});

test('packages that could not be had are asked for again, one request at a time', async () => {
  const answer = backend['GET recharge/list'];
  backend['GET recharge/list'] = [400, { message: '服务器忙' }];
  const other = new RechargeState({ onPaid: () => {} });
  other.initState();
  other.loadMissingPackages();
  await wait(100);
  backend['GET recharge/list'] = answer;
  other.loadMissingPackages();
  await wait(100);
  other.loadMissingPackages();
  expect([other.chosen?.id, asked.filter(({ request }) => request === 'GET recharge/list').length]).toEqual([
    1, 3,
  ]);
  other.dispose();
});
