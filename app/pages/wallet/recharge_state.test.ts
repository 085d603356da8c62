// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { OnRefreshFollowStatusEvent } from '../../eventbus/events';
import { signedIn } from '../../http/signed_in';
import { type PayResult, wechat } from '../../platform/wechat';
import { asked, backendAnswers, signInAnn, startPhone, told, wait } from '../phone_for_test';
import { RechargeState } from './recharge_state';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

const CHECK = 'GET wechat/pay/check?tradeType=WECHAT_APP&tradeNo=';
const NEWS = { SUCCESS: { code: 'SUCCESS' }, UNPAID: { code: 'NOTPAY' } };

let backend: Record<string, unknown>;
let windows: ((result: PayResult) => void)[];
let paid: number;
let reloads: number;
let panel: RechargeState;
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
  paid = reloads = 0;
  vi.spyOn(wechat, 'pay').mockImplementation(async (placeOrder) => {
    if (!(await placeOrder())) return null;
    return new Promise((resolve) => windows.push(resolve));
  });
  const news = HotEventBusUtils.on(OnRefreshFollowStatusEvent, () => (reloads += 1));
  panel = new RechargeState({ onPaid: () => (paid += 1) });
  panel.initState();
  await wait(100);
  return () => {
    news.cancel();
    panel.dispose();
  };
});
afterEach(() => void vi.useRealTimers());

test('asks once a second until the order is paid, and tells it once', async () => {
  panel.choose(1);
  void panel.getTradeNo();
  void panel.getTradeNo();
  await wait(100);
  expect(orders().map(({ body }) => body)).toEqual([
    { roomId: '', tradeType: 'WECHAT_APP', rechargeId: '2' },
  ]);
  backend[`${CHECK}A`] = NEWS.UNPAID;
  windows[0]({ errCode: 0 });
  await wait(1500);
  expect([checks().length, panel.isConfirming, told()]).toEqual([2, true, []]);
  backend[`${CHECK}A`] = NEWS.SUCCESS;
  await wait(5000);
  expect([checks().length, panel.isConfirming, told(), paid, reloads]).toEqual([
    3,
    false,
    ['充值成功'],
    1,
    1,
  ]);
});

test.each([
  ['cancelled', { errCode: -2 }, '取消支付', 0],
  ['failed', { errCode: -1 }, '支付失败', 0],
  ['blocked', { errCode: -1, errStr: '浏览器拦截了微信支付窗口' }, '浏览器拦截了微信支付窗口', 0],
  ['window closed without paying', { errCode: null }, '取消支付', 1],
])('%s: one message, and the choice stays', async (_, result, message, checked) => {
  backend[`${CHECK}A`] = NEWS.UNPAID;
  panel.choose(1);
  void panel.getTradeNo();
  await wait(100);
  windows[0](result);
  await wait(5000);
  expect([told(), checks().length, paid, panel.chargeIndex]).toEqual([[message], checked, 0, 1]);
});

test('a payment whose window was closed by hand counts', async () => {
  backend[`${CHECK}A`] = NEWS.SUCCESS;
  void panel.getTradeNo();
  await wait(100);
  windows[0]({ errCode: null });
  await wait(100);
  expect([told(), paid]).toEqual([['充值成功'], 1]);
});

test('a payment that the backend hears of after its window was closed still shows in the balance', async () => {
  backend[`${CHECK}A`] = NEWS.UNPAID;
  void panel.getTradeNo();
  await wait(100);
  windows[0]({ errCode: null });
  await wait(100);
  backend['GET user'] = { id: 'ann', gold: 67 };
  await wait(3000);
  expect(signedIn.user?.gold).toBe(67);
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

test('two payments in a row are each confirmed, and the panel stays until both are', async () => {
  void panel.getTradeNo();
  await wait(100);
  backend[`${CHECK}A`] = backend[`${CHECK}B`] = NEWS.UNPAID;
  windows[0]({ errCode: 0 });
  nextOrder('B');
  void panel.getTradeNo();
  await wait(100);
  backend[`${CHECK}A`] = NEWS.SUCCESS;
  await wait(1000);
  expect([told(), paid]).toEqual([['充值成功'], 0]);
  windows[1]({ errCode: 0 });
  backend[`${CHECK}B`] = NEWS.SUCCESS;
  await wait(1000);
  expect([told(), paid, reloads]).toEqual([['充值成功', '充值成功'], 1, 2]);
});

test('closed while the backend is asked: asks no more, says so, and looks at the balance again', async () => {
  backend[`${CHECK}A`] = NEWS.UNPAID;
  void panel.getTradeNo();
  await wait(100);
  windows[0]({ errCode: 0 });
  await wait(100);
  panel.dispose();
  await wait(2000);
  backend['GET user'] = { id: 'ann', gold: 67 };
  await wait(2000);
  expect([checks().length, told(), paid]).toEqual([1, ['支付确认中，请稍后查看余额'], 0]);
  expect(signedIn.user?.gold).toBe(67);
});

test('a failed check ends the asking; the balance is loaded all the same', async () => {
  backend[`${CHECK}A`] = [400, { message: '服务器忙' }];
  backend['GET user'] = { id: 'ann', gold: 67 };
  void panel.getTradeNo();
  await wait(100);
  windows[0]({ errCode: 0 });
  await wait(5000);
  expect([checks().length, told(), signedIn.user?.gold]).toEqual([1, ['服务器忙'], 67]);
});

test('who signs in meanwhile hears nothing of it', async () => {
  backend[`${CHECK}A`] = NEWS.UNPAID;
  void panel.getTradeNo();
  await wait(100);
  windows[0]({ errCode: 0 });
  await wait(100);
  signedIn.forget();
  signInAnn({ id: 'bob' });
  backend[`${CHECK}A`] = [400, { message: '订单不存在' }];
  await wait(5000);
  expect(told()).toEqual([]);
});

test('an order that comes after the panel has closed is not paid', async () => {
  const started = panel.getTradeNo();
  panel.dispose();
  await wait(100);
  await started;
  expect([windows.length, told()]).toEqual([0, []]);
});
