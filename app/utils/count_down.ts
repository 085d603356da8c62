// Counts seconds down to 0. It goes by the clock: timers stand still while the user is in another app.
import type { Lifetime } from '../eventbus/lifetime';

/** `tell` hears at once, and then each second, how many are left. Returns what ends it. */
export function countDown(life: Lifetime, seconds: number, tell: (left: number) => void): () => void {
  const start = Date.now();
  const end = life.every(1000, () => {
    const left = Math.max(0, seconds - Math.round((Date.now() - start) / 1000));
    if (left === 0) end();
    tell(left);
  });
  tell(seconds);
  return end;
}
