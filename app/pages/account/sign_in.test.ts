// @vitest-environment jsdom
// The ways to sign in, from the sign-in page to where they end. A page that came on top meanwhile stays.
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { wechat } from '../../platform/wechat';
import { LoginPage } from '../../routers/pages';
import { LoginPage2, LoginWxPage, ModifyPasswordPage, SMSVerficationPage } from './pages';
import { UserInfoUtil } from '../../utils/user_info_util';
import {
  Elsewhere,
  ann,
  asked,
  backendAnswers,
  later,
  open,
  openPages,
  startPhone,
  told,
  topPage,
  wait,
} from '../phone_for_test';
import { LoginPageState } from './login_page_state';
import { ModifyPasswordPageState } from './modify_password_page';
import { PhonePageState } from './phone_page';
import { SMSVerficationPageState } from './sms_verfication_page_state';
import { signedIn } from '../../http/signed_in';

vi.mock('../../platform/transport');
vi.mock('../../platform/push', () => ({ pushId: async () => 'push-1' }));

const PASSWORD = ' open sésame';
const PASSWORD_MD5 = '70f56c801bf992c63136c081e27780fb';
const welcome = { token: 'token-ann', data: ann };

let login: LoginPageState;
const log = vi.spyOn(console, 'debug').mockImplementation(() => {});

beforeEach(async () => {
  await startPhone();
  open(Elsewhere, {});
  UserInfoUtil.gotoLogin();
  login = new LoginPageState(topPage(LoginPage).entry);
  login.initState();
  login.form.type('138 0000 0001');
});
afterEach(() => {
  login.dispose();
  const kept = JSON.stringify({ ...localStorage });
  const logged = JSON.stringify(log.mock.calls);
  const secrets = new RegExp(`${PASSWORD.trim()}|${PASSWORD_MD5}|\\b1234\\b|wx-token`);
  expect(kept).not.toMatch(secrets);
  expect(logged).not.toMatch(secrets);
  expect(logged).not.toContain('token-ann');
  vi.useRealTimers();
});

/** Types the code into the page that asks for it. */
async function typeCode(code: string) {
  const { entry, props } = topPage(SMSVerficationPage);
  const sms = new SMSVerficationPageState(entry, props);
  sms.initState();
  await wait();
  open(Elsewhere, {});
  sms.useCode(code);
  await wait();
  sms.dispose();
}

const phoneIds = { jpushId: 'push-1', deviceId: expect.stringMatching(/^[0-9a-f]{32}$/) };
const phone = { phone: '13800000001', area: '86' };

test('by password', async () => {
  backendAnswers({ 'POST user/pwLogin': welcome });
  login.switchMode();
  login.typePassword(PASSWORD);
  open(Elsewhere, {});
  login.submit();
  await wait();
  expect(asked[0]).toEqual({
    request: 'POST user/pwLogin',
    body: { ...phone, ...phoneIds, password: PASSWORD_MD5 },
  });
  expect([openPages(), signedIn.id]).toEqual([[Elsewhere, Elsewhere], 'ann']);
  expect(JSON.stringify(log.mock.calls)).toContain('user/pwLogin');
  signedIn.forget();
  expect(UserInfoUtil.isLoginOrGotoLogin()).toBe(false);
  expect(openPages()).toHaveLength(3);
});

test('by code', async () => {
  backendAnswers({ 'POST user/login': welcome });
  login.submit();
  await typeCode('1234');
  expect(asked.slice(0, 2)).toEqual([
    { request: 'POST sms', body: phone },
    { request: 'POST user/login', body: { ...phone, ...phoneIds, code: '1234', method: 'appPhone' } },
  ]);
  expect([openPages(), signedIn.id]).toEqual([[Elsewhere, Elsewhere], 'ann']);
  expect(told()).toEqual(['已将短信发送至手机138****0001', '登录成功']);
});

test.each([
  ['in another tab', (key: string) => new StorageEvent('storage', { key })],
  ['while the browser kept this page', () => Object.assign(new Event('pageshow'), { persisted: true })],
])('%s, whose user goes on here', async (_, newsOf) => {
  login.submit();
  const { entry, props } = topPage(SMSVerficationPage);
  const sms = new SMSVerficationPageState(entry, props);
  sms.initState();
  const stored = { userToken: 'token-ann', userinfo: ann, userId: 'ann' };
  for (const [key, value] of Object.entries(stored)) {
    localStorage.setItem(`sp:${key}`, JSON.stringify(value));
    window.dispatchEvent(newsOf(`sp:${key}`));
  }
  await wait();
  expect([openPages(), signedIn.id]).toEqual([[Elsewhere], 'ann']);
  sms.dispose();
});

test('with WeChat for the first time, which binds the phone', async () => {
  const token = { accessToken: 'wx-token', openId: 'wx-ann' };
  vi.spyOn(wechat, 'authorize').mockResolvedValue({ ok: true, value: token });
  backendAnswers({ 'POST user/wxLogin': { token: '', data: {} }, 'PUT user/bindPhone': welcome });
  await Promise.all([login.signInByWechat(), wait()]);
  expect(signedIn.user !== null).toBe(false);

  const { entry, props } = topPage(LoginWxPage);
  expect(props).toEqual(token);
  const bind = new PhonePageState(entry, (number) =>
    open(SMSVerficationPage, { ...number, isBindPhone: true, ...token }),
  );
  bind.initState();
  bind.submit();
  expect(told()).toEqual(['请输入手机号']);
  bind.form.type('13800000001');
  bind.submit();
  await typeCode('1234');
  expect(asked.find(({ request }) => request === 'PUT user/bindPhone')?.body).toEqual({
    ...phone,
    ...phoneIds,
    ...token,
    code: '1234',
    method: 'appWechat',
  });
  expect([openPages(), signedIn.id]).toEqual([[Elsewhere, Elsewhere], 'ann']);
  bind.dispose();
});

test.each(['saved', 'given up'])('a forgotten password that is %s ends signed out', async (ending) => {
  backendAnswers({ 'POST user/login': welcome });
  login.form.type('+852 5123 4567');
  login.typePassword('a wrong one');
  login.openForgottenPassword();
  const { onDone, ...typed } = topPage(LoginPage2).props;
  expect(typed).toEqual({ phone: '51234567', area: '852' });
  open(SMSVerficationPage, { ...phone, isResetPassword: true, onDone });
  const { entry, props } = topPage(SMSVerficationPage);
  const sms = new SMSVerficationPageState(entry, props);
  sms.useCode('1234');
  await wait();

  const reset = topPage(ModifyPasswordPage);
  expect([reset.props.kind, signedIn.token]).toEqual(['proved', 'token-ann']);
  if (ending === 'saved') {
    const page = new ModifyPasswordPageState(reset.entry, reset.props);
    page.type(PASSWORD);
    open(Elsewhere, {});
    page.submit();
    await wait();
    expect(asked.find(({ request }) => request === 'PUT user/password/set')?.body).toEqual({
      password: PASSWORD_MD5,
    });
    expect([openPages(), login.password]).toEqual([[Elsewhere, LoginPage, Elsewhere], '']);
  } else {
    reset.entry.close();
    await wait();
    expect(openPages()).toEqual([Elsewhere, LoginPage, LoginPage2, SMSVerficationPage]);
    expect([sms.attempt, login.password]).toEqual([1, 'a wrong one']);
  }
  expect(signedIn.user !== null).toBe(false);
});

test.each<[string, unknown, string]>([
  ['a wrong password', [400, { message: '密码错误！' }], '密码错误！'],
  ['a frozen account', [423, {}], '您的账号已被冻结，请联系工作人员进行解封'],
  ['no network', null, '您的网络异常，请重试'],
  ['an answer without a token', { data: ann }, '数据异常，请稍后再试'],
  ['an answer without a user', { token: 'token-ann', data: {} }, '数据异常，请稍后再试'],
])('%s is told, and what was typed stays', async (_, answer, message) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  backendAnswers({ 'POST user/pwLogin': answer });
  login.switchMode();
  login.typePassword(PASSWORD);
  login.submit();
  await wait();
  expect(told()).toEqual([message]);
  expect([login.form.phone, login.password, signedIn.user !== null]).toEqual([
    '13800000001',
    PASSWORD,
    false,
  ]);
  expect(openPages()).toEqual([Elsewhere, LoginPage]);
});

test.each([
  ['86', '', '请输入手机号'],
  ['86', '12345', '手机号格式不正确'],
  ['86', '17912345678', '手机号格式不正确'],
  ['852', '', undefined],
])('area %s, number "%s": %s', (area, number, message) => {
  login.form.area = area;
  login.form.type(number);
  login.submit();
  expect([told()[0], login.form.isRefused]).toEqual([message, message !== undefined]);
  expect(openPages()).toHaveLength(message ? 2 : 3);
});

test.each([
  ['makes way for it', 1, () => {}],
  ['is left alone once something else was typed', 0, (sms: SMSVerficationPageState) => sms.type()],
])('while another code is asked for, one that was tried %s', async (_, attempt, meanwhile) => {
  const sms = new SMSVerficationPageState(open(SMSVerficationPage, phone), phone);
  backendAnswers({ 'POST user/login': null, 'POST sms': () => later('ok') });
  sms.useCode('1234');
  await wait();
  sms.resend();
  meanwhile(sms);
  await wait();
  expect([told().at(-1), sms.attempt]).toEqual([sms.hint, attempt]);
  sms.dispose();
});

test('another code can be asked for whenever no countdown runs', async () => {
  backendAnswers({ 'POST sms': null });
  const entry = open(SMSVerficationPage, phone);
  const sms = new SMSVerficationPageState(entry, phone);
  const requests = () => asked.length;
  expect(sms.hint).toBe('已将短信发送至手机138****0001');
  sms.initState();
  expect(sms.resendLabel).toBe('重新获取30s');
  await wait(0);
  expect([sms.hint, sms.resendLabel]).toEqual(['网络异常，暂未确认是否成功', '重新发送']);

  backendAnswers({});
  sms.resend();
  sms.resend();
  await wait(0);
  expect([sms.hint, sms.resendLabel, requests()]).toEqual([
    '已将短信发送至手机138****0001',
    '重新获取29s',
    2,
  ]);
  await wait(28_000);
  sms.resend();
  expect([sms.resendLabel, requests()]).toEqual(['重新获取1s', 2]);
  await wait(1000);
  expect(sms.resendLabel).toBe('重新发送');
  sms.resend();
  await wait(0);
  expect([sms.resendLabel, requests()]).toEqual(['重新获取30s', 3]);
  // Reading the message in another app stops the timers, not the clock.
  vi.setSystemTime(Date.now() + 60_000);
  await wait(1000);
  expect(sms.resendLabel).toBe('重新发送');
  // Digits that were typed meanwhile are still there.
  expect(sms.attempt).toBe(0);
  sms.dispose();
});
