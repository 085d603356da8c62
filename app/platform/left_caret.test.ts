// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { removeLeftCaret } from './left_caret';

test('a field that is left takes its cursor along, one that is typed in keeps it', async () => {
  removeLeftCaret();
  const [first, second] = ['first', 'second'].map((id) =>
    Object.assign(document.body.appendChild(document.createElement('input')), { id }),
  );
  const cursor = () => getSelection()?.rangeCount;
  first.focus();
  getSelection()?.collapse(document.body, 0);

  second.focus();
  await new Promise((resolve) => setTimeout(resolve, 5));
  expect(cursor()).toBe(1);
  second.blur();
  await vi.waitFor(() => expect(cursor()).toBe(0));
});
