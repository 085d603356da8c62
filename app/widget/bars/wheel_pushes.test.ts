import { expect, test } from 'vitest';
import { WheelPushes } from './wheel_pushes';

type Move = [at: number, move: number];

/** What a touchpad tells: faster for 0.1 s, then slower for more than a second, unless it is pushed again. */
function glides(...pushes: Move[]): Move[] {
  return pushes.flatMap(([begin, peak], nth) => {
    const end = pushes[nth + 1]?.[0] ?? begin + 1300;
    const times = Array.from({ length: (end - begin) / 16 }, (_, each) => each * 16);
    return times.map((time): Move => {
      const part = time < 100 ? time / 100 : Math.exp((100 - time) / 325);
      return [begin + time, peak * part];
    });
  });
}

test.each<[string, Move[], number]>([
  ['one push', glides([0, 90]), 1],
  ['a weak one', glides([0, 15]), 1],
  ['three, each while the one before still glides', glides([0, 90], [700, 90], [1400, 60]), 3],
  ['on, and back again', glides([0, 90], [600, -90]), 2],
  ['two moves told as one', glides([0, 90]).map(([at, move], nth) => [at, nth === 40 ? 2 * move : move]), 1],
  ['a wheel that is turned notch by notch', [0, 300, 600].map((at) => [at, 120]), 3],
  ['a wheel that is spun', [0, 60, 120, 180].map((at) => [at, 120]), 1],
  ['fingers that rest', [0, 500, 900].map((at) => [at, 1]), 0],
])('%s', (_, moves, turns) => {
  const pushes = new WheelPushes();
  expect(moves.filter(([at, move]) => pushes.isNew(move, at))).toHaveLength(turns);
});
