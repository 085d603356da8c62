import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Basketball, Football, GameModel } from '../../model/game_model';
import { keepUnchanged, rowsOfFollowed, rowsOfNow } from './score_rows';

const NOON = new Date(2026, 6, 15, 12).getTime() / 1000;
const DAY = 86_400;

beforeEach(() => void vi.useFakeTimers({ now: NOON * 1000 }));
afterEach(() => void vi.useRealTimers());

const football = (homeName: string, statusId: number, matchTime = NOON) =>
  GameModel.create({
    football: Football.create({
      id: homeName.charCodeAt(0),
      homeName,
      statusId,
      matchTime,
      collect: true,
      anchors: [],
    }),
  });
const basketball = (homeName: string, statusId: number) =>
  GameModel.create({
    basketball: Basketball.create({ id: 5, homeName, statusId, matchTime: NOON, collect: true, anchors: [] }),
  });
const names = (rows: { homeName: string | null }[]) => rows.map(({ homeName }) => homeName);

test('now: a date wherever it changes, and what is over at the end, without a heart', () => {
  const rows = rowsOfNow([
    football('A', 1),
    football('D', 8),
    football('B', 1, NOON + DAY),
    football('C', 9),
    basketball('E', 8),
    basketball('F', 10),
  ]);
  const [today, tomorrow] = ['07月15日 星期三', '07月16日 星期四'];
  expect(names(rows)).toEqual([today, 'A', tomorrow, 'B', today, 'C', 'E', '已结束', 'D', 'F']);
  expect(rows.map(({ collect }) => collect)).toEqual([
    null,
    true,
    null,
    true,
    null,
    true,
    true,
    null,
    null,
    null,
  ]);
  expect(rows.filter(({ status }) => status)).toMatchObject([{ homeName: 'E' }]);
  expect(names(rowsOfNow([football('D', 8)]))).toEqual(['已结束', 'D']);
});

test('followed: only what is to come or in play', () => {
  const games = [football('A', 1), football('B', 7), football('C', 8), football('D', 9)];
  expect(names(rowsOfFollowed(games)).slice(1)).toEqual(['A', 'B']);
  expect(names(rowsOfFollowed([basketball('E', 9)])).slice(1)).toEqual(['E']);
  expect(rowsOfFollowed([basketball('F', 10), basketball('G', 13)])).toEqual([]);
  expect(names(rowsOfFollowed([football('H', 1, NOON - 2 * DAY)]))).toEqual(['H']);
});

test('of unchanged matches the rows stay the same, and so does their list', () => {
  const [a, b] = [football('A', 2), football('B', 2)];
  const before = rowsOfNow([a, b]);
  expect(keepUnchanged(before, rowsOfNow([a, b]))).toBe(before);
  b.football!.homeScore = 1;
  const after = keepUnchanged(before, rowsOfNow([a, b]));
  expect(after.map((row, index) => row === before[index])).toEqual([true, true, false]);
});
