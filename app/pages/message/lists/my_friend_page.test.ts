import { runInAction } from 'mobx';
import { afterEach, expect, test, vi } from 'vitest';
import { backendAnswers } from '../../../http/backend_for_test';
import { PrivateMessage } from '../../../model/private_message';
import { openMemoryDatabase } from '../../../platform/memory_database_for_test';
import { toasts } from '../../../utils/toast_util';
import { MessageStore } from '../engine/message_store';
import { schema } from '../engine/message_tables';
import { MyFriendPageState } from './my_friend_page';

vi.mock('../../../platform/transport');
vi.mock('../../../platform/debug_log');

vi.stubGlobal('window', new EventTarget());

let state: MyFriendPageState;
afterEach(() => state.dispose());

const friend = (userId: string, nickname: string) => PrivateMessage.create({ userId, nickname });
const found = () => state.search.found.map(({ nickname }) => nickname);
const search = (text: string) => runInAction(() => (state.search.text = text));

test('friends are those remembered, then those of the backend without whom the user blocked', async () => {
  const store = new MessageStore(await openMemoryDatabase(schema), 'me');
  await store.replaceFriends([friend('1', 'Old')]);
  backendAnswers({}, null);
  state = new MyFriendPageState(store);
  state.initState();
  await vi.waitFor(() => expect(found()).toEqual(['Old']));
  await vi.waitFor(() => expect(state.answer.failure).not.toBe(''));
  expect(toasts.message).toBe('');

  backendAnswers({
    'GET friends': [friend('2', 'Ann'), friend('3', '安安'), friend('4', 'DANNY')],
    'GET blacklist/list': [{ id: '3' }],
  });
  window.dispatchEvent(new Event('online'));
  await vi.waitFor(() => expect(found()).toEqual(['Ann', 'DANNY']));
  await vi.waitFor(async () => expect(await store.friends()).toHaveLength(2));

  search(' ann ');
  expect(found()).toEqual(['Ann', 'DANNY']);
  search('dan');
  expect(found()).toEqual(['DANNY']);
  search('  ');
  expect(found()).toHaveLength(2);
});
