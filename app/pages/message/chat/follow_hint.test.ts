// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openMemoryDatabase } from '../../../platform/memory_database_for_test';
import { asked, backendAnswers, signInAnn, startPhone, told, wait } from '../../phone_for_test';
import { MessageStore } from '../engine/message_store';
import { schema } from '../engine/message_tables';
import { Messenger, messaging } from '../messenger';
import { FollowHint } from './follow_hint';

vi.mock('../../../platform/transport');
vi.mock('../../../platform/debug_log');

let hint: FollowHint;

beforeEach(async () => {
  const messenger = new Messenger(new MessageStore(await openMemoryDatabase(schema), 'ann'));
  await startPhone();
  signInAnn();
  runInAction(() => (messaging.messenger = messenger));
  backendAnswers({ 'GET friends/relation?userId=bob': { follow: 0, fan: 1 } });
  hint = new FollowHint('bob');
  hint.initState();
  await wait(0);
});
afterEach(() => {
  hint.dispose();
  runInAction(() => (messaging.messenger = null));
  vi.useRealTimers();
});

test('two taps follow once, which takes the hint away', async () => {
  expect([hint.isShown, hint.button]).toEqual([true, '回关']);
  asked.length = 0;
  await Promise.all([hint.follow(), hint.follow()]);
  expect(asked).toEqual([{ request: 'POST follow', body: { selectId: 'bob' } }]);
  expect([hint.isShown, told()]).toEqual([false, ['关注成功']]);
});

test('stays while the backend refuses, and goes for good when the user wants none', async () => {
  backendAnswers({ 'POST follow': [400, { message: '不行' }] });
  await hint.follow();
  expect([hint.isShown, told()]).toEqual([true, ['不行']]);
  await hint.ignore();
  const later = new FollowHint('bob');
  backendAnswers({ 'GET friends/relation?userId=bob': { follow: 0, fan: 1 } });
  later.initState();
  await wait(0);
  expect([hint.isShown, later.isShown]).toEqual([false, false]);
  later.dispose();
});
