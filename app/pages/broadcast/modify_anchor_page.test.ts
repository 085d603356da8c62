// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { DioManager } from '../../http/dio_manager';
import { ServiceUrl } from '../../http/service_url';
import { PageStack, PopRoute } from '../../routers/page_stack';
import { ModifyAnchorState } from './modify_anchor_page';

test('a notice of a room stays one paragraph with its links; what was refused stays to be tried again', async () => {
  let isRefused = true;
  const put = vi.spyOn(DioManager.prototype, 'put').mockImplementation(() => ({
    settled: Promise.resolve(isRefused ? { ok: false, message: '不行' } : { ok: true, text: null }),
  }));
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
  expect([callback.mock.calls.length, page.isClosing, state.text]).toEqual([
    0,
    false,
    '<p>欢迎</p><a href="x.y?a&amp;b" target="_self">x.y?a&amp;b</a>',
  ]);
  isRefused = false;
  await state.save();
  const notice = '<p>欢迎<a href="x.y?a&amp;b" target="_self">x.y?a&amp;b</a></p>';
  expect(put).toHaveBeenLastCalledWith(ServiceUrl.DO_ROOM_NOTICE, { id: '1', notice, noticeState: true });
  expect([callback.mock.calls, page.isClosing]).toEqual([[[notice]], true]);
});
