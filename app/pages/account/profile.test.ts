// @vitest-environment jsdom
// Changes of the signed-in user's data, and the settings.
import { reaction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { OnRefreshLoginStatusEvent, OnSendPrivateMessageEvent } from '../../eventbus/events';
import { device } from '../../platform/device';
import { pickPicture } from '../../platform/picture_picker';
import { temporaryFiles } from '../../platform/temporary_files';
import { wechat } from '../../platform/wechat';
import { pageStack } from '../../routers/page_stack';
import { LoginPage, PersonalInfoPage, SettingPage, UpdateDialog } from '../../routers/pages';
import { ModifyPasswordPage, ModifyUsernamePage, SMSVerficationPage } from './pages';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { signedIn } from '../../http/signed_in';
import { UserInfoUtil } from '../../utils/user_info_util';
import { ListDialogWidget } from '../../widget/dialogs/list_dialog_widget';
import {
  Elsewhere,
  ann,
  asked,
  backendAnswers,
  later,
  open,
  openPages,
  signInAnn,
  startPhone,
  told,
  topPage,
  wait,
} from '../phone_for_test';
import { ModifyPasswordPageState } from './modify_password_page';
import { ModifyUsernamePageState } from './modify_username_page';
import { PersonalInfoPageState } from './personal_info_page_state';
import { SettingPageState, formatSize } from './setting_page_state';
import { SMSVerficationPageState } from './sms_verfication_page_state';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');
vi.mock('../../platform/push', () => ({ pushId: async () => '' }));
vi.mock('../../platform/temporary_files');
vi.mock('../../platform/picture_picker');

const events: object[] = [];
for (const kind of [OnRefreshLoginStatusEvent, OnSendPrivateMessageEvent]) {
  HotEventBusUtils.on<object>(kind, (event) => events.push(event));
}

beforeEach(async () => {
  await startPhone();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.mocked(temporaryFiles.size).mockResolvedValue(0);
  signInAnn();
  open(Elsewhere, {});
  events.length = 0;
});
afterEach(() => void vi.useRealTimers());

function openPersonalInfo() {
  return new PersonalInfoPageState(open(PersonalInfoPage, {}));
}

test('a new avatar shows at once, and gives way again when the backend refuses it', async () => {
  const page = openPersonalInfo();
  const change = async (file: string) => {
    const shown: string[] = [];
    const watch = reaction(
      () => page.pickedFace,
      (face) => shown.push(face),
    );
    vi.mocked(temporaryFiles.write).mockResolvedValue(file);
    await Promise.all([page.changeFace(new Blob(['picture'])), wait()]);
    watch();
    return shown;
  };
  backendAnswers({
    'POST common/upload': { path: 'upload/1.jpg' },
    'PUT user/face': [400, { message: '不行' }],
  });
  expect(await change('/first')).toEqual(['/first', '']);
  expect([told(), signedIn.user?.face]).toEqual([['不行'], ann.face]);

  backendAnswers({
    'POST common/upload': { path: 'upload/1.jpg' },
    'PUT user/face': { ...ann, face: 'upload/1.jpg' },
  });
  expect(await change('/second')).toEqual(['/second']);
  expect(asked.at(-1)).toEqual({ request: 'PUT user/face', body: { face: 'upload/1.jpg' } });
  expect([signedIn.user?.face, signedIn.token, events.length]).toEqual(['upload/1.jpg', 'token-ann', 1]);

  backendAnswers({ 'POST common/upload': null });
  expect(await change('/third')).toEqual(['/third', '/second']);
});

test.each<[string, unknown, string, string]>([
  ['the same user', { token: 'new', data: { ...ann, wxOpenid: 'wx' } }, '绑定成功', 'new'],
  ['another user', { token: 'bob', data: { id: 'bob' } }, '绑定失败，请重试', 'token-ann'],
  ['no token', { token: '', data: ann }, '绑定失败，请重试', 'token-ann'],
])('binding WeChat, answered with %s', async (_, answer, message, token) => {
  const allowed = { accessToken: 'a', openId: 'wx' };
  vi.spyOn(wechat, 'authorize').mockResolvedValue({ ok: true, value: allowed });
  backendAnswers({ 'POST user/wxLogin': answer });
  await Promise.all([openPersonalInfo().bindWechat(), wait()]);
  expect([told(), signedIn.id, signedIn.token]).toEqual([[message], 'ann', token]);
  expect(signedIn.user?.wxOpenid ?? '').toBe(message === '绑定成功' ? 'wx' : '');
});

test('unbinding WeChat', async () => {
  signInAnn({ wxOpenid: 'wx', wxName: '安' });
  await Promise.all([openPersonalInfo().unbindWechat(), wait()]);
  expect([signedIn.user?.wxOpenid, signedIn.user?.wxName, signedIn.token]).toEqual(['', '', 'token-ann']);
});

test('a picture that was picked for one user is no avatar for the next one', async () => {
  let pick: (picture: File) => void = () => {};
  vi.mocked(pickPicture).mockReturnValue(new Promise((resolve) => (pick = resolve)));
  openPersonalInfo().openFaceMenu();
  topPage(ListDialogWidget).props.onItemClick(1);
  signInAnn({ id: 'ben' });
  pick(new File([], 'ann.jpg'));
  await wait();
  expect(openPages()).toEqual([Elsewhere]);
});

test('personal data close when the user signs out', async () => {
  openPersonalInfo();
  signedIn.forget();
  await wait();
  expect(openPages()).toEqual([Elsewhere]);
});

test('a first password: 6 to 16 characters, sent as typed, known from then on', async () => {
  openPersonalInfo().openPassword();
  const { entry, props } = topPage(ModifyPasswordPage);
  expect(props.kind).toBe('first');
  const page = new ModifyPasswordPageState(entry, props);
  const isAllowed = (password: string) => {
    page.type(password);
    return page.isAllowed;
  };
  expect(['12345', '123456', '1'.repeat(16), '1'.repeat(17)].map(isAllowed)).toEqual([
    false,
    true,
    true,
    false,
  ]);
  page.submit();
  expect(topPage(ModifyPasswordPage).entry).toBe(entry);
  page.type(' blanks ');
  page.submit();
  const code = topPage(SMSVerficationPage);
  expect(code.props).toMatchObject({
    phone: ann.phone,
    area: '86',
    password: ' blanks ',
    isChangePassword: true,
  });
  code.props.onDone?.();
  code.entry.close();
  await wait();
  expect(openPages()).toEqual([Elsewhere, PersonalInfoPage]);
  expect(signedIn.user?.password).toBeTruthy();
});

test('a password that is changed after Back has ended the wait closes its page with a word', async () => {
  const props = { ...ann, password: 'another', isChangePassword: true };
  const code = new SMSVerficationPageState(open(SMSVerficationPage, props), props);
  backendAnswers({
    'PUT user/password/mod': () => new Promise((resolve) => setTimeout(resolve, 3000, 'ok')),
  });
  void code.modifyPassword('1234');
  await wait(500);
  pageStack.back();
  await wait(5000);
  expect([openPages(), told()]).toEqual([[Elsewhere], ['重置密码成功']]);
});

test('after a lost answer, the new password is tried once only', async () => {
  const props = { ...ann, password: 'another', isChangePassword: true };
  const code = new SMSVerficationPageState(open(SMSVerficationPage, props), props);
  backendAnswers({ 'PUT user/password/mod': null, 'POST user/pwLogin': [400, { message: '密码错误' }] });
  void code.modifyPassword('1234');
  await wait(60_000);
  expect(asked.filter(({ request }) => request === 'POST user/pwLogin')).toHaveLength(1);
  expect(told()).toEqual(['网络异常，暂未确认是否成功']);
});

test.each([
  ['安', ['昵称长度为2-16个字符'], true],
  ['一'.repeat(17), ['昵称长度为2-16个字符'], true],
  ['安安', [], false],
  ['安娜', ['修改成功'], false],
])('the nickname %s', async (username, messages, staysOpen) => {
  const page = new ModifyUsernamePageState(open(ModifyUsernamePage, {}));
  page.initState();
  backendAnswers({ 'PUT user/nickname': { ...ann, username } });
  page.type(username);
  await Promise.all([page.save(), wait()]);
  expect([told(), openPages().length === 2]).toEqual([messages, staysOpen]);
  expect(asked).toHaveLength(messages[0] === '修改成功' ? 1 : 0);
  expect(signedIn.user?.username).toBe(messages[0] === '修改成功' ? username : ann.username);
});

test('who writes on after Back has ended the wait keeps the page as the first nickname is saved', async () => {
  const page = new ModifyUsernamePageState(open(ModifyUsernamePage, {}));
  page.initState();
  backendAnswers({ 'PUT user/nickname': later({ ...ann, username: '安娜' }) });
  page.type('安娜');
  void page.save();
  pageStack.top?.close();
  page.type('安娜娜');
  await wait();
  expect([told(), openPages(), page.username]).toEqual([
    ['修改成功'],
    [Elsewhere, ModifyUsernamePage],
    '安娜娜',
  ]);
});

test('private messages: the switch follows the backend, and their count is asked for when they come back', async () => {
  const page = new SettingPageState(open(SettingPage, {}));
  const toggle = () => Promise.all([page.toggleMessages(), wait(15_000)]);
  backendAnswers({ 'PUT user/chat': null });
  await toggle();
  expect(page.takesMessages).toBe(true);
  asked.length = 0;
  backendAnswers({});
  await toggle();
  expect([page.takesMessages, events]).toEqual([false, []]);
  await toggle();
  expect([page.takesMessages, events]).toEqual([
    true,
    [new OnSendPrivateMessageEvent('{"id":"im.unread.single"}')],
  ]);
  expect(asked.map(({ body }) => body)).toEqual([{ isChat: 0 }, { isChat: 1 }]);
  signedIn.forget();
  await toggle();
  expect([openPages().at(-1), asked.length]).toEqual([LoginPage, 2]);
});

test('the cache is called clear only when nothing remains', async () => {
  vi.mocked(temporaryFiles.size).mockResolvedValue(1536);
  const page = new SettingPageState(open(SettingPage, {}));
  page.initState();
  expect(page.cacheSize).toBe('0.00M');
  await wait(0);
  expect(page.cacheSize).toBe('1.50K');
  vi.mocked(temporaryFiles.clear).mockResolvedValueOnce(false);
  vi.mocked(temporaryFiles.size).mockResolvedValue(100);
  await page.clearCache();
  expect(page.cacheSize).toBe('100.00B');
  vi.mocked(temporaryFiles.clear).mockResolvedValueOnce(true);
  await page.clearCache();
  expect(page.cacheSize).toBe('0.00M');
  expect(told()).toEqual(['清除缓存失败', '清除缓存成功']);
});

test.each([
  [0, '0.00B'],
  [1024, '1024.00B'],
  [5 * 1024 ** 2, '5.00M'],
  [2048 * 1024 ** 3, '2048.00G'],
])('%i bytes are %s', (bytes, text) => expect(formatSize(bytes)).toBe(text));

test.each([
  [2, UpdateDialog, []],
  [1, SettingPage, ['当前已是最新版本~']],
  [undefined, SettingPage, ['当前已是最新版本~']],
])('release %s', async (version, shown, messages) => {
  device.takeRelease(1);
  const page = new SettingPageState(open(SettingPage, {}));
  backendAnswers({ 'GET config': version ? { version: { version } } : {} });
  await Promise.all([page.checkVersion(), wait()]);
  expect([openPages().at(-1), told()]).toEqual([shown, messages]);
});

test('a session that the backend has ended is over, and asks for one sign-in', async () => {
  const end = UserInfoUtil.watch();
  backendAnswers({ 'GET user': [401, {}] });
  HotEventBusUtils.fire(new OnRefreshLoginStatusEvent(true, false));
  await wait();
  expect([signedIn.user !== null, openPages()]).toEqual([false, [Elsewhere, LoginPage]]);
  // The first refusals might be a mistake. Whatever is only read is then asked for once more, as by a guest.
  const refused = Array<string>(4).fill('GET user');
  const requests = ['GET dailyTask', ...refused, 'GET user/logout', 'GET user'];
  expect(asked.map(({ request }) => request)).toEqual(requests);
  end();
});
