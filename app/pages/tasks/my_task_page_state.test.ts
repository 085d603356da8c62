// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi, onTestFinished } from 'vitest';
import { Shop } from '../../model/shop';
import { signedIn } from '../../http/signed_in';
import { MyTaskPage } from '../../routers/pages';
import { serviceTime } from '../../platform/service_time';
import { pageStack } from '../../routers/page_stack';
import { ShowConfirmDialog } from '../../widget/dialogs/show_confirm_dialog';
import { AnchorListPage } from '../home/pages';
import { ProphesySuccessDialog } from '../livingroom/pages';
import {
  asked,
  backendAnswers,
  Elsewhere,
  open,
  openPages,
  signInAnn,
  startPhone,
  told,
  topPage,
  wait,
} from '../phone_for_test';
import { MyTaskPageState } from './my_task_page_state';
import { ShopDetailPageState } from './shop_detail_page';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

const NOON = new Date(2025, 11, 31, 12).getTime();
const seconds = (time: number) => time / 1000;
/** For 50, just now or the day before. */
const bought = (id: string) => ({
  id,
  delta: -50,
  addTime: seconds(Date.now()) - (id === 'old' ? 86_400 : 0),
});
const posts = () => asked.filter(({ request }) => request.startsWith('POST'));

let backend: Record<string, unknown>;
let state: MyTaskPageState;

beforeEach(async () => {
  await startPhone();
  vi.setSystemTime(NOON);
  signInAnn({ silver: 100 });
  backend = {
    'GET user': { id: 'ann', silver: 130 },
    'GET detail/list': [200, [bought('old')]],
    'GET config/dict?key=mrrw': JSON.stringify({ follow: { total: 3, silver: 10, state: true, items: [] } }),
    'GET config/dict?key=qrqd': JSON.stringify({ day4: { gold: 1, silver: 25 } }),
  };
  today({ signIn: seconds(NOON) - 86_400, signInTimes: 3, followComplete: 2, followReceived: 1 });
  backendAnswers(backend);
  open(Elsewhere, {});
  openTasks();
});
afterEach(() => {
  state.dispose();
  vi.setSystemTime(NOON);
  serviceTime.hear(new Date(NOON).toUTCString());
  vi.useRealTimers();
});

function openTasks() {
  state = new MyTaskPageState(open(MyTaskPage, {}));
  state.initState();
}

function today(task: object) {
  backend['GET dailyTask'] = task;
}

test('signs in once, however often it is tapped, with the reward of that day', async () => {
  // Opened anew: the answers to the first time may be there already.
  state.dispose();
  openTasks();
  expect(state.canSignIn).toBeNull();
  void state.doSignIn();
  await wait();
  expect([state.canSignIn, state.daysDone, posts()]).toEqual([true, 3, []]);
  today({ signIn: seconds(NOON), signInTimes: 4 });
  void state.doSignIn();
  void state.doSignIn();
  await wait();
  void state.doSignIn();
  await wait();
  expect(posts()).toEqual([{ request: 'POST dailyTask/signIn', body: { gold: 1, silver: 25 } }]);
  expect([state.canSignIn, state.daysDone, signedIn.user?.silver]).toEqual([false, 4, 130]);
});

test.each([
  ['a task', () => state.doReceiver(state.rows[0]!)],
  ['the sign-in', () => state.doSignIn()],
])('the silver for %s shows by itself where it is booked some seconds later', async (_, earn) => {
  backend['GET user'] = { id: 'ann', silver: 100 };
  backend['POST dailyTask/receive'] = { silver: 25 };
  await wait();
  void earn();
  await wait();
  backend['GET user'] = { id: 'ann', silver: 125 };
  await wait(3000);
  expect([posts().length, signedIn.user?.silver]).toEqual([1, 125]);
});

test('nobody signs in before the reward is known that the request names, nor twice where the tasks can’t be had', async () => {
  const rewards = backend['GET config/dict?key=qrqd'];
  backend['GET config/dict?key=qrqd'] = null;
  state.dispose();
  openTasks();
  await wait();
  void state.doSignIn();
  await wait();
  expect([state.canSignIn, posts()]).toEqual([null, []]);
  backend['GET config/dict?key=qrqd'] = rewards;
  window.dispatchEvent(new Event('online'));
  await wait();
  backend['GET dailyTask'] = null;
  for (let tap = 0; tap < 2; tap++) {
    void state.doSignIn();
    await wait();
    expect([state.canSignIn, state.daysDone]).toEqual([false, 4]);
  }
  expect(posts().map(({ body }) => body)).toEqual([{ gold: 1, silver: 25 }]);
});

test.each([
  ['noon', NOON],
  ['midnight', NOON + 12 * 3600_000 - 1000],
])('a sign-in at %s whose answer was lost is seen all the same', async (_, time) => {
  vi.setSystemTime(time);
  await wait(0);
  backend['POST dailyTask/signIn'] = null;
  backend['GET dailyTask'] = null;
  void state.doSignIn();
  await wait(6000);
  today({ signIn: seconds(time), signInTimes: 4 });
  await wait(6000);
  // After midnight it is time for the next one.
  expect([state.canSignIn, told()]).toEqual([time > NOON, []]);
});

test.each(['Asia/Shanghai', 'America/New_York'])(
  'in %s, China’s midnight begins the next day',
  async (zone) => {
    vi.stubEnv('TZ', zone);
    onTestFinished(() => void vi.unstubAllEnvs());
    today({ signIn: seconds(NOON), signInTimes: 4 });
    state.reload();
    await wait(11 * 3600_000);
    expect(state.canSignIn).toBe(false);
    today({ signIn: seconds(NOON), signInTimes: 4, followComplete: 0 });
    await wait(3600_000 + 5000);
    expect(state.canSignIn).toBe(true);
    expect(state.rows[0]).toMatchObject({ state: 'open', progress: '进度0/3' });
  },
);

test.each([-2, 2])(
  'by a phone whose date is %s days off, the service says whether to sign in',
  async (days) => {
    vi.setSystemTime(NOON + days * 86_400_000);
    serviceTime.hear(new Date(NOON).toUTCString());
    await wait(5000);
    expect(state.canSignIn).toBe(true);
    today({ signIn: seconds(NOON), signInTimes: 4 });
    state.reload();
    await wait();
    expect(state.canSignIn).toBe(false);
  },
);

test('takes a reward once, and says what it was', async () => {
  await wait();
  backend['POST dailyTask/receive'] = { silver: 10 };
  const [follow] = state.rows;
  void state.doReceiver(follow);
  void state.doReceiver(follow);
  await wait();
  expect(posts()).toEqual([{ request: 'POST dailyTask/receive', body: { type: 1 } }]);
  expect(topPage(ProphesySuccessDialog).props).toEqual({ title: '领取成功', content: '积分 +10' });
});

test('two rewards that are tapped quickly both come', async () => {
  backend['GET config/dict?key=mrrw'] = JSON.stringify({
    follow: { total: 3, silver: 10, state: true, items: [] },
    comment: { total: 3, silver: 5, state: true, items: [] },
  });
  today({ followComplete: 1, commentComplete: 1 });
  backend['POST dailyTask/receive'] = { silver: 10 };
  state.reload();
  await state.rules.load();
  for (const row of state.rows) void state.doReceiver(row);
  await wait();
  expect(posts().map(({ body }) => body)).toEqual([{ type: 1 }, { type: 2 }]);
  expect(openPages().filter((page) => page === ProphesySuccessDialog)).toHaveLength(1);
});

test('leads to where tasks are done: all pages make way for a main tab', async () => {
  open(Elsewhere, {});
  state.goTo('shareVideo');
  await wait();
  expect(openPages()).toEqual([Elsewhere]);
  const page = open(MyTaskPage, {});
  new MyTaskPageState(page).goTo('follow');
  expect(openPages()).toEqual([Elsewhere, AnchorListPage]);
});

test.each([
  ['too dear', { silver: 101 }, 'tooDear'],
  ['just right', { silver: 100 }, 'ready'],
  ['had already', { silver: 1, exchange: false }, 'taken'],
])('a ware that is %s', (_, ware, offer) => {
  const props = { shop: Shop.create({ id: 7, ...ware }), onExchange: () => {} };
  expect(new ShopDetailPageState(open(Elsewhere, {}), props).offer).toBe(offer);
});

test('exchanges once, and leaves the page', async () => {
  const onExchange = vi.fn();
  const shop = new ShopDetailPageState(open(Elsewhere, {}), {
    shop: Shop.create({ id: 7, silver: 50 }),
    onExchange,
  });
  const before = pageStack.open.length;
  for (let tap = 0; tap < 2; tap++) {
    shop.tap();
    if (tap === 0) topPage(ShowConfirmDialog).props.onTap(1);
  }
  await wait();
  expect(posts()).toEqual([{ request: 'POST shop/exchange', body: { id: 7 } }]);
  expect([told(), onExchange.mock.calls.length, pageStack.open.length]).toEqual([['兑换成功'], 1, before]);
  expect(signedIn.user?.silver).toBe(50);
});

test('who leaves an exchange under way and opens the ware again finds it under way', async () => {
  const props = { shop: Shop.create({ id: 7, silver: 10 }), onExchange: () => {} };
  new ShopDetailPageState(open(Elsewhere, {}), props).tap();
  topPage(ShowConfirmDialog).props.onTap(1);
  const again = new ShopDetailPageState(open(Elsewhere, {}), props);
  expect(again.isExchanging).toBe(true);
  await wait();
  expect(again.isExchanging).toBe(false);
});

test.each([
  ['had been done', ['new', 'old'], ['兑换成功'], true],
  ['had not', ['old'], ['您的网络异常，请重试'], false],
  ['is unknown', null, ['暂未确认兑换结果，请先查看明细'], false],
])('an exchange whose answer was lost and that %s', async (_, records, said, isLeft) => {
  await wait();
  const page = open(Elsewhere, {});
  const shop = Shop.create({ id: 7, silver: 50 });
  new ShopDetailPageState(page, { shop, onExchange: () => {} }).tap();
  backend['POST shop/exchange'] = () => {
    backend['GET detail/list'] = records && [200, records.map(bought)];
    return null;
  };
  topPage(ShowConfirmDialog).props.onTap(1);
  await wait(15_000);
  expect([told(), page.isClosing]).toEqual([said, isLeft]);
});

/** What its user is told in the end. */
async function exchange(id: number) {
  const shop = Shop.create({ id, silver: 50 });
  new ShopDetailPageState(open(Elsewhere, {}), { shop, onExchange: () => {} }).tap();
  topPage(ShowConfirmDialog).props.onTap(1);
  await wait(15_000);
  return told().splice(0);
}

test('silver spent later on something else doesn’t pass for an exchange that never arrived', async () => {
  backend['POST shop/exchange'] = null;
  expect(await exchange(7)).toEqual(['您的网络异常，请重试']);
  await wait(3600_000);
  backend['GET detail/list'] = [200, [bought('later')]];
  backend['POST shop/exchange'] = 'ok';
  expect([await exchange(7), posts().length]).toEqual([['兑换成功'], 2]);
});

test('nor does another ware of the same price that was had meanwhile', async () => {
  backend['POST shop/exchange'] = null;
  expect(await exchange(7)).toEqual(['您的网络异常，请重试']);
  backend['GET detail/list'] = [200, [bought('other')]];
  backend['POST shop/exchange'] = 'ok';
  expect(await exchange(8)).toEqual(['兑换成功']);
  expect([await exchange(7), posts().length]).toEqual([['兑换成功'], 3]);
});

test('nor does what somebody else has had who signs in meanwhile', async () => {
  backend['POST shop/exchange'] = () => {
    signInAnn({ id: 'bob', token: 'token-bob' });
    backend['GET detail/list'] = [200, [bought('of bob')]];
    return null;
  };
  await exchange(7);
  expect(asked.filter(({ request }) => request.startsWith('GET detail/list'))).toEqual([]);
  signInAnn({ silver: 100 });
  backend['GET detail/list'] = [200, [{ ...bought('of ann'), addTime: seconds(Date.now() - 15_000) }]];
  expect([await exchange(7), posts().length]).toEqual([['上次的兑换已成功'], 1]);
});

test('an exchange that the backend was too slow for may still be carried out', async () => {
  await wait();
  const shop = Shop.create({ id: 7, silver: 50 });
  new ShopDetailPageState(open(Elsewhere, {}), { shop, onExchange: () => {} }).tap();
  backend['POST shop/exchange'] = new Promise((resolve) => setTimeout(() => resolve(null), 15_000));
  backend['GET user'] = { id: 'ann', silver: 100 };
  topPage(ShowConfirmDialog).props.onTap(1);
  await wait(15_000);
  await wait();
  expect(told()).toEqual(['暂未确认兑换结果，请先查看明细']);
});

test('a reward that comes after the page has made way is not spoken of', async () => {
  await wait();
  backend['POST dailyTask/receive'] = { silver: 10 };
  void state.doReceiver(state.rows[0]);
  state.goTo('follow');
  await wait();
  expect(pageStack.top?.route.element.type).toBe(AnchorListPage);
});
