import { expect, test } from 'vitest';
import type { Answer } from '../http/ask';
import { Loaded } from './loaded';

/** Requests that are answered by hand, in any order. */
function setUp() {
  const requests: ((answer: Answer<string>) => void)[] = [];
  const loaded = new Loaded<string>(() => new Promise((resolve) => requests.push(resolve)));
  const settle = () => new Promise((resolve) => setTimeout(resolve));
  return {
    loaded,
    answer: (request: number, value: string) => (requests[request]?.({ ok: true, value }), settle()),
    fail: (request: number) => (requests[request]?.({ ok: false, message: '网络异常' }), settle()),
  };
}

test('fails with a reason until it is there; later failures leave it in place', async () => {
  const { loaded, answer, fail } = setUp();
  expect(loaded).toMatchObject({ isPending: true, isLoading: false });
  void loaded.load();
  await fail(0);
  expect(loaded).toMatchObject({ isPending: false, isLoading: false, failure: '网络异常' });
  void loaded.load();
  expect(loaded).toMatchObject({ isPending: true, isLoading: true });
  await answer(1, 'first');
  void loaded.load();
  await fail(2);
  expect(loaded).toMatchObject({ value: 'first', failure: '', isLoading: false });
});

test('never goes back to an older answer', async () => {
  const { loaded, answer, fail } = setUp();
  for (let i = 0; i < 4; i++) void loaded.load();
  await answer(0, 'oldest');
  expect(loaded).toMatchObject({ value: 'oldest', isLoading: true });
  await answer(2, 'newer');
  await answer(1, 'older');
  expect(loaded.value).toBe('newer');
  await fail(3);
  expect(loaded).toMatchObject({ value: 'newer', isLoading: false });
});

test('takes no answer to the question before; when the new one fails, nothing is left', async () => {
  const { loaded, answer, fail } = setUp();
  void loaded.load();
  await answer(0, 'A');
  void loaded.load();
  void loaded.loadAnother();
  await answer(1, 'A again');
  expect(loaded).toMatchObject({ value: 'A', isOutdated: true });
  await answer(2, 'B');
  expect(loaded).toMatchObject({ value: 'B', isOutdated: false });
  void loaded.loadAnother();
  await fail(3);
  expect(loaded).toMatchObject({ value: null, failure: '网络异常' });
});

test('an empty list that cannot be loaded anew is no longer said to be empty', async () => {
  const answers: Answer<string[]>[] = [
    { ok: true, value: [] },
    { ok: false, message: '网络异常' },
    { ok: true, value: ['new'] },
  ];
  const loaded = new Loaded(async () => answers.shift()!);
  await loaded.load();
  await loaded.update();
  expect(loaded).toMatchObject({ value: null, failure: '网络异常' });
  await loaded.retry();
  expect(loaded).toMatchObject({ value: ['new'], failure: '' });
});
