/*
 * Checks how the group cache reconciles three sources: the groups stored on the phone, the
 * backend's list and the notices that arrive meanwhile. Each test gets a fresh database holding
 * the group `old`, changes the backend's answers through `mine` and `members`, and moves a fake
 * clock to set off the first reading, the retries and the catching up. The results are read from
 * the cache, from the store or from the requests counted in `asked`.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { asked, backendAnswers } from '../../../http/backend_for_test';
import { Group } from '../../../model/group';
import { PrivateMessage } from '../../../model/private_message';
import { openMemoryDatabase } from '../../../platform/memory_database_for_test';
import { SpUtil } from '../../../platform/sp_util';
import { GroupCache, endGroup, membersOf, setMembers } from './group_cache';
import { MessageStore } from './message_store';
import { schema } from './message_tables';

vi.mock('../../../platform/transport');
vi.mock('../../../platform/debug_log');

/**
 * Null makes both requests fail with status 400. The stub reads it anew at each request, so a test
 * changes the backend by assigning it.
 */
let mine: string[] | null;
let members: string[];
let store: MessageStore;
let cache: GroupCache;

beforeEach(async () => {
  await SpUtil.getInstance();
  members = [];
  const busy = [400, { message: '忙' }];
  backendAnswers({
    'GET group/my': () => mine?.map((id) => ({ id, name: id })) ?? busy,
    'GET member/list': () => (mine ? members.map((userId) => ({ userId, nickname: userId })) : busy),
  });
  store = new MessageStore(await openMemoryDatabase(schema), 'me');
  await store.saveGroup(Group.create({ id: 'old', name: '老群' }));
  cache = new GroupCache(store);
  // This also holds `Date.now()`, by which the cache reckons when it may ask again.
  vi.useFakeTimers();
});
afterEach(() => {
  cache.close();
  vi.useRealTimers();
});

it('goes by what the phone remembers until the backend answers, and asks it again', async () => {
  mine = null;
  await cache.open();
  await vi.advanceTimersByTimeAsync(2000);
  expect([cache.find('old')?.name, cache.isComplete, cache.failure]).toEqual(['老群', false, '忙']);

  const ended = vi.fn();
  cache.onEnd('old', ended);
  mine = ['new'];
  // Long enough for the retry, whose pause starts from 6000.
  await vi.advanceTimersByTimeAsync(10_000);
  expect([cache.groups.map(({ id }) => id), cache.isComplete, cache.failure]).toEqual([['new'], true, '']);
  expect(ended).toHaveBeenCalledOnce();
  expect((await store.groups()).map(({ id }) => id)).toEqual(['new']);
});

it('takes no group for ended whose backend tells it in a way that nobody can read', async () => {
  // One unreadable row fails the whole answer. Were it merely left out, the list would be empty
  // and `old` would pass for ended.
  backendAnswers({ 'GET group/my': [{ id: 'old', name: 5 }] });
  await cache.open();
  await vi.advanceTimersByTimeAsync(2000);
  expect([cache.find('old')?.name, cache.isComplete]).toEqual(['老群', false]);
});

const people = [{ userId: 'me' }, { userId: '7' }];
it.each([
  ['a text', JSON.stringify(people), ['me', '7']],
  ['a list', people, ['me', '7']],
  ['their number', 2, []],
])('knows at once whose group it is, where the backend tells members as %s', async (_name, told, ofNew) => {
  const old = Group.create({ id: 'old' });
  setMembers(old, [PrivateMessage.create({ userId: 'me' })]);
  await store.saveGroup(old);
  backendAnswers({ 'GET group/my': ['old', 'new'].map((id) => ({ id, members: told })) });
  await cache.open();
  // Requests for members wait on timers, and the clock stands still here, so what is known of them
  // comes from the list alone.
  await cache.refresh();
  const idsOf = (group: Group) => membersOf(group).map(({ userId }) => userId);
  // A mere number keeps the members already known: `old` still has `me`, while `new` has none
  // until they are asked for.
  for (const groups of [cache.groups, await store.groups()])
    expect(groups.map(idsOf)).toEqual([ofNew.length > 0 ? ofNew : ['me'], ofNew]);
});

it('asks a backend that goes on failing less and less', async () => {
  mine = null;
  asked.length = 0;
  await cache.open();
  await vi.advanceTimersByTimeAsync(600_000);
  // At a steady 6 seconds, ten minutes would bring about 100 requests; at the longest pause of a
  // minute, about 10. The lower bound shows that it never gives up.
  expect(asked.length).toBeLessThan(25);
  expect(asked.length).toBeGreaterThan(5);
});

it('asks it no oftener because connections come and go or several groups are new meanwhile', async () => {
  mine = ['old'];
  await cache.open();
  await vi.advanceTimersByTimeAsync(2000);
  mine = null;
  for (let minute = 0; minute < 10; minute++) {
    cache.catchUp();
    await vi.advanceTimersByTimeAsync(60_000);
  }
  // Each of the four fails to be fetched and wants all groups read again, but `refreshWithin`
  // keeps only the earliest time.
  for (const roomId of ['a', 'b', 'c', 'd']) cache.take(PrivateMessage.create({ roomId, type: 208 }));
  await vi.advanceTimersByTimeAsync(90_000);
  asked.length = 0;
  await vi.advanceTimersByTimeAsync(600_000);
  expect(asked.length).toBeLessThan(25);
  expect(asked.length).toBeGreaterThan(5);
});

it('keeps a group away that ends while the backend still lists it, and learns who comes into the others', async () => {
  mine = ['old', 'gone'];
  await cache.open();
  await cache.refresh();
  // Not awaited: `refresh` notes at its start which groups have ended, so `gone` ends too late to
  // count as brought back by this answer.
  const listing = cache.refresh();
  await cache.forget('gone');
  await listing;
  expect(cache.groups.map(({ id }) => id)).toEqual(['old']);
  // The user was brought in again, and only the other phone heard of it.
  await cache.refresh();
  expect(cache.groups.map(({ id }) => id)).toEqual(['old', 'gone']);
  // The backend had answered before somebody did so.
  mine = ['old'];
  // The change told during this reading differs from the one noted at its start, which keeps
  // `gone` though it isn't listed. The next reading sees no such difference and drops it.
  const listingBefore = cache.refresh();
  cache.learnChange(PrivateMessage.create({ roomId: 'gone', type: 208, time: 1 }));
  await listingBefore;
  expect(cache.groups.map(({ id }) => id)).toEqual(['old', 'gone']);
  await cache.refresh();
  expect(cache.groups.map(({ id }) => id)).toEqual(['old']);

  members = ['阿星'];
  cache.take(PrivateMessage.create({ roomId: 'old', type: 200 }));
  await vi.waitFor(() => expect(membersOf(cache.groups[0]).map(({ userId }) => userId)).toEqual(members));
});

it('forgets what its user had just left when somebody else signed in', async () => {
  await store.addReceived([{ id: '1', roomId: 'old', type: 1, time: 1 }]);
  endGroup('other', 'old');
  await cache.open();
  expect(cache.groups).toHaveLength(1);
  cache.close();
  // This only notes the ending under the user's id; the next `open` removes the group and its
  // messages from the store.
  endGroup('me', 'old');
  await cache.open();
  expect([cache.groups.length, await store.groups(), await store.newestOfEach()]).toEqual([0, [], []]);
});

it('takes no new group for one that has ended, only because the backend failed to tell of it', async () => {
  mine = ['old'];
  await cache.open();
  await cache.refresh();
  mine = null;
  cache.take(PrivateMessage.create({ roomId: 'new', type: 208 }));
  await vi.waitFor(() => expect(cache.isComplete).toBe(false));
  mine = ['old', 'new'];
  await vi.advanceTimersByTimeAsync(10_000);
  expect([cache.isComplete, cache.groups.length]).toEqual([true, 2]);
});

it('asks for nothing more once the user has signed out, which would open the sign-in page', async () => {
  mine = ['old'];
  await cache.open();
  asked.length = 0;
  const replace = store.replaceGroups.bind(store);
  // Closes the cache between storing the groups and planning the requests for their members, where
  // `refresh` must look once more whether it is still open.
  vi.spyOn(store, 'replaceGroups').mockImplementation(async (groups) => {
    await replace(groups);
    cache.close();
  });
  await cache.refresh();
  await vi.advanceTimersByTimeAsync(5000);
  expect(asked.map(({ request }) => request)).toEqual(['GET group/my']);
});

it('learns from the backend which group has ended where a notice doesn’t say', async () => {
  mine = ['old', 'gone'];
  await cache.open();
  await vi.advanceTimersByTimeAsync(2000);
  mine = ['old'];
  expect(cache.learnChange(PrivateMessage.create({ userId: '7', type: 207 }))).toBe(false);
  // The list was read at 1 second and it is now 2, so the next reading is due in 59.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(cache.groups.map(({ id }) => id)).toEqual(['old']);
});

it('reads all groups again after a new connection, and once a minute where those break again and again', async () => {
  mine = ['old'];
  cache.catchUp();
  await cache.open();
  await vi.advanceTimersByTimeAsync(30_000);
  const readings = () => asked.filter(({ request }) => request === 'GET group/my').length;
  asked.length = 0;
  for (let second = 0; second < 90; second += 10) {
    cache.catchUp();
    await vi.advanceTimersByTimeAsync(10_000);
  }
  // Counted from `open`, the list was read at 1 second. The calls from 30 to 110 bring one reading
  // at 61 and plan the next for 121, just after this check at 120.
  expect(readings()).toBe(1);
  await vi.advanceTimersByTimeAsync(600_000);
  expect(readings()).toBe(2);
  cache.catchUp();
  // The last reading is more than a minute old, so the pause comes to 0.
  await vi.advanceTimersByTimeAsync(1);
  expect(readings()).toBe(3);
});
