// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';
import { ask } from '../http/ask';
import { Elsewhere, backendAnswers, open, startPhone, told, wait } from '../pages/phone_for_test';
import { awaitedWrites } from './awaited_writes';

vi.mock('../platform/transport');
vi.mock('../platform/debug_log');

beforeEach(startPhone);

test('what takes long is shown and told to who still waits for it, on no other page', async () => {
  let answer = (_body: unknown) => {};
  backendAnswers({ 'POST report': new Promise((resolve) => (answer = resolve)) });
  open(Elsewhere, {});
  void ask.post('/api/report');
  await wait(900);
  expect(awaitedWrites.isShown).toBe(false);
  await wait(200);
  expect(awaitedWrites.isShown).toBe(true);
  const next = open(Elsewhere, {});
  expect(awaitedWrites.isShown).toBe(false);
  await wait(15_000);
  expect(told()).toEqual([]);
  next.close();
  expect(awaitedWrites.isShown).toBe(true);
  answer('ok');
  await wait(10);
  expect(awaitedWrites.isShown).toBe(false);
});
