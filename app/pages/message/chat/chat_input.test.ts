// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { SpUtil } from '../../../platform/sp_util';
import { ChatInput } from './chat_input';

beforeEach(async () => {
  vi.useFakeTimers();
  await SpUtil.getInstance();
});
afterEach(() => void vi.useRealTimers());

test('the second tap of two on "send" opens nothing, a later one does, also when the clock was set back', () => {
  const actions = { sendMessage: () => true, scrollToEnd() {}, pickPicture() {}, pickVideo() {}, shoot() {} };
  const input = new ChatInput({ isGroup: false, id: 'bob' }, actions);
  input.type('在吗');
  input.send();
  input.togglePanel('media');
  expect(input.panel).toBeNull();
  vi.advanceTimersByTime(500);
  vi.setSystemTime(Date.now() - 86_400_000);
  input.togglePanel('media');
  expect(input.panel).toBe('media');
});
