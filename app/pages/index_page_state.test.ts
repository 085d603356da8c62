// @vitest-environment jsdom
import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Constant } from '../constant/constant';
import {
  OnRefreshFollowStatusEvent,
  OnRefreshLoginStatusEvent,
  OnRefreshReddotEvent,
  OnRefreshScrollEvent,
  OnRefreshTaskEvent,
  OnRefreshVideoStopEvent,
  OnSwitchHomeTabEvent,
} from '../eventbus/events';
import { backendAnswers } from '../http/backend_for_test';
import { UserInfo } from '../model/user_info';
import type { PushMessage } from '../platform/push_notice';
import { CustomRoute, pageStack, showSheet } from '../routers/page_stack';
import { IndexPage, LivingRoomWithProphesyPage, LoginPage, MyTaskPage, UpdateDialog } from '../routers/pages';
import { HotEventBusUtils } from '../eventbus/event_bus_util';
import { KeySingle } from '../utils/key_single';
import { SpUtil } from '../platform/sp_util';
import { toasts } from '../utils/toast_util';
import { UserInfoUtil } from '../utils/user_info_util';
import { signedIn } from '../http/signed_in';
import { IndexPageState } from './index_page_state';
import { storeConfig } from './splash_page';

vi.mock('../platform/transport');
vi.mock('../platform/debug_log');
let notify: (message: PushMessage) => void;
vi.mock('../platform/push', () => ({
  registerPush(handler: (message: PushMessage) => void) {
    notify = handler;
    return () => {};
  },
}));

/** Names of the events fired, in order. */
const fired: string[] = [];
for (const kind of [
  OnRefreshFollowStatusEvent,
  OnRefreshLoginStatusEvent,
  OnRefreshScrollEvent,
  OnRefreshVideoStopEvent,
]) {
  HotEventBusUtils.on<object>(kind, (event) => fired.push(event.constructor.name));
}

let page: IndexPageState;
const wait = (milliseconds = 0) => vi.advanceTimersByTimeAsync(milliseconds);
const opened = () =>
  pageStack.entries.filter(({ isClosing }) => !isClosing).map(({ route }) => route.element.type);

beforeEach(async () => {
  vi.useFakeTimers({ now: new Date('2024-05-01T12:00:00') });
  localStorage.clear();
  await SpUtil.getInstance();
  signedIn.save(UserInfo.create({ id: 'ann', token: 'token-ann' }));
  backendAnswers({ 'GET live': { id: '9', layout: 1 }, 'GET config/dict?key=prophesy': '{"minWager":20}' });
  page = new IndexPageState();
  page.initState();
  await wait();
  fired.length = 0;
});
afterEach(() => {
  page.dispose();
  runInAction(() => {
    pageStack.entries.clear();
    Constant.openLogin = false;
    toasts.hide();
  });
  KeySingle.instance.newsRecommendKey.currentState = null;
  vi.useRealTimers();
});

test.each([
  ['05:59', true],
  ['06:00', false],
  ['18:59', false],
  ['19:00', true],
])('at %s the night flag is %s', (time, isNight) => {
  vi.setSystemTime(new Date(`2024-05-01T${time}:00`));
  const other = new IndexPageState();
  other.initState();
  expect(SpUtil.getBool('isBlack')).toBe(isNight);
  other.dispose();
});

test('a new tab stops the videos; the one that shows already does nothing', async () => {
  page.tapTab(0);
  await wait();
  expect(fired).toEqual([]);
  page.tapTab(1);
  page.tapTab(2);
  await wait();
  expect(fired).toEqual(['OnRefreshScrollEvent', 'OnRefreshVideoStopEvent', 'OnRefreshVideoStopEvent']);
  HotEventBusUtils.fire(new OnSwitchHomeTabEvent(4));
  await wait();
  expect([page.tab, fired.at(-1)]).toEqual([4, 'OnRefreshVideoStopEvent']);
});

test('the user centre shows what one owns now, also after a page above it has closed', async () => {
  const isShown = observable.box(true);
  page.dispose();
  page = new IndexPageState(() => isShown.get());
  page.initState();
  for (const gold of [5, 9]) {
    backendAnswers({ 'GET user': { id: 'ann', gold } });
    runInAction(() => isShown.set(true));
    page.tapTab(4);
    await wait();
    expect(signedIn.user?.gold).toBe(gold);
    runInAction(() => isShown.set(false));
  }
});

test('who keeps the app open hears where the chats have moved', async () => {
  backendAnswers({ 'GET config': { url: { chatUrl: 'wss://moved.test' } } });
  await wait(10 * 60_000);
  expect(Constant.chatUrl).toBe('wss://moved.test');
});

test('messages need a signed-in user', () => {
  signedIn.forget();
  page.tapTab(3);
  expect([page.tab, opened()]).toEqual([0, [LoginPage]]);
  signedIn.save(UserInfo.create({ id: 'ann', token: 't' }));
  page.tapTab(3);
  expect(page.tab).toBe(3);
});

test.each([
  ['already there', 0],
  ['still being fetched', 500],
])('the recommended news, %s, load once, when their tab shows, however it is reached', async (_, delay) => {
  const news = { typeId: 0, getData: vi.fn(), getBannerList: vi.fn() };
  setTimeout(() => (KeySingle.instance.newsRecommendKey.currentState = news), delay);
  await wait();
  expect(news.getData).not.toHaveBeenCalled();
  HotEventBusUtils.fire(new OnSwitchHomeTabEvent(2));
  await wait(delay);
  page.tapTab(1);
  page.tapTab(2);
  KeySingle.instance.indexPageKey.currentState?.changePage();
  expect([news.getData.mock.calls.length, news.getBannerList.mock.calls.length]).toEqual([1, 1]);
});

test('the banner of a finished task lasts 3 s from the latest one, and leads to the tasks', async () => {
  HotEventBusUtils.fire(new OnRefreshTaskEvent(401));
  await wait(2000);
  HotEventBusUtils.fire(new OnRefreshTaskEvent(402));
  await wait(2000);
  expect(page.finishedTask).toBe('打赏钻石礼物');
  await wait(1000);
  expect(page.finishedTask).toBe('');
  HotEventBusUtils.fire(new OnRefreshTaskEvent(400));
  await wait();
  page.openTasks();
  expect([page.finishedTask, opened()]).toEqual(['', [MyTaskPage]]);
});

test('the red dot needs unread messages and a user', async () => {
  SpUtil.putInt('showReddot', 1);
  HotEventBusUtils.fire(new OnRefreshReddotEvent());
  await wait();
  expect(page.showsReddot).toBe(true);
  signedIn.forget();
  expect(page.showsReddot).toBe(false);
});

const announce = (version: number, force = false) => storeConfig({ url: {}, version: { version, force } });

test.each([
  ['the first that the phone hears of, and the same again', [57, 57], []],
  ['a newer one', [57, 58], [UpdateDialog]],
  ['an older one', [57, 56], []],
])('a release is offered only to who has an older one: %s', async (_, versions, expected) => {
  // Also where the configuration comes late.
  await wait(1000);
  versions.forEach((version) => announce(version, true));
  expect(opened()).toEqual(expected);
});

test.each([
  [false, [MyTaskPage], [UpdateDialog]],
  [true, [MyTaskPage, UpdateDialog], [UpdateDialog]],
])(
  'a release that is told late (force: %s) waits until its user is through, unless it must be',
  async (force, meanwhile, afterwards) => {
    announce(1);
    await wait(5000);
    const other = pageStack.push(CustomRoute(MyTaskPage, {}));
    const main = pageStack.pushBelow(other, CustomRoute(IndexPage, {}));
    announce(2, force);
    expect(opened()).toEqual([IndexPage, ...meanwhile]);
    other.close();
    expect(opened()).toEqual([IndexPage, ...afterwards]);
    main.close();
  },
);

test('a tapped notice opens its room; one that only arrives doesn’t', async () => {
  notify({ type: '1', id: '9', tapped: false });
  await wait();
  expect(opened()).toEqual([]);
  notify({ type: '1', id: '9', tapped: true });
  await wait();
  expect(opened()).toEqual([LivingRoomWithProphesyPage]);

  // Whoever is in that room stays there, also behind a sheet.
  const sheet = showSheet(MyTaskPage, {});
  notify({ type: '1', id: '9', tapped: true });
  await wait();
  expect(opened()).toEqual([LivingRoomWithProphesyPage, MyTaskPage]);
  sheet.close();

  backendAnswers({ 'GET live': [400, { message: '直播间不存在' }] });
  notify({ type: '1', id: '10', tapped: true });
  await wait();
  expect([opened().length, toasts.message]).toEqual([1, '直播间不存在']);
});

test.each([
  ['signs in again', () => signedIn.save(UserInfo.create({ id: 'ann', token: 'new' }))],
  ['signs in as somebody else', () => signedIn.save(UserInfo.create({ id: 'bob', token: 'new' }))],
  ['signs in no more', () => {}],
])('a notice tapped with an expired session opens its room once the user %s', async (_, signIn) => {
  const room = { id: '9', layout: 1 };
  backendAnswers({ 'GET live': () => (signedIn.token === 'token-ann' ? [401, ''] : room) });
  notify({ type: '1', id: '9', tapped: true });
  await wait(1000);
  expect(pageStack.topPage?.route.element.type).toBe(LoginPage);
  signIn();
  pageStack.top?.close();
  await wait();
  expect(opened()).toEqual([LivingRoomWithProphesyPage]);
});

test('a notice whose room comes late opens nothing over what its user has gone on to', async () => {
  let answer: (room: object) => void = () => {};
  pageStack.push(CustomRoute(IndexPage, {}));
  backendAnswers({ 'GET live': new Promise((resolve) => (answer = resolve)) });
  notify({ type: '1', id: '9', tapped: true });
  pageStack.back();
  UserInfoUtil.gotoLogin();
  await wait();
  answer({ id: '9', layout: 1 });
  await wait();
  pageStack.top?.close();
  await wait();
  expect(opened()).toEqual([IndexPage]);
});

test('a sign-in elsewhere signs out this user only', async () => {
  notify({ type: '2', userId: 'bob', tapped: false });
  await wait();
  expect([signedIn.id, fired]).toEqual(['ann', []]);
  notify({ type: '2', userId: 'ann', tapped: false });
  await wait();
  expect([signedIn.id, fired, toasts.message]).toEqual([
    '',
    ['OnRefreshLoginStatusEvent'],
    '您的帐号在其它设备登录',
  ]);
});

test('a phone that hears of its own sign-in stays signed in', async () => {
  signedIn.save({ ...signedIn.copy(), token: 'token-after-binding' });
  notify({ type: '2', userId: 'ann', tapped: false });
  await wait();
  expect([signedIn.id, fired]).toEqual(['ann', []]);
});

test('the smallest stake is taken from the configuration', () => {
  expect(Constant.minWager).toBe(20);
});
