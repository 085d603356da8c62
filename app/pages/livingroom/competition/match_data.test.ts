// @vitest-environment jsdom
import { autorun, observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { asked, backendAnswers } from '../../../http/backend_for_test';
import { BASKETBALL, type BallType, FOOTBALL } from '../../../model/game_model';
import { MatchData } from './match_data';
import { OddsChanges } from './odds_changes_page';
import { EUROPE } from './odds_tables';

vi.mock('../../../platform/transport');
vi.mock('../../../platform/debug_log');

const side = { home: 1, away: 2 };
const stats = {
  ball_rate: side,
  penalty_kick: side,
  dangerous_attack: side,
  attack: side,
  deflection: side,
  shots_on_target: side,
  red: side,
  yellow: side,
  corner_kick: side,
};
const lineup = { injury: [], first: [], substitutes: [], replace: [] };
const empty = { list: [], min: [], max: [], average: [] };

let status = 4;
const answers = {
  'GET football/detail': () => ({ detail: { status_id: status }, incidents: [], stats }),
  'GET basketball/detail': () => ({ detail: { status_id: status }, home_stats: [], away_stats: [] }),
  'GET football/lineup': { home: lineup, away: lineup },
  'GET football/odds': { asia: empty, bs: empty, eu: empty },
  'GET football/odds/detail': [],
};
const requests = () => asked.map(({ request }) => request.replace('GET ', ''));

beforeEach(() => {
  vi.useFakeTimers();
  [status, asked.length] = [4, 0];
  backendAnswers(answers, {});
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** The requests of the next so many seconds. */
async function during(seconds: number) {
  asked.length = 0;
  await vi.advanceTimersByTimeAsync(seconds * 1000);
  return requests();
}

function show(matchId: number, ballType: BallType = FOOTBALL) {
  const page = observable({ isCovered: false });
  const match = new MatchData(ballType, matchId, page);
  match.initState();
  return { match, page };
}

const SITUATION = 'football/detail?id=7';

test('the score is reloaded on every tab, with what moves in the one in sight, until the page is left', async () => {
  const { match } = show(7);
  expect(await during(1)).toEqual([]);
  expect(await during(20)).toEqual([SITUATION, SITUATION]);
  match.showTab(2);
  expect(await during(10)).toEqual([SITUATION]);
  match.showTab(4);
  expect(requests().at(-1)).toBe('football/odds?id=7');
  expect(await during(10)).toEqual([SITUATION, 'football/odds?id=7']);
  match.showTab(0);

  const visibility = vi.spyOn(document, 'visibilityState', 'get');
  const turn = (state: DocumentVisibilityState) => {
    visibility.mockReturnValue(state);
    document.dispatchEvent(new Event('visibilitychange'));
  };
  turn('hidden');
  expect(await during(30)).toEqual([]);
  // Whoever comes back to the app or to a tab sees at once how it stands.
  turn('visible');
  expect(await during(1)).toEqual([SITUATION]);
  match.showTab(4);
  expect(requests().at(-1)).toBe('football/odds?id=7');
  match.dispose();
  expect(await during(60)).toEqual([]);
  expect(vi.getTimerCount()).toBe(0);
});

test('a page opened before the kick-off starts by itself; its header shows what the situation says', async () => {
  status = 1;
  const { match } = show(7);
  await during(1);
  status = 2;
  match.showTab(3);
  await during(10);
  expect(match.game.statusId).toBe(2);
  match.dispose();
});

test('of two matches above each other the upper one reloads; each keeps its own data', async () => {
  const lower = show(7);
  await during(0);
  runInAction(() => (lower.page.isCovered = true));
  status = 6;
  const upper = show(8, BASKETBALL);
  expect(await during(10)).toEqual(['basketball/detail?id=8']);
  expect(lower.match.footballSituation.value?.detail?.statusId).toBe(4);
  expect(upper.match.basketballSituation.value?.detail?.statusId).toBe(6);
  upper.match.dispose();
  runInAction(() => (lower.page.isCovered = false));
  expect(await during(9)).toEqual(['football/detail?id=7']);
  lower.match.dispose();
});

test.each([
  [FOOTBALL, 7, true],
  [FOOTBALL, 8, false],
  [FOOTBALL, 10, true],
  [FOOTBALL, 12, false],
  [FOOTBALL, 1, true],
  [BASKETBALL, 9, true],
  [BASKETBALL, 10, false],
  [BASKETBALL, 11, true],
] as const)('ball type %i in status %i reloads: %s', async (ballType, statusId, reloads) => {
  status = statusId;
  const { match } = show(7, ballType);
  await during(1);
  expect(await during(10)).toHaveLength(reloads ? 1 : 0);
  match.dispose();
});

test('what failed for want of a network comes when it is back', async () => {
  backendAnswers({}, null);
  const { match } = show(7);
  await during(1);
  // The reason doesn't flicker while it is tried again.
  const reasons: string[] = [];
  const stop = autorun(() => reasons.push(match.footballSituation.failure));
  await during(60);
  stop();
  expect(reasons).toEqual(['您的网络异常，请重试']);
  backendAnswers(answers, {});
  window.dispatchEvent(new Event('online'));
  expect(await during(1)).toEqual([]);
  expect(match.footballSituation.value).not.toBeNull();
  match.dispose();
});

test('the changes of a bookmaker reload in place of the odds below, whoever is chosen', async () => {
  const { match, page } = show(7);
  match.showTab(4);
  await during(1);
  runInAction(() => (page.isCovered = true));
  const companies = [[31], ['a&b=1']];
  const changes = new OddsChanges({ match, companies, i: 0, type: EUROPE }, { isCovered: false });
  changes.initState();
  await during(1);
  expect(await during(10)).toEqual([SITUATION, 'football/odds/detail?id=7&type=1&companyId=31']);
  changes.choose(1);
  expect(requests().at(-1)).toBe('football/odds/detail?id=7&type=1&companyId=a%26b%3D1');
  expect(await during(10)).toHaveLength(2);
  changes.dispose();
  runInAction(() => (page.isCovered = false));
  expect(await during(9)).toEqual([SITUATION, 'football/odds?id=7']);
  match.dispose();
});
