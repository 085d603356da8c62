// Dates, durations and relative times as texts. Times are unix seconds, shown in the phone's time zone.
import { serviceTime } from '../platform/service_time';

const WEEKDAYS = ['日', '一', '二', '三', '四', '五', '六'];

const pad = (value: number) => String(value).padStart(2, '0');

const patternParts: Record<string, (date: Date) => string> = {
  yyyy: (date) => String(date.getFullYear()).padStart(4, '0'),
  MM: (date) => pad(date.getMonth() + 1),
  dd: (date) => pad(date.getDate()),
  HH: (date) => pad(date.getHours()),
  hh: (date) => pad(date.getHours() % 12 || 12),
  mm: (date) => pad(date.getMinutes()),
  ss: (date) => pad(date.getSeconds()),
  EEEE: (date) => `星期${WEEKDAYS[date.getDay()]}`,
  EEE: (date) => `周${WEEKDAYS[date.getDay()]}`,
};

/** Fills a date pattern; letters other than those above are copied. */
export function formatDate(pattern: string, date: Date): string {
  return pattern.replace(/yyyy|MM|dd|HH|hh|mm|ss|EEEE|EEE/g, (part) => patternParts[part]!(date));
}

export function fromUnix(time: number): Date {
  return new Date(time * 1000);
}

function dayFromToday(date: Date): number {
  const now = new Date(serviceTime.present());
  // Counted in UTC, where every day has 24 hours.
  const dayNumber = (day: Date) => Date.UTC(day.getFullYear(), day.getMonth(), day.getDate()) / 86_400_000;
  return dayNumber(date) - dayNumber(now);
}

function clock(length: number, hoursPrefix: (hours: number) => string): string {
  const seconds = Math.max(0, Math.floor(length));
  return `${hoursPrefix(Math.floor(seconds / 3600))}${pad(Math.floor(seconds / 60) % 60)}:${pad(seconds % 60)}`;
}

export const DateUtil = {
  getFormartData(pattern: string, time: number): string {
    return formatDate(pattern, fromUnix(time));
  },

  /** "01:05", from one hour on "01:02:05". */
  durationTransform(length: number): string {
    return clock(length, (hours) => (hours > 0 ? `${pad(hours)}:` : ''));
  },

  /** Always with hours: "00:01:05". */
  durationTransform2(length: number): string {
    return clock(length, (hours) => `${pad(hours)}:`);
  },

  /** Relative from yesterday to tomorrow, else in the pattern. */
  getAboutDate(pattern: string, time: number): string {
    const date = fromUnix(time);
    switch (dayFromToday(date)) {
      case -1:
        return formatDate('昨天 HH:mm', date);
      case 0:
        return sinceText(serviceTime.present() - date.getTime());
      case 1:
        return formatDate('明日 HH:mm', date);
      default:
        return formatDate(pattern, date);
    }
  },

  getFormatTime3(time: number): string {
    return formatDate('yyyy-MM-dd HH:mm', fromUnix(time));
  },
};

function sinceText(milliseconds: number): string {
  const direction = milliseconds < 0 ? '后' : '前';
  const minutes = Math.floor(Math.abs(milliseconds) / 60_000);
  if (minutes === 0) return '刚刚';
  return minutes < 60 ? `${minutes}分钟${direction}` : `${Math.floor(minutes / 60)}小时${direction}`;
}
