// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { OnRefreshShareEvent } from '../../eventbus/events';
import { reply } from '../../platform/reply_for_test';
import { sharing } from '../../platform/sharing';
import { send } from '../../platform/transport';
import { pageStack, showSheet } from '../../routers/page_stack';
import { toasts } from '../../utils/toast_util';
import { shareToWechat, shareToWeibo } from './share';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');
vi.mock('../../platform/sharing', () => ({ sharing: { toWechat: vi.fn(), toWeibo: vi.fn() } }));

const shared = { text: 't', title: 'T', url: 'u', cover: '', targetId: '7', type: 'competition' };
const told: string[] = [];
HotEventBusUtils.on(OnRefreshShareEvent, ({ type, targetId }) => told.push(`${type} ${targetId}`));
let sheet: ReturnType<typeof showSheet>;

beforeEach(() => {
  sheet = showSheet(() => null, {});
  vi.mocked(send).mockReset().mockResolvedValue(reply('1'));
});
afterEach(() => {
  told.length = 0;
  toasts.hide();
  pageStack.entries.clear();
});

const sent = () => vi.mocked(send).mock.calls.map(([{ url, body }]) => [url, JSON.parse(String(body))]);

test.each([
  ['opened', 'chat', 1, ''],
  ['opened', 'moments', 2, ''],
  ['copied', 'chat', 1, '链接已复制，请到微信粘贴'],
  ['failed', 'chat', 0, '分享失败'],
] as const)('WeChat %s for %s', async (outcome, to, mode, message) => {
  vi.mocked(sharing.toWechat).mockResolvedValue(outcome);
  await shareToWechat(sheet, shared, to);
  expect(sent()).toEqual(mode ? [['/api/share?type=competition', { targetId: '7', mode }]] : []);
  expect([told, toasts.message, sheet.isClosing]).toEqual([mode ? ['competition 7'] : [], message, true]);
});

test.each([
  ['shared', [5], '分享成功'],
  ['unknown', [5], ''],
  ['failed', [], '分享失败'],
] as const)('Weibo %s', async (outcome, modes, message) => {
  vi.mocked(sharing.toWeibo).mockResolvedValue(outcome);
  await shareToWeibo(sheet, shared);
  expect(sent().map(([, { mode }]) => mode)).toEqual(modes);
  expect([toasts.message, sheet.isClosing]).toEqual([message, true]);
});

test.each([[reply('0')], [reply({ message: 'x' }, 400)], [null]])(
  'a share that the backend does not count is not announced',
  async (answer) => {
    vi.mocked(sharing.toWechat).mockResolvedValue('opened');
    vi.mocked(send).mockResolvedValue(answer);
    await shareToWechat(sheet, shared, 'chat');
    expect([told, toasts.message, sheet.isClosing]).toEqual([[], '', true]);
  },
);
