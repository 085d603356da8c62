// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

let network: typeof import('./network').network;
let send: typeof import('./transport').send;
let isThere: boolean;
/** Of the backend, or of the host in its place. */
let status: number;
let returns: number[];
let stop: () => void;

beforeEach(async () => {
  // What they know of the network is of this test alone.
  vi.resetModules();
  ({ network } = await import('./network'));
  ({ send } = await import('./transport'));
  vi.useFakeTimers();
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  vi.stubGlobal('fetch', async (address: string) => {
    if (!isThere) throw new Error('no network');
    return new Response(null, { status: address.startsWith('/api/') ? status : 200 });
  });
  [isThere, status] = [true, 200];
  returns = [];
  const start = Date.now();
  stop = network.onReturn(() => returns.push((Date.now() - start) / 1000));
});
afterEach(() => {
  stop();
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
  await seconds(400);
  returns.length = 0;
  void network.awaitReturn();
  await seconds(5);
  expect(returns).toHaveLength(1);
});

test('a network that the phone announces is looked for at once again, since it may lead nowhere yet', async () => {
  isThere = false;
  const told = vi.fn();
  for (let lost = 0; lost < 2; lost++) void network.awaitReturn().then(told);
  await seconds(80);
  expect([returns, told.mock.calls]).toEqual([[], []]);
  window.dispatchEvent(new Event('online'));
  isThere = true;
  await seconds(6);
  expect(returns).toEqual([80, 85]);
});

test('a backend that has been away is told of once it answers, whatever the host says, and is asked little', async () => {
  const ask = () => send({ method: 'GET', url: '/api/live/list', headers: {} });
  const askAgain = network.onReturn(() => void ask());
  status = 503;
  const asked = vi.spyOn(globalThis, 'fetch');
  await ask();
  await seconds(200);
  expect(returns).toEqual([]);
  expect(asked.mock.calls.length).toBeLessThan(8);
  status = 200;
  await seconds(60);
  expect(returns).toHaveLength(1);
  askAgain();
});

test('whoever gets answers is online, whatever the phone says', async () => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  window.dispatchEvent(new Event('offline'));
  await seconds(0);
  expect(network.isOffline()).toBe(false);
  isThere = false;
  window.dispatchEvent(new Event('offline'));
  await seconds(0);
  expect(network.isOffline()).toBe(true);
  isThere = true;
  await seconds(10);
  expect(network.isOffline()).toBe(false);
});
