// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { Constant } from '../../constant/constant';
import type { Answer } from '../../http/ask';
import { DioManager } from '../../http/dio_manager';
import { BASKETBALL, FOOTBALL, type BallType } from '../../model/game_model';
import { serviceTime } from '../../platform/service_time';
import { SpUtil } from '../../platform/sp_util';
import { toasts } from '../../utils/toast_util';
import { GameDaysState, results, schedule } from './game_days_state';
import { ScoreListState } from './score_list_state';
import { matchRow } from './score_rows';

const get = vi.spyOn(DioManager.prototype, 'get');
const lists: ScoreListState[] = [];
let answer: Answer<unknown>;

beforeEach(async () => {
  await SpUtil.getInstance();
  answer = { ok: true, value: [{ football: { id: 1, anchors: [] } }] };
  get.mockReset().mockImplementation(async () => answer);
  runInAction(() => (Constant.ballType = FOOTBALL));
});
afterEach(() => {
  for (const list of lists.splice(0)) list.dispose();
  for (const sport of [1, 2]) SpUtil.putString(`competition_select_key${sport}`, null);
});

async function open(ballType: BallType, more: Partial<ConstructorParameters<typeof ScoreListState>[0]> = {}) {
  const isSeen = () => Constant.ballType === ballType;
  const arrange = (games: Parameters<typeof matchRow>[0][]) => games.map(matchRow);
  const state = new ScoreListState({ ballType, url: `${ballType}`, isSeen, arrange, ...more });
  lists.push(state);
  state.initState();
  await settle();
  return state;
}
const settle = () => vi.waitFor(() => expect(lists.some(({ list }) => list.isLoading)).toBe(false));
const asked = () => get.mock.calls.splice(0).map(([url, fields]) => [url, fields]);
const see = (ballType: BallType) => runInAction(() => (Constant.ballType = ballType));

test('a list in sight is loaded every ten seconds, and at once when it was out of sight for longer', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  await open(FOOTBALL);
  asked();
  await vi.advanceTimersByTimeAsync(20_000);
  expect(asked()).toHaveLength(2);
  see(BASKETBALL);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(asked()).toEqual([]);
  see(FOOTBALL);
  await vi.advanceTimersByTimeAsync(0);
  expect(asked()).toHaveLength(1);
});

test('today’s matches move on where the phone’s clock is ahead', async () => {
  const now = new Date(2026, 4, 8, 12).getTime();
  vi.useFakeTimers({ now: now + 30 * 3600_000 });
  serviceTime.hear(new Date(now).toUTCString());
  onTestFinished(() => {
    vi.useRealTimers();
    serviceTime.hear(new Date().toUTCString());
  });
  const days = new GameDaysState(schedule);
  await open(FOOTBALL, { stretch: () => days.stretchOf(0) });
  asked();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(asked()).toHaveLength(1);
});

test('a goal that one list hears of stands in every list, and no older answer takes it back', async () => {
  const scored = (homeScore: number): Answer<unknown> => ({
    ok: true,
    value: [{ football: { id: 9, home_score: homeScore, status_id: 2, anchors: [] } }],
  });
  answer = scored(0);
  const [now, running] = [await open(FOOTBALL), await open(FOOTBALL)];
  let answerLate: (late: Answer<unknown>) => void = () => {};
  get.mockReturnValueOnce(new Promise((resolve) => (answerLate = resolve)));
  const late = now.refresh();
  answer = scored(1);
  await running.refresh();
  const scores = () => [now, running].map(({ rows }) => rows[0]!.homeScore);
  expect(scores()).toEqual([1, 1]);
  answerLate(scored(0));
  await late;
  expect(scores()).toEqual([1, 1]);
});

test('each sport keeps its own choice of competitions, and reloads when it is next seen', async () => {
  await open(FOOTBALL);
  await open(BASKETBALL);
  const none = { bcids: '', fcids: '' };
  expect(asked()).toEqual([
    ['2', { ...none, ballType: 2 }],
    ['1', { ...none, ballType: 1 }],
  ]);
  SpUtil.putString('competition_select_key2', 'Y,2,82;Z,2,60');
  expect(asked()).toEqual([['2', { bcids: undefined, fcids: '82,60', ballType: 2 }]]);
  SpUtil.putString('competition_select_key1', 'A,1,5;B,1');
  expect(asked()).toEqual([]);
  see(BASKETBALL);
  expect(asked()).toEqual([['1', { bcids: '5', fcids: undefined, ballType: 1 }]]);
  await settle();
  see(FOOTBALL);
  see(BASKETBALL);
  expect(asked()).toEqual([]);
});

test('the matches in play load whenever their tab is opened, others once', async () => {
  await open(FOOTBALL, { isAlwaysFresh: true });
  await open(FOOTBALL);
  asked();
  see(BASKETBALL);
  see(FOOTBALL);
  expect(asked()).toHaveLength(1);
});

test('a failed reload keeps the matches; only the one who pulled hears of it, and the network mends it', async () => {
  const state = await open(FOOTBALL);
  answer = { ok: false, message: '您的网络异常，请重试' };
  runInAction(() => (toasts.message = ''));
  await state.refresh();
  expect(state.list.value).toHaveLength(1);
  expect(toasts.message).toBe('您的网络异常，请重试');
  asked();
  window.dispatchEvent(new Event('offline'));
  expect(asked()).toEqual([]);
  window.dispatchEvent(new Event('online'));
  expect(asked()).toHaveLength(1);
});

test('a day without a tab takes the place of the last one, and loads when it is chosen', async () => {
  const days = new GameDaysState(schedule);
  await open(FOOTBALL, { stretch: () => days.stretchOf(5), isSeen: () => days.tab === 5 });
  asked();
  const first = days.days[0]!;
  const inTenDays = new Date(first.getFullYear(), first.getMonth(), first.getDate() + 10);
  days.showDay(inTenDays);
  expect(days.tab).toBe(5);
  const startTime = inTenDays.getTime() / 1000;
  expect(asked()).toMatchObject([['2', { startTime, endTime: startTime + 86_400 }]]);
  days.showDay(days.days[2]!);
  expect([days.tab, days.days[5]]).toEqual([2, inTenDays]);
});

test('on the day that summer time ends, its last hour belongs to it', () => {
  vi.stubEnv('TZ', 'America/New_York');
  vi.useFakeTimers({ now: new Date(2026, 10, 1, 12) });
  onTestFinished(() => void [vi.useRealTimers(), vi.unstubAllEnvs()]);
  const { startTime, endTime } = new GameDaysState(schedule).stretchOf(0);
  expect(endTime - startTime).toBe(25 * 3600);
});

test('over midnight today goes on to the next day, whoever looks at it asks anew, and a chosen day stays', async () => {
  vi.useFakeTimers({ now: new Date(2026, 4, 8, 23, 59, 50) });
  const friday = new Date(2026, 4, 8).getTime() / 1000;
  const [fixtures, scores, tomorrow] = [schedule, results, schedule].map((kind) => new GameDaysState(kind));
  tomorrow!.showTab(1);
  const shown = () =>
    [fixtures, scores, tomorrow].map((days) => [days!.tab, days!.stretchOf(days!.tab).startTime]);
  await open(FOOTBALL, { stretch: () => fixtures!.stretchOf(0) });
  expect(asked()).toMatchObject([['2', { startTime: friday }]]);
  const saturday = friday + 86_400;
  expect(shown()).toEqual([
    [0, friday],
    [5, friday],
    [1, saturday],
  ]);
  await vi.advanceTimersByTimeAsync(15_000);
  expect(shown()).toEqual([
    [0, saturday],
    [5, saturday],
    [0, saturday],
  ]);
  expect(asked().at(-1)).toMatchObject(['2', { startTime: saturday }]);
  vi.useRealTimers();
});
