// The time, as the service counts and tells it.
export const unixNow = () => Math.floor(Date.now() / 1000);

/** As clocks in China show it: "2025-06-01T20:45:00.000Z". */
export const chinaTime = (time: number) => new Date((time + 8 * 3600) * 1000).toISOString();

/** The midnight before, where the service stands. */
export const startOfDay = (time: number) => new Date(time * 1000).setHours(0, 0, 0, 0) / 1000;

export const startOfMonth = (time: number) => {
  const date = new Date(startOfDay(time) * 1000);
  return date.setDate(1) / 1000;
};
