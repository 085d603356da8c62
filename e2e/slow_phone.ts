// The processor of a cheap phone, for the browser to play it: so that benchmarks mean the same on every machine.

/** Milliseconds in which such a phone does the work below. */
const ON_PHONE = 420;
const TRIES = 5;

/** How many times slower than this machine it is; 1 where the machine itself is no quicker. */
export const SLOWDOWN = Math.max(
  1,
  Math.round((10 * ON_PHONE) / Math.min(...Array.from({ length: TRIES }, work))) / 10,
);

/** Gives the processor's own time, in which the waits for other programs don't count. */
function work(): number {
  const start = process.cpuUsage();
  let sum = 0;
  for (let step = 0; step < 3e7; step++) sum = (sum + step * 7) % 1_000_003;
  const { user, system } = process.cpuUsage(start);
  // Without a use of the sum, none of it might be done.
  return sum < 0 ? NaN : (user + system) / 1000;
}

/** Of several waits, so that one that something else has made longer doesn't count. */
export const middle = (waits: number[]) => waits.toSorted((a, b) => a - b)[waits.length >> 1] ?? Infinity;
