// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { leaveFieldsWithKeyboard, watchKeyboard } from './keyboard';

test('a field keeps its keyboard when the phone pushes the page up, and leaves with it', () => {
  const page = window.innerHeight;
  const sight = Object.assign(new EventTarget(), { height: page, offsetTop: 0 });
  vi.stubGlobal('visualViewport', sight);
  const change = (height: number, offsetTop: number) => {
    Object.assign(sight, { height, offsetTop }).dispatchEvent(new Event('resize'));
  };
  const field = document.body.appendChild(document.createElement('input'));
  field.focus();
  let covered = 0;
  watchKeyboard((height) => (covered = height));
  leaveFieldsWithKeyboard();

  change(page - 300, 0);
  expect([covered, document.activeElement]).toEqual([300, field]);
  change(page - 300, 300);
  expect([covered, document.activeElement]).toEqual([0, field]);
  change(page, 0);
  expect(document.activeElement).toBe(document.body);
});
