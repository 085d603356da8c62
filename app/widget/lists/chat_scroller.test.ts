import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { VListHandle } from 'virtua';
import { ChatScroller } from './chat_scroller';

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('requestAnimationFrame', () => 1);
  vi.stubGlobal('cancelAnimationFrame', () => {});
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/** At the end of a list of 1000 pixels. */
function open() {
  const view = { scrollSize: 1000, viewportSize: 400, scrollOffset: 600 };
  const scroller = new ChatScroller();
  const scrollBy = vi.fn();
  // Only what the scroller reads.
  scroller.list = Object.assign(view, { scrollBy }) as unknown as VListHandle;
  scroller.scrolled();
  return { view, scroller, scrollBy };
}

test.each(['follow', 'resized'] as const)(
  'a list at its end stays there when its view grows and shrinks: %s',
  (tell) => {
    const { view, scroller, scrollBy } = open();
    view.scrollOffset = 300;
    scroller.scrolled();
    view.viewportSize = 700;
    scroller[tell]();
    expect(scrollBy).not.toHaveBeenCalled();

    view.viewportSize = 600;
    scroller[tell]();
    expect(scrollBy).toHaveBeenCalled();
    scroller.stop();
  },
);

test.each([
  { what: 'was only touched, goes on to the newest line', follows: true },
  { what: 'was pulled back, stays', pulled: 250, follows: false },
  { what: 'was pushed, stays where it comes to rest', pulled: 50, pushed: 250, follows: false },
  { what: 'was pulled a little, stays if its end is far by then', pulled: 100, lines: 9, follows: false },
  { what: 'was pulled a little, goes on with the next line', pulled: 100, follows: true },
  { what: 'was left without a word, goes on', isUnheard: true, follows: true },
])('a list that $what', ({ pulled = 0, pushed = 0, lines = 1, isUnheard, follows }) => {
  const { view, scroller, scrollBy } = open();
  const move = (distance: number) => {
    for (let step = 0; step < 10 && distance > 0; step++) {
      view.scrollOffset -= distance / 10;
      scroller.scrolled();
      vi.advanceTimersByTime(100);
    }
    view.scrollSize += 20 * lines;
    scroller.follow();
  };
  scroller.hand.onTouchStart();
  move(pulled);
  vi.advanceTimersByTime(5000);
  if (!isUnheard) scroller.hand.onTouchEnd();
  move(pushed);
  expect(scrollBy).not.toHaveBeenCalled();
  vi.advanceTimersByTime(60_000);
  expect(scrollBy.mock.calls.length > 0).toBe(follows);
  scroller.stop();
});
