// Counts, prices, phone numbers, dates and durations as texts.
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { serviceTime } from '../platform/service_time';
import { CheckUtil } from './check_util';
import { DateUtil } from './date_util';
import { isolated } from './isolated';
import { formatPrice, formatReal } from './number_util';
import { passingTime } from './passing_time';
import { SubStringUtil } from './sub_string_util';
import { TimeUtil } from './time_util';

const NOW = '2024-05-03T10:00:00';
const at = (local: string) => Date.parse(`${local}+08:00`) / 1000;

beforeEach(() => {
  vi.useFakeTimers({ now: at(NOW) * 1000 });
  serviceTime.hear(new Date().toUTCString());
});
afterEach(() => {
  vi.useRealTimers();
});

test.each([
  [null, '0'],
  [9999, '9999'],
  [10999, '1.0w'],
  [19999, '1.9w'],
  [123456, '12.3w'],
  [100_000_000, '10000.0w'],
  [-20000, '-20000'],
])('count %s', (count, shown) => expect(SubStringUtil.formatSubString(count)).toBe(shown));

test('reals and prices show a decimal', () => {
  expect([formatReal(2), formatReal(2.25), formatPrice(600), formatPrice(1)]).toEqual([
    '2.0',
    '2.25',
    '6.0',
    '0.01',
  ]);
});

test.each([
  ['13800000000', 86, true],
  ['17800000000', '86', true],
  ['17900000000', '86', false],
  ['12800000000', '86', false],
  ['1380000000', '86', false],
  ['138000000000', '86', false],
  ['+8613800000000', '86', false],
  ['', '852', true],
])('phone %s in area %s', (phone, area, legal) => expect(CheckUtil.isPhoneLegal(phone, area)).toBe(legal));

test.each([
  [0, '00:00', '00:00:00'],
  [65, '01:05', '00:01:05'],
  [3600, '01:00:00', '01:00:00'],
  [360_000, '100:00:00', '100:00:00'],
])('duration %i', (length, short, long) => {
  expect([DateUtil.durationTransform(length), DateUtil.durationTransform2(length)]).toEqual([short, long]);
});

test.each([
  ['2024-05-03T09:59:30', '刚刚'],
  ['2024-05-03T10:00:30', '刚刚'],
  ['2024-05-03T09:01:00', '59分钟前'],
  ['2024-05-03T11:01:00', '1小时后'],
  ['2024-05-03T00:00:00', '10小时前'],
  ['2024-05-02T23:59:00', '昨天 23:59'],
  ['2024-05-04T00:00:00', '明日 00:00'],
  ['2024-05-05T08:05:00', '2024-05-05 08:05'],
])('relative time of %s', (local, shown) => {
  expect(DateUtil.getAboutDate('yyyy-MM-dd HH:mm', at(local))).toBe(shown);
});

test.each([-5, 5])('a phone whose clock is %i hours off reads the same', (hours) => {
  const now = new Date();
  vi.setSystemTime(now.getTime() + hours * 3600_000);
  serviceTime.hear(now.toUTCString());
  expect(passingTime()).toBe(now.getTime());
  expect(DateUtil.getAboutDate('', at('2024-05-03T09:01:00'))).toBe('59分钟前');
  expect(DateUtil.getAboutDate('', at('2024-05-02T23:59:00'))).toBe('昨天 23:59');
  expect(TimeUtil.formatUnix(at('2024-05-02T10:01:00'))).toBe('05-02 10:01');
  expect(TimeUtil.formatUnix(at('2024-05-02T10:00:00'))).toBe('');
});

test('dates and clock times', () => {
  const time = at('2024-05-03T07:05:00');
  expect(DateUtil.getFormatTime3(at('2024-05-03T15:40:00'))).toBe('2024-05-03 15:40');
  expect(TimeUtil.getHourMinutes(time)).toBe('07:05');
  expect(TimeUtil.formatUnixWeek(time)).toBe('05月03日 星期五');
  expect([TimeUtil.getMonthDay(new Date()), TimeUtil.getWeek(new Date())]).toEqual(['05-03', '周五']);
});

test('matches that lie a day back carry no date', () => {
  expect(TimeUtil.formatUnix(at('2024-05-02T10:01:00'))).toBe('05-02 10:01');
  expect(TimeUtil.formatUnix(at('2024-05-02T10:00:00'))).toBe('');
  expect(TimeUtil.formatUnix(at('2024-06-01T20:30:00'))).toBe('06-01 20:30');
});

test.each([
  [null, ''],
  ['看台小张👨‍👩‍👧 gjp', '看台小张👨‍👩‍👧 gjp'],
  ['أحمد 7', '\u2068أحمد 7\u2069'],
  ['\u202e我是0号', '\u2068\u202e我是0号\u2069'],
  // It would let itself out.
  ['\u2069\u202e我', '\u2068\u202e我\u2069'],
])('the name %j in a line', (name, shown) => expect(isolated(name)).toBe(shown));
