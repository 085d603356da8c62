// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { signedIn } from '../../http/signed_in';
import { ApplyPlayPage, AnchorInfoEditPage, LoginPage } from '../../routers/pages';
import { ShowConfirmDialog } from '../../widget/dialogs/show_confirm_dialog';
import { Video } from '../../model/video';
import { UserInfoUtil } from '../../utils/user_info_util';
import { asked, backendAnswers, openPages, signInAnn, startPhone, told, wait } from '../phone_for_test';
import { videos } from '../video/videos';
import { daysOf, DistributionState, toDate } from './distribution_state';
import { MinePageState } from './mine_page_state';
import { VIDEOS, WatchHistory } from './watch_history';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

const MIDNIGHT = new Date(2026, 0, 1).getTime() / 1000;

beforeEach(async () => {
  await startPhone();
  vi.setSystemTime((MIDNIGHT + 3600) * 1000);
});
afterEach(() => void vi.useRealTimers());

test.each([
  ['today', MIDNIGHT + 60, 3, 3],
  ['at midnight', MIDNIGHT, 7, 7],
  ['yesterday', MIDNIGHT - 1, 3, 0],
  ['never', 0, 0, 0],
])('signed in %s', (_, signIn, signInTimes, days) => {
  signInAnn({ signIn, signInTimes });
  expect(new MinePageState().signedInDays).toBe(days);
});

test('the tasks tell how today stands, and not who has signed out meanwhile', async () => {
  signInAnn();
  backendAnswers({
    'GET user': { id: 'ann', silver: 5 },
    'GET dailyTask': { signIn: MIDNIGHT, signInTimes: 2, receive: 4 },
  });
  void UserInfoUtil.refreshUser();
  await wait();
  expect(signedIn.user).toMatchObject({ silver: 5, signInTimes: 2, receive: 4 });
  void UserInfoUtil.refreshUser();
  signedIn.forget();
  await wait();
  expect(signedIn.user).toBeNull();
});

test.each([
  ['has not applied', {}, {}, [ApplyPlayPage]],
  ['waits for an answer', { state: 2 }, {}, [ApplyPlayPage]],
  ['is an anchor', { state: 1 }, { id: 'ann' }, [AnchorInfoEditPage]],
])('the anchor’s centre for who %s', async (_, application, room, pages) => {
  signInAnn();
  backendAnswers({ 'GET anchor': application, 'GET room?roomId=ann': room });
  void new MinePageState().openAnchorCentre();
  await wait();
  expect(openPages()).toEqual(pages);
});

test('who signs out while the anchor’s centre opens hears no more of it', async () => {
  signInAnn();
  backendAnswers({ 'GET anchor': [400, { message: '服务器忙' }] });
  void new MinePageState().openAnchorCentre();
  signedIn.forget();
  await wait();
  expect([openPages(), told(), asked.length]).toEqual([[], [], 1]);
});

test('who is on the air elsewhere can’t go live here; who isn’t signed in signs in first', async () => {
  const state = new MinePageState();
  void state.goLive();
  expect(openPages()).toEqual([LoginPage]);
  signInAnn();
  backendAnswers({ 'GET anchor': { state: 1 }, 'GET room?roomId=ann': { id: 'ann', playState: true } });
  void state.goLive();
  await wait();
  expect(openPages()).toEqual([LoginPage, ShowConfirmDialog]);
});

test('three rows deleted quickly are those three, in whatever order the answers come', async () => {
  signInAnn();
  const rows = ['a', 'b', 'c', 'd', 'e'].map((id) => ({ id, createTime: 7 }));
  backendAnswers({
    'GET story/history/list?page=1&num=10': [200, rows],
    'GET story/history/list?page=2&num=10': [200, []],
  });
  const history = new WatchHistory(VIDEOS);
  history.initState();
  await wait();
  await history.list.loadMore();
  for (const id of ['b', 'd', 'c']) void history.delete(id);
  await wait();
  expect(history.list.rows.map(({ id, time }) => [id, time])).toEqual([
    ['a', 7],
    ['e', 7],
  ]);
  backendAnswers({ 'DELETE story/history': [400, { message: '忙' }] });
  void history.delete('a');
  await wait();
  expect([history.list.rows.length, told()]).toEqual([2, ['忙']]);
  history.dispose();
});

test('a watched video keeps what only other pages tell of it', async () => {
  signInAnn();
  const known = { title: '绝杀', userId: 'bob', username: '小白', video: 'a.mp4', good: 5, createTime: 3 };
  const video = videos.take(Video.create({ id: 'v', ...known }));
  const row = { id: 'v', title: '最后一秒绝杀', createTime: 900 };
  backendAnswers({ 'GET story/history/list?page=1&num=10': [200, [row]] });
  const history = new WatchHistory(VIDEOS);
  history.initState();
  await wait();
  expect(history.list.rows).toMatchObject([{ thing: { ...known, title: row.title }, time: 900 }]);
  expect(history.list.rows[0].thing).toBe(video);
  history.dispose();
});

test('an agent’s incomes: a month’s days, and no other month’s under its name', async () => {
  signInAnn();
  const days = (from: number, to: number) => `GET agent/dailyIncome/list?startTime=${from}&endTime=${to}`;
  backendAnswers({
    'GET agent': { cashout: 100.1, income: 20.7, addTime: MIDNIGHT - 86_400 },
    'GET agent/todayIncome': '5.10',
    [days(20260101, 20260131)]: [200, [{ id: 'x', date: 20260101, income: 5.1 }]],
    [days(20240201, 20240229)]: [400, { message: '忙' }],
  });
  const state = new DistributionState();
  state.initState();
  await wait();
  expect([state.profitAll, state.profits.value?.length, state.month.firstYear]).toEqual([125.9, 1, 2025]);
  state.month.choose(new Date(2024, 1, 3));
  await wait();
  expect([state.profits.value, state.profits.failure]).toEqual([null, '忙']);
  state.dispose();
});

test.each([
  [new Date(2023, 1), 20230201, 20230228],
  [new Date(2100, 1), 21000201, 21000228],
  [new Date(2021, 11), 20211201, 20211231],
])('the days of %s', (month, startTime, endTime) => {
  expect(daysOf(month)).toEqual({ startTime, endTime });
});

test('times in seconds and in milliseconds are the same day', () => {
  expect(toDate(1_600_000_000)).toEqual(toDate(1_600_000_000_000));
  expect(asked).toEqual([]);
});
