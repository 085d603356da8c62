/*
 * Takes one friends list through its life in a single test, over a database in memory and a
 * stubbed backend. Names stored on the phone come first and outlast a failed request; the
 * backend's answer then replaces them, without the blocked user, and is stored; at last a received
 * message renames a friend. Each step starts from the state that the one before has left.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { HotEventBusUtils } from '../../../eventbus/event_bus_util';
import { OnPrivateMessageEvent } from '../../../eventbus/events';
import { backendAnswers } from '../../../http/backend_for_test';
import { PrivateMessage } from '../../../model/private_message';
import { openMemoryDatabase } from '../../../platform/memory_database_for_test';
import { toasts } from '../../../utils/toast_util';
import { Friends } from './friends';
import { MessageStore } from './message_store';
import { schema } from './message_tables';

vi.mock('../../../platform/transport');
vi.mock('../../../platform/debug_log');

let friends: Friends;
afterEach(() => friends.close());

const friend = (userId: string, nickname: string) => PrivateMessage.create({ userId, nickname });
const names = () => friends.all.map(({ nickname }) => nickname);

test('friends are those remembered, then those of the backend without whom the user blocked', async () => {
  const store = new MessageStore(await openMemoryDatabase(schema), 'me');
  await store.replaceFriends([friend('1', 'Old')]);
  backendAnswers({}, null);
  friends = new Friends(store);
  friends.open();
  await vi.waitFor(() => expect(names()).toEqual(['Old']));
  await vi.waitFor(() => expect(friends.answer.failure).not.toBe(''));
  expect(toasts.message).toBe('');

  backendAnswers({
    'GET friends': [friend('2', 'Ann'), friend('3', '安安'), friend('4', 'Danny')],
    'GET blacklist/list': [{ id: '3' }],
  });
  void friends.answer.retry();
  await vi.waitFor(() => expect(names()).toEqual(['Ann', 'Danny']));
  // `fetch` doesn't wait for `replaceFriends`, so the stored rows may lag behind the names on
  // show.
  await vi.waitFor(async () => expect(await store.friends()).toHaveLength(2));
  // A message tells the newest name; in a group it may be another one.
  const say = (more: object) =>
    HotEventBusUtils.fire(
      new OnPrivateMessageEvent('im.receive', [PrivateMessage.create({ type: 1, userId: '2', ...more })]),
    );
  say({ nickname: 'Anna' });
  // It comes after Anna, so it would overwrite her name if `rename` were also called for group
  // messages.
  say({ nickname: 'Captain', roomId: '9' });
  await vi.waitFor(() => expect(names()).toEqual(['Anna', 'Danny']));
});
