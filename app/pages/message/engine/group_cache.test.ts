import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DioManager } from '../../../http/dio_manager';
import { ServiceUrl } from '../../../http/service_url';
import { Group } from '../../../model/group';
import { openMemoryDatabase } from '../../../platform/memory_database';
import { GroupCache } from './group_cache';
import { MessageStore } from './message_store';
import { schema } from './message_tables';

let mine: string[] | null;
let store: MessageStore;
let cache: GroupCache;

beforeEach(async () => {
  vi.spyOn(DioManager.prototype, 'get').mockImplementation((url) => {
    const list = url === ServiceUrl.GET_GROUP_LIST ? mine?.map((id) => ({ id, name: id })) : [];
    return {
      settled: Promise.resolve(
        list ? { ok: true, text: JSON.stringify(list) } : { ok: false, message: '忙' },
      ),
    };
  });
  store = new MessageStore(await openMemoryDatabase(schema), 'me');
  await store.saveGroup(Group.create({ id: 'old', name: '老群' }));
  cache = new GroupCache(store);
  vi.useFakeTimers();
});
afterEach(() => {
  cache.close();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it('goes by what the phone remembers until the backend answers, and asks it again', async () => {
  mine = null;
  await cache.open();
  await vi.advanceTimersByTimeAsync(2000);
  expect([cache.find('old')?.name, cache.isComplete, cache.failure]).toEqual(['老群', false, '忙']);

  const ended = vi.fn();
  cache.onEnd('old', ended);
  mine = ['new'];
  await vi.advanceTimersByTimeAsync(10_000);
  expect([cache.groups.map(({ id }) => id), cache.isComplete, cache.failure]).toEqual([['new'], true, '']);
  expect(ended).toHaveBeenCalledOnce();
  expect((await store.groups()).map(({ id }) => id)).toEqual(['new']);
});
