// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest';
import { OnRefreshFollowStatusEvent } from '../eventbus/events';
import { DioManager, type Outcome } from '../http/dio_manager';
import { HotEventBusUtils } from '../eventbus/event_bus_util';
import { FollowUtil } from './follow_util';
import { toasts } from './toast_util';
import { UserInfoUtil } from './user_info_util';

afterEach(() => vi.restoreAllMocks());

function setUp(outcome: Outcome) {
  vi.spyOn(UserInfoUtil, 'isLoginOrGotoLogin').mockReturnValue(true);
  const request = { settled: Promise.resolve(outcome) };
  return {
    follow: vi.spyOn(DioManager.prototype, 'postMap').mockReturnValue(request),
    unfollow: vi.spyOn(DioManager.prototype, 'delete').mockReturnValue(request),
  };
}

test('two quick taps follow once and count one fan, also when the news of it comes back', async () => {
  const { follow, unfollow } = setUp({ ok: true, text: null });
  const person = { id: '7', isFollow: null, fans: 9 };
  const subscription = HotEventBusUtils.on(OnRefreshFollowStatusEvent, ({ isFollow }) =>
    FollowUtil.take(person, isFollow),
  );
  await Promise.all([FollowUtil.doFollowOrDelete(person), FollowUtil.doFollowOrDelete(person)]);
  expect(follow).toHaveBeenCalledOnce();
  expect(person).toMatchObject({ isFollow: true, fans: 10 });
  await FollowUtil.doFollowOrDelete(person);
  expect(unfollow).toHaveBeenCalledOnce();
  expect(person).toMatchObject({ isFollow: false, fans: 9 });
  subscription.cancel();
});

test('a refusal changes nothing and is told; a row without its record does nothing', async () => {
  const { follow } = setUp({ ok: false, message: '对方已将您拉黑' });
  const person = { id: '7', isFollow: false, fans: 9 };
  await FollowUtil.doFollowOrDelete(person);
  expect([person.fans, toasts.message]).toEqual([9, '对方已将您拉黑']);
  await FollowUtil.doFollowOrDelete({ id: null, isFollow: null, fans: null });
  expect(follow).toHaveBeenCalledOnce();
});
