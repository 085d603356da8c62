// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest';
import {
  hasOwnKeys,
  hideKeyboardWhenEmpty,
  isKeyboardOpen,
  leaveFieldsWithKeyboard,
  NO_KEYBOARD,
  watchKeyboard,
} from './keyboard';

const page = window.innerHeight;

/** The answer changes how much of the page is in sight. */
function watchSight() {
  const sight = Object.assign(new EventTarget(), { width: window.innerWidth, height: page, offsetTop: 0 });
  vi.stubGlobal('visualViewport', sight);
  return (height: number, offsetTop = 0) => {
    Object.assign(sight, { height, offsetTop }).dispatchEvent(new Event('resize'));
  };
}

function haveMouse(userAgent: string, maxTouchPoints: number) {
  vi.stubGlobal('navigator', { userAgent, maxTouchPoints });
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
}

afterEach(() => void vi.unstubAllGlobals());

test('a field keeps its keyboard when the phone pushes the page up, and leaves with it', () => {
  const change = watchSight();
  const field = document.body.appendChild(document.createElement('input'));
  field.focus();
  let keyboard = NO_KEYBOARD;
  watchKeyboard((now) => (keyboard = now));
  leaveFieldsWithKeyboard();

  change(page - 300);
  expect([keyboard, document.activeElement]).toEqual([{ height: 300, covers: 300 }, field]);
  change(page - 300, 300);
  expect([keyboard, document.activeElement]).toEqual([{ height: 300, covers: 0 }, field]);
  change(page);
  expect([keyboard, document.activeElement]).toEqual([NO_KEYBOARD, document.body]);
});

test.each([
  ['Android', 768],
  ['iPhone', 384],
])('who has zoomed in on an %s sees the row to write in above the keyboard', (userAgent, innerHeight) => {
  vi.stubGlobal('navigator', { userAgent });
  vi.stubGlobal('innerHeight', innerHeight);
  vi.stubGlobal('innerWidth', innerHeight / 2);
  const sight = { scale: 2, width: 192, height: 234, offsetTop: 100 };
  vi.stubGlobal('visualViewport', Object.assign(new EventTarget(), sight));
  let keyboard = NO_KEYBOARD;
  watchKeyboard((now) => (keyboard = now));
  expect(keyboard.covers).toBe(768 - 234 - 100);
});

test('who goes on with the keys of a laptop after a tap keeps the cursor when its touch keyboard leaves', () => {
  const change = watchSight();
  haveMouse('Windows NT 10.0; Win64; x64', 10);
  const field = document.body.appendChild(document.createElement('input'));
  field.focus();
  leaveFieldsWithKeyboard();
  change(page - 300);
  change(page);
  expect(document.activeElement).toBe(field);
});

test.each([
  ['keeps its keyboard while WebKit puts a word in the place of its draft', 'deleteCompositionText', true, 5],
  ['is left once it is empty', 'deleteContentBackward', false, 5],
  ['keeps the cursor on a laptop', 'deleteContentBackward', true, 0],
])('a search field %s', (_name, inputType, stays, maxTouchPoints) => {
  vi.useFakeTimers();
  haveMouse('Linux', maxTouchPoints);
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

// Desktop pages are wider than a tablet; Chromium's sizes of them are rounded.
test.each([
  ['nobody types', [800, 1280], { width: 800, height: 1280 }, false],
  ['one has zoomed in', [800, 1280], { width: 615.4, height: 984.6 }, false],
  ['the tablet asks for desktop pages', [981, 2177], { width: 980, height: 2176.5 }, false],
  ['one types there', [981, 2177], { width: 980, height: 1500 }, true],
])('whether a keyboard is open when %s', (_name, [innerWidth, innerHeight], visualViewport, isOpen) => {
  vi.stubGlobal('innerWidth', innerWidth);
  vi.stubGlobal('innerHeight', innerHeight);
  vi.stubGlobal('visualViewport', visualViewport);
  expect(isKeyboardOpen()).toBe(isOpen);
});

test.each([
  ['a laptop has keys of its own', 'Macintosh; Intel Mac OS X 10_15_7', 0, true],
  ['so has one with a touch screen', 'Windows NT 10.0; Win64; x64', 10, true],
  ['a tablet with a mouse may have none', 'X11; Linux x86_64', 5, false],
])('%s', (_name, userAgent, maxTouchPoints, has) => {
  haveMouse(userAgent, maxTouchPoints);
  expect(hasOwnKeys()).toBe(has);
});
