// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { reply } from '../../platform/reply_for_test';
import { send } from '../../platform/transport';
import { showSheet } from '../../routers/page_stack';
import { toasts } from '../../utils/toast_util';
import { sendReport } from './report';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

test('a report closes its sheet once it has arrived', async () => {
  const sheet = showSheet(() => null, {});
  const reported = { type: 'newsReply', selectId: '1', anchorId: '2' };
  vi.mocked(send)
    .mockResolvedValueOnce(reply({ message: '请先登录' }, 400))
    .mockResolvedValueOnce(reply('ok'));
  await sendReport(sheet, '其他内容', reported);
  expect([toasts.message, sheet.isClosing]).toEqual(['请先登录', false]);
  await sendReport(sheet, '其他内容', reported);
  expect([toasts.message, sheet.isClosing]).toEqual(['举报成功', true]);
  expect(vi.mocked(send).mock.lastCall?.[0]).toMatchObject({
    url: '/api/report?type=newsReply',
    body: JSON.stringify({ reason: '其他内容', remark: 'app端提交', selectId: '1', anchorId: '2' }),
  });
});
