// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { HotEventBusUtils } from '../../../eventbus/event_bus_util';
import { OnRefreshGroupDeleteEvent } from '../../../eventbus/events';
import { asked, backendAnswers } from '../../../http/backend_for_test';
import { signedIn } from '../../../http/signed_in';
import { Group } from '../../../model/group';
import { PrivateMessage } from '../../../model/private_message';
import { UserInfo } from '../../../model/user_info';
import { openMemoryDatabase } from '../../../platform/memory_database_for_test';
import { SpUtil } from '../../../platform/sp_util';
import { PageStack, PopRoute } from '../../../routers/page_stack';
import { ShowConfirmDialog } from '../../../widget/dialogs/show_confirm_dialog';
import { topPage } from '../../phone_for_test';
import { membersOf, setMembers } from '../engine/group_cache';
import { MessageStore } from '../engine/message_store';
import { schema } from '../engine/message_tables';
import { serviceClock } from '../engine/service_clock';
import { Messenger } from '../messenger';
import { AddFriendState, type PickPurpose } from './add_friend_state';

vi.mock('../../../platform/transport');
vi.mock('../../../platform/debug_log');

const person = (userId: string) => PrivateMessage.create({ userId, nickname: `用户${userId}` });
const people = ['1', '2', '3', '4'].map(person);
/** What was to be changed. */
const sent = () => asked.filter(({ request }) => !request.startsWith('GET'));
let answers: Record<string, unknown>;
let messenger: Messenger;
let state: AddFriendState;

beforeEach(async () => {
  asked.length = 0;
  await SpUtil.getInstance();
  signedIn.save(UserInfo.create({ id: 'me', username: '我' }));
  answers = { 'GET friends': people, 'POST group': { id: '9' } };
  backendAnswers(answers, []);
  messenger = new Messenger(new MessageStore(await openMemoryDatabase(schema), 'me'));
});
afterEach(() => {
  state.dispose();
  messenger.close();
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
  expect(sent()).toEqual([]);
  pick('4', '1', '2', '3');
  answers['POST group/member'] = [400, { message: '不行' }];
  await state.act();
  expect(idsIn(messenger.groups.find('9'))).toEqual(['me']);
  delete answers['POST group/member'];
  await state.act();
  const addition = { request: 'POST group/member', body: { groupId: '9', userId: '1,2,3,4' } };
  expect(sent()).toEqual([
    { request: 'POST group', body: { name: '我、用户1、用户2、用户3' } },
    addition,
    addition,
  ]);
  expect(idsIn(messenger.groups.find('9'))).toEqual(['me', '1', '2', '3', '4']);
});

test('who signs out while a group is founded leaves no spinner, and nothing to the next user', async () => {
  const page = await open('found');
  pick('1', '2');
  answers['POST group'] = () => {
    signedIn.save(UserInfo.create({ id: 'other' }));
    vi.spyOn(messenger.store, 'saveGroup').mockReturnValue(new Promise(() => {}));
    return { id: '9' };
  };
  await state.act();
  expect(sent().map(({ request }) => request)).toEqual(['POST group']);
  expect(page.isTop).toBe(true);
});

test('whoever is in the group already can be neither added nor unpicked', async () => {
  const group = groupOf('me', '2');
  const page = await open('add', group);
  pick('2', '3');
  expect(state.count).toBe(2);
  await state.act();
  expect(sent()).toEqual([{ request: 'POST group/member', body: { groupId: '9', userId: '3' } }]);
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
  expect(sent()).toEqual([]);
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
  expect(idsIn(group)).toEqual(['me', '3']);
  const before = sent().length;
  topPage(ShowConfirmDialog).props.onTap(1);
  await vi.waitFor(() => expect(ended).toHaveBeenCalledOnce());
  // In one step: between two, the user may go, or the second fail.
  expect(sent().slice(before)).toEqual([{ request: 'DELETE group', body: { id: '9' } }]);
  subscription.cancel();
});
