import { expect, test } from 'vitest';
import { splitNumber } from './countries';

test.each([
  ['+86 137 0013 8000', { code: '86', rest: '13700138000' }],
  ['+8613700138000', { code: '86', rest: '13700138000' }],
  ['+1 242 555 1234', { code: '1', rest: '2425551234' }],
  ['+12425551234', { code: '1242', rest: '5551234' }],
  ['+999 12345678', null],
])('%s', (number, parts) => {
  expect(splitNumber(number)).toEqual(parts);
});
