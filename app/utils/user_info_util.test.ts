// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { beforeEach, expect, test, vi } from 'vitest';
import { Constant } from '../constant/constant';
import { DioManager } from '../http/dio_manager';
import { ServiceUrl } from '../http/service_url';
import { UserInfo } from '../model/user_info';
import { agentId } from '../platform/agent';
import { preferences } from '../platform/preferences';
import { pageStack } from '../routers/page_stack';
import { SpUtil } from '../platform/sp_util';
import { signedIn } from '../http/signed_in';
import { UserInfoUtil } from './user_info_util';

vi.mock('../platform/agent', () => ({ agentId: vi.fn(async () => 'agent7') }));

const settled = Promise.resolve({ ok: true as const, text: null });
const get = vi.spyOn(DioManager.prototype, 'get').mockReturnValue({ settled });
const post = vi.spyOn(DioManager.prototype, 'postMap').mockReturnValue({ settled });

beforeEach(async () => {
  localStorage.clear();
  await SpUtil.getInstance();
  signedIn.reload();
  vi.clearAllMocks();
});

const ann = () => UserInfo.create({ id: 'ann', token: 'token-ann', username: '安', password: 'open sesame' });

test('signing in is remembered without the password, and screens see it', () => {
  expect([UserInfoUtil.isLogin(), signedIn.user]).toEqual([false, null]);
  UserInfoUtil.saveUserInfo(ann());
  expect([UserInfoUtil.isLogin(), UserInfoUtil.getUserToken(), signedIn.id]).toEqual([
    true,
    'token-ann',
    'ann',
  ]);
  expect(UserInfoUtil.getUserInfo()).toMatchObject({ username: '安', password: '********' });
  expect(JSON.stringify({ ...localStorage })).not.toContain('open sesame');
  UserInfoUtil.getUserInfo().username = '改';
  expect(UserInfoUtil.getUserInfo().username).toBe('安');
});

test('signing out clears the user and the unread counters, and tells the backend if there was one', () => {
  UserInfoUtil.saveUserInfo(ann());
  for (const counter of ['showReddot', 'fansCount', 'systemCount']) SpUtil.putInt(counter, 3);
  UserInfoUtil.exitLogin();
  expect([UserInfoUtil.isLogin(), UserInfoUtil.getUserToken(), signedIn.user]).toEqual([false, '', null]);
  expect(UserInfoUtil.getUserInfo()).toEqual(UserInfo.create());
  expect(['showReddot', 'fansCount', 'systemCount'].map(SpUtil.getInt)).toEqual([0, 0, 0]);
  UserInfoUtil.exitLogin();
  expect(get.mock.calls).toEqual([[ServiceUrl.DO_LOGOUT]]);
});

test('a newer record is stored only while the same user is signed in', () => {
  UserInfoUtil.saveUserInfo(ann());
  const newer = UserInfo.create({ id: 'ann', username: '安娜' });
  expect(UserInfoUtil.refreshUserInfo('ann', newer)).toBe(true);
  expect([signedIn.user?.username, UserInfoUtil.getUserToken()]).toEqual(['安娜', 'token-ann']);

  UserInfoUtil.saveUserInfo(UserInfo.create({ id: 'bob', token: 'token-bob' }));
  expect(UserInfoUtil.refreshUserInfo('ann', newer)).toBe(false);
  UserInfoUtil.exitLogin();
  expect(UserInfoUtil.refreshUserInfo('ann', newer)).toBe(false);
  expect(UserInfoUtil.refreshUserInfo('', UserInfo.create())).toBe(false);
  expect(UserInfoUtil.isLogin()).toBe(false);
});

test('whoever isn’t signed in is sent to one sign-in page', () => {
  expect([UserInfoUtil.isLoginOrGotoLogin(), UserInfoUtil.isLoginOrGotoLogin()]).toEqual([false, false]);
  expect(pageStack.entries).toHaveLength(1);
  runInAction(() => {
    pageStack.entries.clear();
    Constant.openLogin = false;
  });
  UserInfoUtil.saveUserInfo(ann());
  expect(UserInfoUtil.isLoginOrGotoLogin()).toBe(true);
  expect(pageStack.entries).toHaveLength(0);
});

test('signing out in another tab signs out here', () => {
  UserInfoUtil.saveUserInfo(ann());
  preferences.set('userId', '""');
  window.dispatchEvent(new StorageEvent('storage', { key: 'sp:userId' }));
  expect(signedIn.user).toBeNull();
});

test('the agent is reported at most once an installation, even if that fails', async () => {
  vi.mocked(agentId).mockResolvedValueOnce('');
  await UserInfoUtil.doAgent();
  await UserInfoUtil.doAgent();
  expect([vi.mocked(agentId).mock.calls.length, post.mock.calls.length]).toEqual([1, 0]);
  SpUtil.putBool('AGENT_USED', false);
  await UserInfoUtil.doAgent();
  expect(post.mock.calls[0]?.slice(0, 2)).toEqual([ServiceUrl.POST_AGENT_USER, { id: 'agent7' }]);
});
