import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { keepFresh } from './keep_fresh';

let takes = 0;
const load = vi.fn(() => new Promise((resolve) => setTimeout(resolve, takes)));
const sight = observable.box(true);
const look = (isInSight: boolean) => runInAction(() => sight.set(isInSight));
/** How often it loads in so many seconds. */
async function during(seconds: number) {
  load.mockClear();
  await vi.advanceTimersByTimeAsync(seconds * 1000);
  return load.mock.calls.length;
}

beforeEach(() => {
  vi.useFakeTimers();
  takes = 0;
  look(true);
});
afterEach(() => void vi.useRealTimers());

test('loads every ten seconds while it is seen, and at once when it comes back after a while', async () => {
  const end = keepFresh(() => sight.get(), load);
  expect([await during(9), await during(2), await during(20)]).toEqual([0, 1, 2]);
  look(false);
  expect(await during(4)).toBe(0);
  look(true);
  expect([await during(4), await during(2)]).toEqual([0, 1]);
  look(false);
  expect(await during(60)).toBe(0);
  look(true);
  expect([await during(1), await during(8)]).toEqual([1, 0]);
  end();
  expect(await during(60)).toBe(0);
});

test('goes on after the clock was set back, which people leave the app for', async () => {
  const end = keepFresh(() => sight.get(), load);
  look(false);
  vi.setSystemTime(Date.now() - 86_400_000);
  look(true);
  expect(await during(21)).toBe(2);
  end();
});

test('asks a slow backend one question at a time, and nothing after the end', async () => {
  takes = 25_000;
  const end = keepFresh(() => sight.get(), load);
  expect(await during(34)).toBe(1);
  look(false);
  look(true);
  expect(await during(2)).toBe(1);
  end();
  expect(await during(60)).toBe(0);
});
