import { afterEach, expect, it, vi } from 'vitest';
import { signedIn } from '../../http/signed_in';
import { UserInfo } from '../../model/user_info';
import type { Database } from '../../platform/database';
import { openMemoryDatabase } from '../../platform/memory_database_for_test';
import { SpUtil } from '../../platform/sp_util';
import { schema } from './engine/message_tables';
import { messaging } from './messenger';

const databases = vi.hoisted(() => [] as Database[]);
vi.mock('../../platform/database', () => ({ openDatabase: async () => databases.shift() }));
vi.stubGlobal('addEventListener', () => {});
vi.stubGlobal('removeEventListener', () => {});
vi.stubGlobal('window', globalThis);

afterEach(() => vi.useRealTimers());

it('lets go of a database that could not be read before it tries again', async () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockReturnValue();
  await SpUtil.getInstance();
  signedIn.save(UserInfo.create({ id: 'me', token: 't' }));
  const whole = await openMemoryDatabase(schema);
  const broken = { ...whole, query: () => Promise.reject(new Error('broken')), close: vi.fn() };
  databases.push(broken, whole);
  const stop = messaging.start();
  await vi.advanceTimersByTimeAsync(100);
  expect([messaging.messenger, broken.close.mock.calls.length]).toEqual([null, 1]);
  await vi.advanceTimersByTimeAsync(5000);
  expect(messaging.messenger?.userId).toBe('me');
  stop();
});
