// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { hideKeyboardWhenEmpty, leaveFieldsWithKeyboard, watchKeyboard } from './keyboard';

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

test.each([
  ['keeps its keyboard while WebKit puts a word in the place of its draft', 'deleteCompositionText', true],
  ['is left once it is empty', 'deleteContentBackward', false],
])('a search field %s', (_name, inputType, stays) => {
  vi.useFakeTimers();
  const field = document.body.appendChild(document.createElement('input'));
  field.addEventListener('input', (nativeEvent) =>
    hideKeyboardWhenEmpty({ currentTarget: field, nativeEvent }),
  );
  field.focus();
  for (const [value, type] of [
    ['u65b0', 'insertCompositionText'],
    ['', inputType],
  ]) {
    field.value = value;
    field.dispatchEvent(new InputEvent('input', { inputType: type }));
    vi.advanceTimersByTime(200);
  }
  vi.advanceTimersByTime(1000);
  expect(document.activeElement === field).toBe(stays);
  vi.useRealTimers();
});
