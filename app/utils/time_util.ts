// Dates, weekdays and clock times of the match centre. Times are unix seconds.
import { serviceTime } from '../platform/service_time';
import { formatDate, fromUnix } from './date_util';

const DAY = 86_400_000;

/** Matches that lie a day or more in the past carry no date. */
function unlessOver(pattern: string, time: number): string {
  const date = fromUnix(time);
  return serviceTime.present() - date.getTime() >= DAY ? '' : formatDate(pattern, date);
}

export const TimeUtil = {
  getMonthDay: (date: Date) => formatDate('MM-dd', date),
  getWeek: (date: Date) => formatDate('EEE', date),
  getHourMinutes: (time: number) => formatDate('HH:mm', fromUnix(time)),
  formatUnix: (time: number) => unlessOver('MM-dd HH:mm', time),
  formatUnixWeek: (time: number) => unlessOver('MM月dd日 EEEE', time),
};
