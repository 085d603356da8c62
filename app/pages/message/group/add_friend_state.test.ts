// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { HotEventBusUtils } from '../../../eventbus/event_bus_util';
import { OnRefreshGroupDeleteEvent } from '../../../eventbus/events';
import { DioManager } from '../../../http/dio_manager';
import { ServiceUrl } from '../../../http/service_url';
import { signedIn } from '../../../http/signed_in';
import { Group } from '../../../model/group';
import { PrivateMessage } from '../../../model/private_message';
import { UserInfo } from '../../../model/user_info';
import { openMemoryDatabase } from '../../../platform/memory_database_for_test';
import { SpUtil } from '../../../platform/sp_util';
import { PageStack, PopRoute } from '../../../routers/page_stack';
import { membersOf, setMembers } from '../engine/group_cache';
import { MessageStore } from '../engine/message_store';
import { schema } from '../engine/message_tables';
import { serviceClock } from '../engine/service_clock';
import { Messenger } from '../messenger';
import { AddFriendState, type PickPurpose } from './add_friend_state';

const person = (userId: string) => PrivateMessage.create({ userId, nickname: `用户${userId}` });
const people = ['1', '2', '3', '4'].map(person);
let sent: [string, unknown][];
let refused: string[];
let messenger: Messenger;
let state: AddFriendState;

beforeEach(async () => {
  [sent, refused] = [[], []];
  await SpUtil.getInstance();
  signedIn.save(UserInfo.create({ id: 'me', username: '我' }));
  vi.spyOn(DioManager.prototype, 'get').mockImplementation((url) => ({
    settled: Promise.resolve({
      ok: true,
      text: JSON.stringify(url === ServiceUrl.GET_FRIENDS ? people : []),
    }),
  }));
  for (const method of ['postMap', 'delete'] as const) {
    vi.spyOn(DioManager.prototype, method).mockImplementation((url, fields) => {
      sent.push([url, fields]);
      const isRefused = refused.includes(url);
      return {
        settled: Promise.resolve(
          isRefused ? { ok: false, message: '不行' } : { ok: true, text: '{"id":"9"}' },
        ),
      };
    });
  }
  messenger = new Messenger(new MessageStore(await openMemoryDatabase(schema), 'me'));
});
afterEach(() => {
  state.dispose();
  messenger.close();
  vi.restoreAllMocks();
});

async function open(purpose: PickPurpose, group?: Group) {
  const page = new PageStack().push(PopRoute(() => null, {}));
  state = new AddFriendState(page, messenger, purpose, group);
  state.initState();
  await vi.waitFor(() => expect(state.candidates.length).toBeGreaterThan(0));
  return page;
}
const pick = (...ids: string[]) => {
  for (const id of ids) state.toggle(person(id));
};
const groupOf = (...ids: string[]) => {
  const group = Group.create({ id: '9', name: '群' });
  runInAction(() => setMembers(group, ids.map(person)));
  return group;
};
const idsIn = (group: Group | undefined) => membersOf(group!).map(({ userId }) => userId);

test('a group whose members could not be added is not made a second time', async () => {
  await open('found');
  await state.act();
  expect(sent).toEqual([]);
  pick('4', '1', '2', '3');
  refused = [ServiceUrl.DO_GROUP_MEMBER];
  await state.act();
  expect(idsIn(messenger.groups.find('9'))).toEqual(['me']);
  refused = [];
  await state.act();
  const addition = [ServiceUrl.DO_GROUP_MEMBER, { groupId: '9', userId: '1,2,3,4' }];
  expect(sent).toEqual([[ServiceUrl.DO_GROUP, { name: '我、用户1、用户2、用户3' }], addition, addition]);
  expect(idsIn(messenger.groups.find('9'))).toEqual(['me', '1', '2', '3', '4']);
});

test('whoever is in the group already can be neither added nor unpicked', async () => {
  const group = groupOf('me', '2');
  const page = await open('add', group);
  pick('2', '3');
  expect(state.count).toBe(2);
  await state.act();
  expect(sent).toEqual([[ServiceUrl.DO_GROUP_MEMBER, { groupId: '9', userId: '3' }]]);
  expect([idsIn(group), page.isClosing]).toEqual([['me', '2', '3'], true]);
});

test('only what is picked leaves the group, which ends once its owner is alone', async () => {
  const ended = vi.fn();
  const subscription = HotEventBusUtils.on(OnRefreshGroupDeleteEvent, ended);
  const group = groupOf('me', '2', '3');
  await open('remove', group);
  // The phone's clock is a day behind.
  serviceClock.learn(Date.now() + 86_400_000);
  expect(state.candidates.map(({ userId }) => userId)).toEqual(['2', '3']);
  await state.act();
  expect(sent).toEqual([]);
  pick('2');
  await state.act();
  expect([idsIn(group), ended.mock.calls.length]).toEqual([['me', '3'], 0]);
  await vi.waitFor(async () => {
    const { messages } = await messenger.store.page({ isGroup: true, id: '9' });
    expect(messages).toMatchObject([{ type: 230 }]);
    expect(messages[0].time).toBeGreaterThan(Date.now() / 1000 + 86_000);
  });

  state.dispose();
  await open('remove', group);
  pick('3');
  await state.act();
  expect(sent.at(-1)).toEqual([ServiceUrl.DO_GROUP, { id: '9' }]);
  expect(ended).toHaveBeenCalledOnce();
  subscription.cancel();
});
