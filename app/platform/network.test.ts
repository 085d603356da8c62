// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { network } from './network';

let isThere: boolean;
let returns: number[];
let stop: () => void;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  vi.stubGlobal('fetch', () => (isThere ? Promise.resolve() : Promise.reject(new Error('no network'))));
  isThere = true;
  returns = [];
  const start = Date.now();
  stop = network.onReturn(() => returns.push((Date.now() - start) / 1000));
});
afterEach(async () => {
  stop();
  // What still waits ends, and has held when the next test begins.
  isThere = true;
  await vi.advanceTimersByTimeAsync(300_000);
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000);

test('a backend that breaks every connection is asked less and less, until a return has lasted', async () => {
  const stopAsking = network.onReturn(() => void network.awaitReturn());
  void network.awaitReturn();
  await seconds(200);
  expect(returns).toEqual([5, 15, 35, 75, 135, 195]);
  stopAsking();
  await seconds(200);
  returns.length = 0;
  void network.awaitReturn();
  await seconds(5);
  expect(returns).toHaveLength(1);
});

test('a network that the phone announces is looked for at once again, since it may lead nowhere yet', async () => {
  isThere = false;
  void network.awaitReturn();
  await seconds(80);
  expect(returns).toEqual([]);
  window.dispatchEvent(new Event('online'));
  isThere = true;
  await seconds(6);
  expect(returns).toEqual([80, 85]);
});
