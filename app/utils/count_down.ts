// Counts seconds down to 0. It goes by the clock: timers stand still while the user is in another app.
import type { Lifetime } from '../eventbus/lifetime';

/** `tell` hears at once, and then each second, how many are left. Returns what ends it. */
export function countDown(life: Lifetime, seconds: number, tell: (left: number) => void): () => void {
  let left = seconds;
  let over = Date.now() + seconds * 1000;
  const end = life.every(1000, () => {
    // After the clock was set back, it goes on from what was left.
    over = Math.min(over, Date.now() + left * 1000);
    left = Math.max(0, Math.round((over - Date.now()) / 1000));
    if (left === 0) end();
    tell(left);
  });
  tell(seconds);
  return end;
}
