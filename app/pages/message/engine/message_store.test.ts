/*
 * Runs the message store against a real in-memory database, mostly checking what can be read back
 * through its own queries. A fresh store is opened before each test for the user `me`, and the
 * tests fill it with terse messages whose body is their id. The shared message order stays at its
 * default, by which ids grow, so within one second the id decides the place. File removal is
 * replaced by a recorder where it matters, so no test touches the phone's files.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { Group } from '../../../model/group';
import { PrivateMessage } from '../../../model/private_message';
import type { Database } from '../../../platform/database';
import { files } from '../../../platform/files';
import { openMemoryDatabase } from '../../../platform/memory_database_for_test';
import { MessageStore, PAGE_SIZE } from './message_store';
import { schema } from './message_tables';

const partner = { isGroup: false, id: '7' };
/**
 * The same id as the partner on purpose: only `isGroup` tells the two apart.
 */
const group = { isGroup: true, id: '7' };
let database: Database;
let store: MessageStore;

beforeEach(async () => {
  database = await openMemoryDatabase(schema);
  store = new MessageStore(database, 'me');
});

const received = (id: string, time: number, more: Partial<PrivateMessage> = {}) =>
  PrivateMessage.create({ id, userId: '7', nickname: '阿星', body: id, type: 1, time, ...more });
/**
 * `userId` stays the partner's, as an own message is filed under whom it went to; `self` 1 marks
 * it as own, and a non-null `isChat` as not yet placed by the service.
 */
const own = (id: string, time: number, more: Partial<PrivateMessage> = {}) =>
  received(id, time, { self: 1, isChat: 0, ...more });
const ids = async (conversation = partner) =>
  (await store.page(conversation)).messages.map((message) => message.id);

it('pages back to the beginning, although messages come and go meanwhile', async () => {
  // 64 messages share a second, so pages break inside one: the first page holds 1150 to 1249 and
  // begins within second 1002. Time alone would repeat or skip its neighbours there; time and id
  // together don't.
  const all = Array.from({ length: 250 }, (_, n) => received(`${1000 + n}`, 1000 + (n >> 6)));
  await store.addReceived(all);
  const first = await store.page(partner);
  await store.addReceived([received('new', 2000)]);
  // This is message 1200. The next page starts from the values of 1150 rather than from a row
  // count, so neither this loss nor the newer arrival shifts it.
  await store.delete(first.messages[50].id!);
  const second = await store.page(partner, first.older!);
  const third = await store.page(partner, second.older!);
  expect(first.messages.length).toBe(PAGE_SIZE);
  expect([third, second, first].flatMap(({ messages }) => messages.map(({ id }) => id))).toEqual(
    all.map(({ id }) => id),
  );
  // The third page has 50 rows, fewer than `PAGE_SIZE`, which is how the store knows that it has
  // reached the beginning.
  expect(third.older).toBeNull();
});

it('keeps partner, group and notices apart', async () => {
  await store.addReceived([
    received('single', 1),
    received('group', 2, { roomId: '7' }),
    received('follower', 3, { type: 100 }),
    received('system', 4, { type: 102 }),
  ]);
  expect([await ids(partner), await ids(group)]).toEqual([['single'], ['group']]);
  expect((await store.latest(partner))?.id).toBe('single');
  expect((await store.latestFollower())?.id).toBe('follower');
  expect((await store.latestSystemNotice())?.id).toBe('system');
  await store.deleteConversation(partner);
  expect([await ids(partner), await ids(group)]).toEqual([[], ['group']]);
  expect(await store.latestFollower()).not.toBeNull();
});

it('finds the last of each conversation, however old, and the last that the service has placed', async () => {
  // An empty `roomId` counts as none, so `missing` and `empty` belong to the partner. The two
  // group messages have different senders but make one conversation.
  await store.addReceived([
    received('missing', 1),
    received('empty', 3, { roomId: '' }),
    received('group', 2, { roomId: '7', userId: '8' }),
    received('older', 1, { roomId: '7', userId: '9' }),
    received('follower', 9, { type: 100 }),
  ]);
  await store.addOwn(own('own', 4));
  expect((await store.newestOfEach()).map(({ id }) => id)).toEqual(['own', 'group']);
  // The bound for each conversation is the smaller of 50 and the time of its last placed message.
  // That is 3 for the partner, since `own` isn't placed yet, and 2 for the group, which leaves out
  // `missing` and `older`.
  expect((await store.since(50)).map(({ id }) => id)).toEqual(['group', 'empty', 'own']);
  expect((await store.since(1)).map(({ id }) => id)).toEqual(['missing', 'older', 'group', 'empty', 'own']);
});

it('gives a confirmed message its final id in place, and takes it only once', async () => {
  await store.addOwn(own('t1', 5), 5);
  await store.addOwn(own('t2', 5), 6);
  await store.addOwn(own('t3', 5, { userId: null, roomId: '7' }), 7);
  expect((await store.unconfirmed()).map(({ message }) => message.id)).toEqual(['t1', 't2', 't3']);
  await store.confirm(own('t1', 5), 's1');
  // Only the id, the time and being of a group are taken from this argument; the row itself is
  // found by `t3`.
  await store.confirm(own('t3', 5, { roomId: '7' }), 's3');
  expect((await store.unconfirmed()).map(({ message }) => message.id)).toEqual(['t2']);
  expect(await ids()).toEqual(['s1', 't2']);
  const [member] = (await store.page(group)).messages;
  // Once confirmed, an own group message looks like any member's, with the user as its sender.
  expect(member).toMatchObject({ id: 's3', userId: 'me', self: null, isChat: null });
});

it('lets a message that comes again undo neither a recall nor a download', async () => {
  await store.addReceived([received('a', 1), received('b', 1, { type: 2 })]);
  // The row keeps its time 1, not the 9 of the notice, and so still comes before `b`.
  await store.recall({ id: 'a', userId: '7', nickname: '阿星', time: 9 });
  await store.setFile('b', '{"localFile":true}');
  await store.addReceived([received('a', 1), received('b', 1, { type: 2 })]);
  const { messages } = await store.page(partner);
  expect(messages).toMatchObject([
    { id: 'a', type: 777, body: null },
    { id: 'b', body: '{"localFile":true}' },
  ]);
});

it('stores what is missing as the text "null", and what people write as they wrote it', async () => {
  await store.addReceived([received('a', 1, { body: 'null', nickname: "O'Neill\n[笑]" })]);
  // Read past the store, as its own reading turns these texts back into null.
  const [row] = await database.query({ sql: 'SELECT sex, roomId FROM private_message_table' });
  expect(row).toEqual({ sex: 'null', roomId: 'null' });
  const [message] = (await store.page(partner)).messages;
  expect(message).toMatchObject({ body: 'null', nickname: "O'Neill\n[笑]", sex: null, roomId: null });
});

it('takes files along with the last message that holds them', async () => {
  const removed: string[] = [];
  // The store looks up `files.remove` at each discard, so the spy is in effect for all that
  // follow.
  vi.spyOn(files, 'remove').mockImplementation(async (path) => void removed.push(path));
  const picture = (id: string, path: string, more: Partial<PrivateMessage> = {}) =>
    own(id, 1, { type: 2, body: JSON.stringify({ localUrl: path, cover: '' }), ...more });
  // The second was made of the first, which had failed.
  await store.addOwn(picture('a', '/1'));
  await store.addOwn(picture('b', '/1'));
  await store.addOwn(picture('c', '/2'));
  await store.addOwn(picture('d', '/3'));
  // Being of group 9, it outlives the deletion of the partner's conversation below and goes only
  // with its group.
  await store.addOwn(picture('e', '/4', { roomId: '9' }));
  await store.delete('a');
  expect(removed).toEqual([]);
  // A recalled message no longer has a file type, so `/1` loses its last holder here. The recall
  // that arrives for `c` does the same to `/2`.
  await store.recallOwn('b');
  await store.addReceived([received('c', 1, { type: 777 })]);
  expect(removed).toEqual(['/1', '/2']);
  await store.deleteConversation(partner);
  await store.forgetGroup('9');
  expect(removed).toEqual(['/1', '/2', '/3', '/4']);
  // It came too late.
  expect(await store.setFile('c', '{"localUrl":"/5"}')).toBe(false);
});

it('survives a row that it can’t read', async () => {
  // The cast gets a time past the type check that can't be read as a number. Only that row is
  // dropped; its neighbour is still returned.
  await store.addReceived([received('a', 1), received('b', 2, { time: 'soon' as unknown as number })]);
  expect(await ids()).toEqual(['a']);
});

it('forgets a group with everything in it, and replaces groups at once or not at all', async () => {
  await store.addReceived([received('m', 1, { roomId: '9' })]);
  await store.saveUnread([{ key: { isGroup: true, id: '9' }, count: 3 }]);
  // A `ban` given as true comes back as the text `true`, one not given as null.
  await store.replaceGroups([Group.create({ id: '9', name: '旧' }), Group.create({ id: '8', ban: true })]);
  expect((await store.groups()).map(({ id, ban }) => [id, ban])).toEqual([
    ['9', null],
    ['8', 'true'],
  ]);
  // The message, the count and the group lie in three tables, and each is checked to be rid of
  // group 9.
  await store.forgetGroup('9');
  expect([await store.groups(), await store.unread()]).toMatchObject([[{ id: '8' }], []]);
  expect(await ids({ isGroup: true, id: '9' })).toEqual([]);
});
