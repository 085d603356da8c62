// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { send } from './transport';
import { wechat } from './wechat';

vi.mock('./transport');

const token = { accessToken: 'token', openId: 'ann' };
const opened = { closed: false };
const openWindow = vi.spyOn(window, 'open');
const stateOf = (call: number) => new URL(String(openWindow.mock.calls[call][0])).searchParams.get('state');
const channel = new BroadcastChannel('wechat');

beforeEach(() => {
  openWindow.mockReset().mockReturnValue(opened as Window);
  vi.spyOn(document, 'hasFocus').mockReturnValue(true);
  opened.closed = false;
  vi.mocked(send).mockResolvedValue({
    status: 200,
    contentType: 'application/json',
    body: new Response(JSON.stringify(token)) as unknown as Blob,
  });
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

test('a refusal, a closed and a blocked window each say what happened', async () => {
  const refused = wechat.authorize();
  channel.postMessage({ state: stateOf(0), errStr: '用户拒绝授权' });
  expect(await refused).toEqual({ ok: false, message: '用户拒绝授权' });

  opened.closed = true;
  expect(await wechat.authorize()).toEqual({ ok: false, message: '已取消微信授权' });

  openWindow.mockReturnValue(null);
  expect(await wechat.authorize()).toEqual({ ok: false, message: '浏览器拦截了微信授权窗口' });
  expect(send).not.toHaveBeenCalled();
});

test('a code that WeChat refuses ends the try', async () => {
  const refused = new Response('{"message":"微信授权失败"}') as unknown as Blob;
  vi.mocked(send).mockResolvedValue({ status: 400, contentType: 'application/json', body: refused });
  const tried = wechat.authorize();
  channel.postMessage({ state: stateOf(0), code: 'expired' });
  expect(await tried).toEqual({ ok: false, message: '微信授权失败，请重试' });
});
