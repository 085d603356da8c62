import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  CustomRoute,
  CustomScaleRoute,
  type PageEntry,
  PageStack,
  type Route,
  TRANSITION,
} from './page_stack';

const Nothing = () => null;
const page = () => CustomRoute(Nothing, {});
const gallery = () => CustomScaleRoute(Nothing, {});
const dialog = (): Route => ({ ...page(), isOpaque: false, transition: 'dialog' });

let stack: PageStack;
beforeEach(() => {
  vi.useFakeTimers();
  stack = new PageStack();
});
afterEach(() => void vi.useRealTimers());

const remaining = () => {
  vi.advanceTimersByTime(TRANSITION);
  return [...stack.entries];
};

test('closing an entry leaves what lies above it, and closing it twice leaves the one below', async () => {
  const home = stack.push(page());
  const confirmation = stack.push(dialog());
  const opened = stack.push(page());
  confirmation.close();
  confirmation.close();
  expect(remaining()).toEqual([home, opened]);
  await confirmation.closed;
  opened.close();
  opened.close();
  expect([opened.isClosing, stack.top]).toEqual([true, home]);
  expect(remaining()).toEqual([home]);
});

test('Back closes one entry after the other, then leaves the last to the app', () => {
  const home = stack.push(page());
  stack.push(page());
  stack.push(dialog());
  expect([stack.back(), stack.back(), stack.back()]).toEqual([true, true, false]);
  expect(remaining()).toEqual([home]);
});

test('an entry may take Back for itself', () => {
  stack.push(page());
  const editor = stack.push(page());
  editor.onBack = vi.fn().mockReturnValueOnce(true).mockReturnValueOnce(false);
  stack.back();
  expect(editor.isClosing).toBe(false);
  stack.back();
  expect(editor.isClosing).toBe(true);
});

test('only an opaque page covers; it hides what is below once it has come in, and shows it when it leaves', () => {
  const home = stack.push(page());
  stack.push(dialog());
  const seen = (entry: PageEntry) => [entry.isCovered, entry.isHidden];
  vi.advanceTimersByTime(TRANSITION);
  expect(seen(home)).toEqual([false, false]);
  const above = stack.push(page());
  expect(seen(home)).toEqual([true, false]);
  vi.advanceTimersByTime(TRANSITION);
  expect(seen(home)).toEqual([true, true]);
  above.close();
  expect(seen(home)).toEqual([false, false]);
});

test('back to the main screen, over all that lies on it', () => {
  const home = stack.push(page());
  stack.popToMain();
  for (const opened of [page, gallery, dialog]) stack.push(opened());
  stack.popToMain();
  expect(stack.top).toBe(home);
  vi.advanceTimersByTime(TRANSITION);
  expect(remaining()).toEqual([home]);
});

test('a replaced page goes at once, wherever it lies', () => {
  const splash = stack.push(page());
  const notice = stack.push(page());
  const index = stack.replace(splash, page());
  expect([...stack.entries]).toEqual([notice, index]);
});

test('a tap that was made before or while something closed is still meant for it', () => {
  const [, opened] = [stack.push(page()), stack.push(page())];
  vi.advanceTimersByTime(1000);
  const before = performance.now() - 80;
  opened.close();
  vi.advanceTimersByTime(5 * TRANSITION);
  expect(stack.isLeaving).toBe(false);
  expect([before, before + 100, performance.now()].map(stack.wasLeavingAt)).toEqual([true, true, false]);
});
