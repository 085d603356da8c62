// The list's rows and the red dot after everything that can happen to them.
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { OnPrivateMessageEvent } from '../../../eventbus/events';
import { HotEventBusUtils } from '../../../eventbus/event_bus_util';
import { PrivateMessage } from '../../../model/private_message';
import { UserInfo } from '../../../model/user_info';
import { openMemoryDatabase } from '../../../platform/memory_database_for_test';
import { SpUtil } from '../../../platform/sp_util';
import { ConversationStore } from './conversation_store';
import { MessageStore } from './message_store';
import { schema } from './message_tables';
import type { ConversationKey } from './message_types';
import { openChats } from './open_chats';
import { signedIn } from '../../../http/signed_in';

const ann: ConversationKey = { isGroup: false, id: 'ann' };
const bob: ConversationKey = { isGroup: false, id: 'bob' };
const team: ConversationKey = { isGroup: true, id: 'team' };
let store: MessageStore;
let list: ConversationStore;
let time: number;

beforeEach(async () => {
  await SpUtil.getInstance();
  signedIn.save(UserInfo.create({ id: 'me', token: 't' }));
  for (const counter of ['showReddot', 'fansCount', 'systemCount']) SpUtil.putInt(counter, 0);
  store = new MessageStore(await openMemoryDatabase(schema), 'me');
  time = 0;
});
afterEach(() => list.dispose());

async function open() {
  list = new ConversationStore(store);
  list.initState();
  await list.settled();
}

/** Stored and told of, as the channel does it. */
async function receive(key: ConversationKey, more: Partial<PrivateMessage> = {}) {
  const id = `m${++time}`;
  const from = key.isGroup ? { roomId: key.id, userId: 'someone' } : { userId: key.id };
  const message = PrivateMessage.create({ ...from, nickname: 'N', body: id, type: 1, time, ...more });
  await store.addReceived([{ ...message, id }]);
  tell('im.receive', { id, ...from, type: message.type, time });
  await settled();
}

const tell = (frame: string, ...messages: Partial<PrivateMessage>[]) =>
  HotEventBusUtils.fire(
    new OnPrivateMessageEvent(
      frame,
      messages.map((message) => PrivateMessage.create(message)),
    ),
  );
async function settled() {
  await Promise.resolve();
  await list.settled();
}
const rows = () =>
  list.conversations.map(
    ({ key, message, count }) => `${key.isGroup ? '#' : ''}${key.id} ${message.body} ${count}`,
  );
const reddot = () => SpUtil.getInt('showReddot');

test('messages count until their chat is opened, and the red dot is their sum', async () => {
  await open();
  await receive(ann);
  await receive(bob);
  await receive(team);
  await receive(ann);
  expect([rows(), reddot()]).toEqual([['ann m4 2', '#team m3 1', 'bob m2 1'], 4]);

  const close = openChats.open(ann);
  await receive(ann);
  await receive(team);
  expect([rows(), reddot()]).toEqual([['#team m6 2', 'ann m5 0', 'bob m2 1'], 3]);
  close();
  await receive(ann);
  SpUtil.putInt('systemCount', 1);
  expect([rows()[0], reddot()]).toEqual(['ann m7 1', 5]);

  // The next run finds the same.
  list.dispose();
  await open();
  expect([rows(), reddot()]).toEqual([['ann m7 1', '#team m6 2', 'bob m2 1'], 5]);

  // Another window had them while a chat lay open here.
  list.dispose();
  const closeAgain = openChats.open(ann);
  await open();
  closeAgain();
  await list.reload();
  expect(rows()[0]).toBe('ann m7 0');
});

test('what was missed counts on top of what was unread', async () => {
  await open();
  await receive(ann);
  const missed = [2, 3].map((at) =>
    PrivateMessage.create({ id: `x${at}`, userId: 'ann', type: 1, time: at, body: 'x' }),
  );
  await store.addReceived(missed);
  list.takeMissed(missed);
  tell('im.history.single');
  await settled();
  expect([rows(), reddot()]).toEqual([['ann x 3'], 3]);
});

test('own messages bring their conversation up and count for nothing', async () => {
  await open();
  await receive(ann);
  await receive(bob);
  const own = PrivateMessage.create({ id: 'o', userId: 'ann', self: 1, body: 'mine', type: 2, time: 9 });
  await store.addOwn(own);
  list.takeOwn(own);
  await settled();
  expect([rows(), reddot()]).toEqual([['ann mine 1', 'bob m2 1'], 2]);
});

test('a row that nobody counted becomes 2 for a partner, and none counts beyond 99', async () => {
  await store.addReceived([{ id: 'a', userId: 'ann', type: 1, time: 1 }], []);
  await store.addReceived([{ id: 'b', roomId: 'team', userId: 'x', type: 1, time: 1 }], []);
  await store.addReceived([{ id: 'c', userId: 'bob', type: 1, time: 1 }], []);
  await store.saveUnread([{ key: bob, count: 120 }]);
  await open();
  await receive(ann);
  await receive(team);
  await receive(bob);
  expect(rows()).toEqual(['bob m3 99', '#team m2 1', 'ann m1 2']);
});

test('what a reading shows before it is told of counts once', async () => {
  await open();
  await store.addReceived([{ id: 'a', userId: 'ann', type: 1, time: 1, body: 'a' }]);
  await list.reload();
  tell('im.receive', { id: 'a', userId: 'ann', type: 1, time: 1 });
  await settled();
  expect(rows()).toEqual(['ann a 1']);
});

test('deleted conversations take their count along, and so do dissolved groups', async () => {
  await open();
  await receive(ann);
  await receive(team);
  await list.delete(ann);
  expect([rows(), reddot(), await store.latest(ann)]).toEqual([['#team m2 1'], 1, null]);
  tell('im.receive', { id: 'd', roomId: 'team', userId: 'x', type: 202 });
  await settled();
  expect([rows(), reddot()]).toEqual([[], 0]);
});

test('reading beats a reload that was under way', async () => {
  await open();
  await receive(ann);
  const reload = list.reload();
  await Promise.all([reload, list.markRead(ann)]);
  expect([rows(), (await store.unread())[0].count]).toEqual([['ann m1 0'], 0]);
});

test('a group that ends while the list is read anew stays away', async () => {
  await open();
  await receive(team);
  const reload = list.reload();
  tell('im.receive', { id: 'd', roomId: 'team', userId: 'x', type: 202 });
  await reload;
  await settled();
  expect(rows()).toEqual([]);
});

test('notices stand apart; recalls and history show when they are stored', async () => {
  vi.useFakeTimers();
  await open();
  await receive(ann);
  await receive({ isGroup: false, id: '' }, { type: 101, body: '{"title":"充值"}' });
  await receive(bob, { type: 100 });
  expect([rows(), list.systemNotice?.type, list.follower?.userId]).toEqual([['ann m1 1'], 101, 'bob']);

  tell('im.recall.single', { id: 'm1', userId: 'ann' });
  await store.recall({ id: 'm1', userId: 'ann', nickname: 'Ann', time: 1 });
  await vi.advanceTimersByTimeAsync(300);
  await settled();
  expect(list.conversations[0].message.type).toBe(777);
  await store.delete('m1');
  await list.reload();
  expect(rows()).toEqual([]);
  vi.useRealTimers();
});

test('signing out isn’t undone by the counts of who has gone', async () => {
  await open();
  await receive(ann);
  signedIn.forget();
  expect(reddot()).toBe(0);
});

test('of two conversations in the same second, the one that spoke last comes first', async () => {
  await open();
  await Promise.all([ann, bob, ann].map((key) => receive(key, { time: 7 })));
  expect(rows()).toEqual(['ann m3 2', 'bob m2 1']);
  await list.reload();
  expect(rows()).toEqual(['ann m3 2', 'bob m2 1']);
});
