import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { TapRow } from './double_tap_like_layer';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each([
  ['one tap', [0], 'once', 0],
  ['a double tap', [0, 200], 'again', 1],
  ['a triple tap, the third a second later', [0, 200, 1300], 'again again', 2],
  ['two slow taps', [0, 700], 'once once', 0],
])('%s', (_, times, expected, hearts) => {
  const done: string[] = [];
  const row = new TapRow(
    () => void done.push('once'),
    () => void done.push('again'),
  );
  let now = 0;
  for (const time of times) {
    vi.advanceTimersByTime(time - now);
    now = time;
    row.press();
    row.tap(10, 20);
  }
  vi.runAllTimers();
  expect([done.join(' '), row.hearts.length]).toEqual([expected, hearts]);
});
