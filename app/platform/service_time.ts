// The time at the service, as far as its answers tell it: a phone's clock may be wrong.

/** How much the service's clock is ahead of the phone's, in milliseconds. */
let ahead = 0;
/** The same of the page's own clock, which nobody sets, but which may stand still while the phone sleeps. */
let aheadOfPage = -Infinity;

export const serviceTime = {
  /** Takes the header `Date` of an answer that has just come. */
  hear(date: string | null): void {
    const time = Date.parse(date ?? '');
    if (Number.isNaN(time)) return;
    ahead = time - Date.now();
    aheadOfPage = time - performance.now();
  },

  /** In unix seconds; never before the phone's own time. */
  now(): number {
    return Math.floor((Date.now() + Math.max(0, ahead)) / 1000);
  },

  /** What its clock shows now, in milliseconds. */
  present(): number {
    return serviceTime.at(Date.now());
  },

  /** The same also right after the phone's clock was set, but too early after a sleep. */
  steady(): number {
    return aheadOfPage + performance.now();
  },

  /** What the service's clock shows when the phone's shows `time`, in milliseconds. */
  at(time: number): number {
    return time + ahead;
  },
};
