// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { reply } from './reply_for_test';
import { send } from './transport';
import { OrderInfo } from '../model/recharge';
import { wechat } from './wechat';

vi.mock('./transport');

vi.mock('./settings', () => ({
  settings: { wechatAppId: 'app', wechatAuthorizeUrl: '/authorize', wechatPayUrl: '/pay' },
}));
const { settings } = await import('./settings');

const token = { accessToken: 'token', openId: 'ann' };
const opened = { closed: false, focus: () => {} };
const openWindow = vi.spyOn(window, 'open');
const stateOf = (call: number) => new URL(String(openWindow.mock.calls[call][0])).searchParams.get('state');
const channel = new BroadcastChannel('wechat');

beforeEach(() => {
  openWindow.mockReset().mockReturnValue(opened as Window);
  vi.spyOn(document, 'hasFocus').mockReturnValue(true);
  opened.closed = false;
  vi.mocked(send).mockResolvedValue(reply(token));
});
afterEach(() => void vi.mocked(send).mockClear());

test('only the answer to this very try counts', async () => {
  const first = wechat.authorize();
  const second = wechat.authorize();
  expect(await first).toEqual({ ok: false, message: '' });
  channel.postMessage({ state: 'made up', code: 'of somebody else' });
  channel.postMessage({ state: stateOf(0), code: 'late' });
  channel.postMessage({ state: stateOf(1), code: 'right' });
  expect(await second).toEqual({ ok: true, value: token });
  expect(vi.mocked(send).mock.calls).toMatchObject([[{ body: '{"code":"right"}' }]]);
});

test.each([
  ['/connect/oauth2/authorize', 'snsapi_userinfo'],
  ['/connect/qrconnect', 'snsapi_login'],
])('the page %s is asked in the only form that it takes', (page, scope) => {
  const before = settings.wechatAuthorizeUrl;
  settings.wechatAuthorizeUrl = page;
  void wechat.authorize();
  settings.wechatAuthorizeUrl = before;
  const back = encodeURIComponent(`${location.origin}/wechat/return`);
  const asked = `${page}?appid=app&redirect_uri=${back}&response_type=code&scope=${scope}&state=${stateOf(0)}`;
  expect(String(openWindow.mock.calls[0][0])).toBe(`${location.origin}${asked}#wechat_redirect`);
});

test('a refusal and a closed window each say what happened', async () => {
  const refused = wechat.authorize();
  channel.postMessage({ state: stateOf(0), errStr: '用户拒绝授权' });
  expect(await refused).toEqual({ ok: false, message: '用户拒绝授权' });

  opened.closed = true;
  expect(await wechat.authorize()).toEqual({ ok: false, message: '已取消微信授权' });
  expect(send).not.toHaveBeenCalled();
});

test('a code that WeChat refuses ends the try', async () => {
  vi.mocked(send).mockResolvedValue(reply({ message: '微信授权失败' }, 400));
  const tried = wechat.authorize();
  channel.postMessage({ state: stateOf(0), code: 'expired' });
  expect(await tried).toEqual({ ok: false, message: '微信授权失败，请重试' });
});

describe('payments', () => {
  const order = (prepayId: string) => OrderInfo.create({ prepayId });
  const shown: string[] = [];
  const payWindow = () => ({
    closed: false,
    close: vi.fn(),
    focus: () => {},
    location: { replace: (url: URL) => shown.push(url.searchParams.get('prepayId') ?? '') },
  });
  beforeEach(() => {
    shown.length = 0;
    openWindow.mockImplementation(() => payWindow() as unknown as Window);
  });

  test('each hears only of its own order', async () => {
    const first = wechat.pay(async () => order('A'));
    await vi.waitFor(() => expect(shown).toEqual(['A']));
    const second = wechat.pay(async () => order('B'));
    expect(await first).toEqual({ errCode: null, isReplaced: true });
    await vi.waitFor(() => expect(shown).toEqual(['A', 'B']));
    channel.postMessage({ prepayId: 'A', errCode: '0' });
    channel.postMessage({ prepayId: 'B', errCode: '-2' });
    expect(await second).toEqual({ errCode: -2 });
  });

  test('an order that comes late stays out of the window of a newer one', async () => {
    let placeFirst: (order: OrderInfo) => void = () => {};
    const first = wechat.pay(() => new Promise((resolve) => (placeFirst = resolve)));
    void wechat.pay(async () => order('B'));
    placeFirst(order('A'));
    expect(await first).toEqual({ errCode: null, isReplaced: true });
    expect(shown).toEqual(['B']);
  });

  test('without an order the window closes', async () => {
    const opened = payWindow();
    openWindow.mockReturnValue(opened as unknown as Window);
    expect(await wechat.pay(async () => null)).toBeNull();
    expect(opened.close).toHaveBeenCalled();
  });
});
