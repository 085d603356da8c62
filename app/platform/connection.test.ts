import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openConnection } from './connection';

class FakeWorker {
  static all: FakeWorker[] = [];
  readonly told: unknown[] = [];
  onmessage = (_event: { data: unknown }) => {};
  onerror = () => {};
  constructor() {
    FakeWorker.all.push(this);
  }
  postMessage(order: unknown) {
    this.told.push(order);
  }
  terminate() {}
}

const options = { address: () => 'wss://chat.test/', protocol: '1', healthEvery: 3000, greeting: [] };

beforeEach(() => {
  vi.stubGlobal('Worker', FakeWorker);
  vi.stubGlobal('location', new URL('https://app.test/'));
  FakeWorker.all = [];
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('code that fails to come is fetched again, and then hears what was said meanwhile', async () => {
  vi.useFakeTimers();
  const connection = openConnection(options, () => {});
  void connection.say('好球');
  const sent = connection.write('在吗');
  FakeWorker.all[0]?.onerror();
  expect(await sent).toBe(false);

  vi.advanceTimersByTime(3000);
  const [lost, second] = FakeWorker.all;
  second?.onmessage({ data: 'ready' });
  expect(lost?.told).toEqual([]);
  expect(second?.told).toEqual([
    { open: expect.objectContaining({ protocol: '1' }) },
    { say: '好球', id: 1 },
  ]);

  connection.close();
  expect(second?.told.at(-1)).toBe('close');
});

test('what came is called safe once all of it is stored', async () => {
  const stores: (() => void)[] = [];
  const connection = openConnection(options, () => new Promise((resolve) => stores.push(resolve)));
  const [worker] = FakeWorker.all;
  const say = (data: unknown) => worker?.onmessage({ data });
  say('ready');
  say({ texts: ['1', '2'] });
  say({ texts: ['3'] });
  say('taken?');
  const isSafe = () => worker?.told.includes('taken');
  for (const store of [...stores.splice(1), ...stores]) {
    expect(isSafe()).toBe(false);
    store();
    await new Promise((resolve) => setTimeout(resolve));
  }
  expect(isSafe()).toBe(true);
  connection.close();
});

test('what is never stored is never called safe, and after a minute holds up nothing that comes later', async () => {
  vi.useFakeTimers();
  const connection = openConnection(options, (text) => (text === '1' ? new Promise(() => {}) : undefined));
  const [worker] = FakeWorker.all;
  const say = (data: unknown) => worker?.onmessage({ data });
  say('ready');
  for (const text of ['1', '2']) say({ texts: [text] });
  say('taken?');
  await vi.advanceTimersByTimeAsync(59_000);
  expect(worker?.told).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1000);
  say({ texts: ['3'] });
  say('taken?');
  await vi.advanceTimersByTimeAsync(0);
  expect(worker?.told.slice(1)).toEqual(['untaken', 'taken']);
  connection.close();
});
