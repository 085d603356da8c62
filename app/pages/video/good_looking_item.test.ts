// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { displayHeight } from './good_looking_item';

test.each([
  ['wide', 1600, 900, 211],
  ['very wide', 2000, 500, 210],
  ['upright', 720, 1280, 445],
  ['without a size', 0, 0, 210],
])('the place of a video that is %s', (_, videoWidth, videoHeight, height) => {
  expect(displayHeight({ videoWidth, videoHeight }, { width: 375, height: 667 })).toBe(height);
});
