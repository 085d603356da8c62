import { expect, test } from 'vitest';
import { placeBubble } from './bubble';

const screen = { width: 375, height: 667 };

test.each([
  ['in the middle', { x: 180, y: 300 }, { left: 120, top: 300 }],
  ['at the left edge', { x: 10, y: 300 }, { left: 0, top: 300, arrowPosition: 8 }],
  ['near the left edge', { x: 40, y: 300 }, { left: 0, top: 300, arrowPosition: 35 }],
  ['at the right edge', { x: 370, y: 300 }, { left: 255, top: 300, arrowPosition: 102 }],
  ['below the screen', { x: 180, y: 660 }, { left: 120, top: 627 }],
  ['above the screen', { x: 180, y: -5 }, { left: 120, top: 0 }],
])('a menu %s stays on screen and points at its message', (_, at, expected) => {
  expect(placeBubble({ ...at, width: 120, height: 40 }, screen)).toEqual(expected);
});
