// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { OnRefreshFollowStatusEvent } from '../eventbus/events';
import { asked, backendAnswers } from '../http/backend_for_test';
import { HotEventBusUtils } from '../eventbus/event_bus_util';
import { FollowUtil } from './follow_util';
import { toasts } from './toast_util';
import { UserInfoUtil } from './user_info_util';

vi.mock('../platform/transport');
vi.mock('../platform/debug_log');

beforeEach(() => {
  asked.length = 0;
  vi.spyOn(UserInfoUtil, 'isLoginOrGotoLogin').mockReturnValue(true);
});
afterEach(() => vi.restoreAllMocks());
const requests = () => asked.map(({ request }) => request);

test('two quick taps follow once and count one fan, also when the news of it comes back', async () => {
  backendAnswers({});
  const person = { id: '7', isFollow: null, fans: 9 };
  const subscription = HotEventBusUtils.on(OnRefreshFollowStatusEvent, ({ isFollow }) =>
    FollowUtil.take(person, isFollow),
  );
  await Promise.all([FollowUtil.doFollowOrDelete(person), FollowUtil.doFollowOrDelete(person)]);
  expect(requests()).toEqual(['POST follow']);
  expect(person).toMatchObject({ isFollow: true, fans: 10 });
  await FollowUtil.doFollowOrDelete(person);
  expect(requests()).toEqual(['POST follow', 'DELETE follow']);
  expect(person).toMatchObject({ isFollow: false, fans: 9 });
  subscription.cancel();
});

test('a refusal changes nothing and is told; a row without its record does nothing', async () => {
  backendAnswers({ 'POST follow': [400, { message: '对方已将您拉黑' }] });
  const person = { id: '7', isFollow: false, fans: 9 };
  await FollowUtil.doFollowOrDelete(person);
  expect([person.fans, toasts.message]).toEqual([9, '对方已将您拉黑']);
  await FollowUtil.doFollowOrDelete({ id: null, isFollow: null, fans: null });
  expect(requests()).toEqual(['POST follow']);
});
