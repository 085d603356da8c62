// @vitest-environment jsdom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { CellInputWidget } from './cell_input';
import { renderForTest } from '../render_for_test';

test('a complete code is reported once for each change that completes it', () => {
  const complete = vi.fn();
  const { find, place } = renderForTest(<CellInputWidget inputCompleteCallback={complete} />);
  const field = find('input');
  expect(document.activeElement).toBe(field);
  const type = (text: string) =>
    act(() => {
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(field, text);
      field.dispatchEvent(new Event('input', { bubbles: true }));
    });

  type('123');
  expect([place.textContent, complete.mock.calls]).toEqual(['123', []]);
  type('1234');
  type('12345');
  expect([place.textContent, complete.mock.calls]).toEqual(['1234', [['1234']]]);
  type('123');
  type('1239');
  expect(complete.mock.calls).toEqual([['1234'], ['1239']]);
  type('');
  type(' 567 890 ');
  expect([place.textContent, complete.mock.lastCall]).toEqual(['5678', ['5678']]);
});
