// The time at the service, as far as its answers tell it: a phone's clock may be behind.

let ahead = 0;

export const serviceTime = {
  /** Takes the header `Date` of an answer that has just come. */
  hear(date: string | null): void {
    const time = Date.parse(date ?? '');
    if (!Number.isNaN(time)) ahead = Math.max(0, time - Date.now());
  },

  /** In unix seconds; never before the phone's own time. */
  now(): number {
    return Math.floor((Date.now() + ahead) / 1000);
  },
};
