// @vitest-environment jsdom
import { autorun, runInAction } from 'mobx';
import { beforeEach, expect, test, vi } from 'vitest';
import { Constant } from '../constant/constant';
import { asked, backendAnswers } from '../http/backend_for_test';
import { DioManager } from '../http/dio_manager';
import { UserInfo } from '../model/user_info';
import { agent } from '../platform/agent';
import { preferences } from '../platform/preferences';
import { pageStack } from '../routers/page_stack';
import { SpUtil } from '../platform/sp_util';
import { signedIn } from '../http/signed_in';
import { toasts } from './toast_util';
import { UserInfoUtil } from './user_info_util';

vi.mock('../platform/transport');
vi.mock('../platform/debug_log');

beforeEach(async () => {
  localStorage.clear();
  await SpUtil.getInstance();
  signedIn.reload();
  vi.clearAllMocks();
  backendAnswers({});
  asked.length = 0;
});

const ann = () => UserInfo.create({ id: 'ann', token: 'token-ann', username: '安', password: 'open sesame' });

test('signing in is remembered without the password, and screens see it', () => {
  expect([signedIn.user !== null, signedIn.user]).toEqual([false, null]);
  signedIn.save(ann());
  expect([signedIn.user !== null, signedIn.token, signedIn.id]).toEqual([true, 'token-ann', 'ann']);
  expect(signedIn.copy()).toMatchObject({ username: '安', password: '********' });
  expect(JSON.stringify({ ...localStorage })).not.toContain('open sesame');
  signedIn.copy().username = '改';
  expect(signedIn.copy().username).toBe('安');
});

test('signing out clears the user, and tells the backend if there was one', () => {
  signedIn.save(ann());
  DioManager.getInstance().signOut();
  expect([signedIn.user !== null, signedIn.token, signedIn.user]).toEqual([false, '', null]);
  expect(signedIn.copy()).toEqual(UserInfo.create());
  DioManager.getInstance().signOut();
  expect(asked).toMatchObject([{ request: 'GET user/logout' }]);
});

test('what a user hasn’t read waits for them, and nobody else sees it', () => {
  const counters = ['showReddot', 'fansCount', 'systemCount'];
  const unread = () => counters.map(SpUtil.getInt);
  signedIn.save(ann());
  for (const counter of counters) SpUtil.putInt(counter, 3);
  signedIn.forget();
  expect(unread()).toEqual([0, 0, 0]);
  signedIn.save(UserInfo.create({ id: 'bob', token: 'token-bob' }));
  expect(unread()).toEqual([0, 0, 0]);
  signedIn.save(ann());
  expect(unread()).toEqual([3, 3, 3]);
});

test('a newer record is stored only while the same user is signed in', () => {
  signedIn.save(ann());
  const newer = UserInfo.create({ id: 'ann', username: '安娜', token: 'that proves nothing' });
  expect(signedIn.refresh('ann', newer)).toBe(true);
  expect([signedIn.user?.username, signedIn.token]).toEqual(['安娜', 'token-ann']);

  signedIn.save(UserInfo.create({ id: 'bob', token: 'token-bob' }));
  expect(signedIn.refresh('ann', newer)).toBe(false);
  DioManager.getInstance().signOut();
  expect(signedIn.refresh('ann', newer)).toBe(false);
  expect(signedIn.refresh('', UserInfo.create())).toBe(false);
  expect(signedIn.user !== null).toBe(false);
});

test('whoever isn’t signed in is sent to one sign-in page', () => {
  expect([UserInfoUtil.isLoginOrGotoLogin(), UserInfoUtil.isLoginOrGotoLogin()]).toEqual([false, false]);
  expect(pageStack.entries).toHaveLength(1);
  runInAction(() => {
    pageStack.entries.clear();
    Constant.openLogin = false;
  });
  signedIn.save(ann());
  expect(UserInfoUtil.isLoginOrGotoLogin()).toBe(true);
  expect(pageStack.entries).toHaveLength(0);
});

test('a page for the signed-in waits while its user signs in again, and leaves together with the sign-in page', () => {
  signedIn.save(ann());
  UserInfoUtil.openOwn(() => null, {});
  UserInfoUtil.exitLogin(true);
  signedIn.save(ann());
  pageStack.top?.close();
  expect(pageStack.open).toHaveLength(1);
  UserInfoUtil.exitLogin(true);
  expect(pageStack.open).toHaveLength(2);
  pageStack.top?.close();
  expect(pageStack.open).toHaveLength(0);
});

test('whoever is frozen while signed in reads why the sign-in page opens', async () => {
  toasts.hide();
  const stop = UserInfoUtil.watch();
  signedIn.save(ann());
  backendAnswers({ 'GET user': [423, {}] });
  await UserInfoUtil.refreshUser();
  stop();
  expect([signedIn.user, pageStack.open.length, toasts.message]).toEqual([
    null,
    1,
    '您的账号已被冻结，请联系工作人员进行解封',
  ]);
  pageStack.top?.close();
});

test('a record that comes before the news of another tab’s sign-in leaves its user alone', async () => {
  const stop = UserInfoUtil.watch();
  const store = (values: object) => {
    for (const [key, value] of Object.entries(values)) preferences.set(key, JSON.stringify(value));
  };
  const bob = { userToken: 'token-bob', userinfo: { id: 'bob', username: '鲍' }, userId: 'bob' };
  backendAnswers({ 'GET user': bob.userinfo });
  signedIn.save(ann());
  store(bob);
  expect(signedIn.refresh('ann', ann())).toBe(false);

  // A browser may be late to tell one tab what another has stored: what this one writes then comes on top.
  signedIn.save(ann());
  const written = vi.spyOn(preferences, 'set');
  signedIn.refresh('ann', ann());
  const late = Object.fromEntries(written.mock.calls.map(([key, value]) => [key, JSON.parse(value)]));
  written.mockRestore();
  store({ ...bob, ...late });
  window.dispatchEvent(new StorageEvent('storage', { key: 'sp:userId' }));
  await vi.waitFor(() => expect(signedIn.user?.username).toBe('鲍'));
  expect([signedIn.id, signedIn.token]).toEqual(['bob', 'token-bob']);
  stop();
});

test('requests are made as whom another tab has just signed in, also before the news of it', () => {
  signedIn.save(ann());
  const stop = autorun(() => signedIn.token);
  preferences.set('userToken', '"token-bob"');
  expect(signedIn.token).toBe('token-bob');
  stop();
});

test('signing out in another tab signs out here', () => {
  signedIn.save(ann());
  preferences.set('userId', '""');
  window.dispatchEvent(new StorageEvent('storage', { key: 'sp:userId' }));
  expect(signedIn.user).toBeNull();
});

test('the agent whose link was opened first hears of a later sign-in, once, and its user reads nothing of it', async () => {
  const open = (address: string) => {
    history.replaceState(null, '', address);
    agent.keep();
  };
  toasts.hide();
  open('/?agentId=7');
  open('/');
  backendAnswers({ 'POST agent/user': [503, {}] });
  await UserInfoUtil.doAgent();
  backendAnswers({ 'POST agent/user': 'ok' });
  await UserInfoUtil.doAgent();
  await UserInfoUtil.doAgent();
  const told = { request: 'POST agent/user', body: { id: '7' } };
  expect([asked, toasts.message]).toEqual([[told, told], '']);
});

test('who signs in before there is a link came through nobody', async () => {
  await UserInfoUtil.doAgent();
  SpUtil.putString('agentId', '7');
  await UserInfoUtil.doAgent();
  expect(asked).toEqual([]);
});
