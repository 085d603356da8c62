import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { signedIn } from '../../http/signed_in';
import { PrivateMessage } from '../../model/private_message';
import { UserInfo } from '../../model/user_info';
import type { Database, DatabaseOptions } from '../../platform/database';
import { openMemoryDatabase } from '../../platform/memory_database_for_test';
import { SpUtil } from '../../platform/sp_util';
import { schema } from './engine/message_tables';
import { Delivery } from './engine/message_types';
import { messaging } from './messenger';

const databases = vi.hoisted(() => [] as Database[]);
const openDatabase = vi.hoisted(() => vi.fn(async (_options: DatabaseOptions) => databases.shift()));
vi.mock('../../platform/database', () => ({ openDatabase }));
vi.stubGlobal('addEventListener', () => {});
vi.stubGlobal('removeEventListener', () => {});
vi.stubGlobal('window', globalThis);

beforeEach(async () => {
  await SpUtil.getInstance();
  signedIn.save(UserInfo.create({ id: 'me', token: 't' }));
});
afterEach(() => vi.useRealTimers());

it('lets go of a database that could not be read before it tries again', async () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockReturnValue();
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

it('gives the messages to another window once none is on its way', async () => {
  databases.push(await openMemoryDatabase(schema));
  const stop = messaging.start();
  await vi.waitFor(() => expect(messaging.messenger).not.toBeNull());
  const isGivenAway = openDatabase.mock.lastCall?.[0].onWanted;
  const { outbox } = messaging.messenger!;
  const second = outbox.add(PrivateMessage.create({ id: 'local', isChat: Delivery.SENDING }));
  expect([isGivenAway?.(), messaging.messenger?.outbox]).toEqual([false, outbox]);
  outbox.confirm('1', second);
  expect([isGivenAway?.(), messaging.messenger]).toEqual([true, null]);
  stop();
});
