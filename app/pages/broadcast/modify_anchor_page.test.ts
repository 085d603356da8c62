// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { asked, backendAnswers } from '../../http/backend_for_test';
import { PageStack, PopRoute } from '../../routers/page_stack';
import { LOSES_CHANGES } from '../../widget/dialogs/use_leaving';
import { ModifyAnchorState } from './modify_anchor_page';
import { fromNotice, toNotice } from './notice_markup';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

test('a notice of a room stays one paragraph with its links; what was refused stays to be tried again', async () => {
  backendAnswers({ 'PUT room/notice': [400, { message: '不行' }] });
  const callback = vi.fn();
  const page = new PageStack().push(PopRoute(() => null, {}));
  const state = new ModifyAnchorState(page, {
    kind: 'roomNotice',
    content: '<p>欢迎</p>',
    id: '1',
    callback,
  });
  state.addLink('x.y?a&b');
  await state.save();
  expect([callback.mock.calls.length, page.isClosing, state.loss, state.text]).toEqual([
    0,
    false,
    LOSES_CHANGES,
    '欢迎<a href="x.y?a&amp;b" target="_self">x.y?a&amp;b</a>',
  ]);
  backendAnswers({});
  await state.save();
  const notice = '<p>欢迎<a href="x.y?a&amp;b" target="_self">x.y?a&amp;b</a></p>';
  expect(asked.at(-1)).toEqual({ request: 'PUT room/notice', body: { id: '1', notice, noticeState: true } });
  expect([callback.mock.calls, page.isClosing, state.loss]).toEqual([[[notice]], true, '']);
});

test.each([
  ['今晚 8 点\n2<3，心<3', '<p>今晚 8 点\n2&lt;3，心&lt;3</p>'],
  ['<NBA> a<b 且 c>d', '<p>&lt;NBA> a&lt;b 且 c>d</p>'],
  [
    '<b>八点</b><br>见<a href="https://x.y" target="_self">这里',
    '<p><b>八点</b><br>见<a href="https://x.y" target="_self">这里</p>',
  ],
  [
    `<font color=red>八点</font><a href='https://x.y'>这里</a> 1<2`,
    `<p><font color=red>八点</font><a href='https://x.y'>这里</a> 1&lt;2</p>`,
  ],
])('what is written as %j comes back as it was', (text, notice) => {
  expect(toNotice(text)).toBe(notice);
  expect(fromNotice(notice)).toBe(text);
});

test('paragraphs of another editor are lines here', () => {
  expect(fromNotice('<p>一</p>\n<p>二</p>')).toBe('一\n二');
});
