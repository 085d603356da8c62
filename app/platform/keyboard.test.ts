// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { hideKeyboardWhenEmpty, leaveFieldsWithKeyboard, NO_KEYBOARD, watchKeyboard } from './keyboard';

test('a field keeps its keyboard when the phone pushes the page up, and leaves with it', () => {
  const page = window.innerHeight;
  const sight = Object.assign(new EventTarget(), { height: page, offsetTop: 0, scale: 1 });
  vi.stubGlobal('visualViewport', sight);
  const change = (height: number, offsetTop: number) => {
    Object.assign(sight, { height, offsetTop }).dispatchEvent(new Event('resize'));
  };
  const field = document.body.appendChild(document.createElement('input'));
  field.focus();
  let keyboard = NO_KEYBOARD;
  watchKeyboard((now) => (keyboard = now));
  leaveFieldsWithKeyboard();

  change(page - 300, 0);
  expect([keyboard, document.activeElement]).toEqual([{ height: 300, covers: 300 }, field]);
  change(page - 300, 300);
  expect([keyboard, document.activeElement]).toEqual([{ height: 300, covers: 0 }, field]);
  change(page, 0);
  expect([keyboard, document.activeElement]).toEqual([NO_KEYBOARD, document.body]);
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
