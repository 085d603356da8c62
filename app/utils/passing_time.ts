// The time as screens show it. It goes on by itself while somebody looks.
import { computed, createAtom } from 'mobx';
import { serviceTime } from '../platform/service_time';

const BEAT = 5000;
let timer: ReturnType<typeof setInterval>;
const beat = createAtom(
  'beat',
  () => (timer = setInterval(() => beat.reportChanged(), BEAT)),
  () => clearInterval(timer),
);

/** In milliseconds, by the service's clock; whoever reads it while drawing is drawn again as time passes. */
export function passingTime(): number {
  beat.reportObserved();
  return serviceTime.present();
}

const midnight = computed(() => new Date(passingTime()).setHours(0, 0, 0, 0) / 1000);

export const today = {
  /** When today began, in unix seconds; the service says which day it is. */
  get start(): number {
    return midnight.get();
  },
};
