// The time, as the service counts and tells it.
export const unixNow = () => Math.floor(Date.now() / 1000);

const AHEAD = 8 * 3600;

/** As clocks in China show it: "2025-06-01T20:45:00.000Z". */
export const chinaTime = (time: number) => new Date((time + AHEAD) * 1000).toISOString();

const DAY = 86_400;

/** The midnight before, in China. */
export const startOfDay = (time: number) => Math.floor((time + AHEAD) / DAY) * DAY - AHEAD;

/** The date in China. */
export function dateOf(time: number) {
  const date = new Date((time + AHEAD) * 1000);
  return { year: date.getUTCFullYear(), month: date.getUTCMonth() + 1, day: date.getUTCDate() };
}

export const startOfMonth = (time: number) => startOfDay(time) - (dateOf(time).day - 1) * DAY;
