import { runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { OnRefreshBlackListEvent } from '../../../eventbus/events';
import { HotEventBusUtils } from '../../../eventbus/event_bus_util';
import { DioManager } from '../../../http/dio_manager';
import { ServiceUrl } from '../../../http/service_url';
import { PrivateMessage } from '../../../model/private_message';
import { openMemoryDatabase } from '../../../platform/memory_database_for_test';
import { MessageStore } from '../engine/message_store';
import { schema } from '../engine/message_tables';
import { MyFriendPageState } from './my_friend_page';

let answers: Record<string, unknown>;
let state: MyFriendPageState;
beforeEach(() => {
  vi.spyOn(DioManager.prototype, 'get').mockImplementation((url) => ({
    settled: Promise.resolve(
      answers[url] ? { ok: true, text: JSON.stringify(answers[url]) } : { ok: false, message: '网络异常' },
    ),
  }));
});
afterEach(() => {
  state.dispose();
  vi.restoreAllMocks();
});

const friend = (userId: string, nickname: string) => PrivateMessage.create({ userId, nickname });
const found = () => state.search.found.map(({ nickname }) => nickname);
const search = (text: string) => runInAction(() => (state.search.text = text));

test('friends are those remembered, then those of the backend without whom the user blocked', async () => {
  const store = new MessageStore(await openMemoryDatabase(schema), 'me');
  await store.replaceFriends([friend('1', 'Old')]);
  answers = {};
  state = new MyFriendPageState(store);
  state.initState();
  await vi.waitFor(() => expect(found()).toEqual(['Old']));

  answers = {
    [ServiceUrl.GET_FRIENDS]: [friend('2', 'Ann'), friend('3', '安安'), friend('4', 'DANNY')],
    [ServiceUrl.GET_BLACK_LIST]: [{ id: '3' }],
  };
  HotEventBusUtils.fire(new OnRefreshBlackListEvent());
  await vi.waitFor(() => expect(found()).toEqual(['Ann', 'DANNY']));
  await vi.waitFor(async () => expect(await store.friends()).toHaveLength(2));

  search(' ann ');
  expect(found()).toEqual(['Ann', 'DANNY']);
  search('dan');
  expect(found()).toEqual(['DANNY']);
  search('  ');
  expect(found()).toHaveLength(2);
});
