// The time as screens show it. It goes on by itself while somebody looks.
import { computed, createAtom } from 'mobx';

const BEAT = 5000;
let timer: ReturnType<typeof setInterval>;
const beat = createAtom(
  'beat',
  () => (timer = setInterval(() => beat.reportChanged(), BEAT)),
  () => clearInterval(timer),
);

/** In milliseconds; whoever reads it while drawing is drawn again as time passes. */
export function passingTime(): number {
  beat.reportObserved();
  return Date.now();
}

const midnight = computed(() => new Date(passingTime()).setHours(0, 0, 0, 0) / 1000);

export const today = {
  /** When today began, in unix seconds. */
  get start(): number {
    return midnight.get();
  },
};
