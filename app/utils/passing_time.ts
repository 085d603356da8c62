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

const DAY = 86_400;
const CHINA_AHEAD = 8 * 3600;
const chinaMidnight = computed(
  () => Math.floor((passingTime() / 1000 + CHINA_AHEAD) / DAY) * DAY - CHINA_AHEAD,
);

export const today = {
  /** When today began, in unix seconds; the service says which day it is. */
  get start(): number {
    return midnight.get();
  },
  /** The same in China, whose days are those of the tasks, wherever the phone is. */
  get startInChina(): number {
    return chinaMidnight.get();
  },
};
