import { expect, test } from 'vitest';
import { formatDate } from '../../utils/date_util';
import { MyDate } from './date_picker';

test.each([
  ['2024-01-31 08:30', 2024, 1, '2024-02-29 08:30'],
  ['2024-02-29 08:30', 2023, 1, '2023-02-28 08:30'],
  ['2024-03-31 08:30', 2024, 3, '2024-04-30 08:30'],
  ['2024-03-15 08:30', 2020, 11, '2020-12-15 08:30'],
])('%s moved to year %i, month index %i is %s', (from, year, month, expected) => {
  const moved = MyDate.inMonth(new Date(from), year, month);
  expect(formatDate('yyyy-MM-dd HH:mm', moved)).toBe(expected);
});
