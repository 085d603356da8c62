// Things that people on the covers play with and sit at.
import { plain, frameAlong, limb, ball, box, ring, frameAt, Body } from './world_bodies';
import { type Screen } from './world_rooms';
import { type Vec, type Rgb, add, times, dot, unit, paint } from './world_space';
/**
 * These are the twelve corners of an icosahedron: four sign pairs, each giving three turns of (0,
 * 1, 1.618). They mark the middles of a football's black patches. Unit length matters, because
 * `football` reads the dot product as the cosine of an angle.
 */
const corners: Vec[] = [-1, 1].flatMap((a) =>
  [-1.618, 1.618].flatMap((b): Vec[] => [unit([0, a, b]), unit([a, b, 0]), unit([b, 0, a])]),
);

export function football(centre: Vec, turn = 0.4, radius = 0.115): Body {
  const [white, black] = [paint('#F6F6F4'), paint('#1C2028')];
  // A point is black within about 22 degrees of a corner, as the cosine of that angle is 0.925.
  // Neighbouring corners are about 63 degrees apart, so the patches stay separate. Taking the unit
  // vector first makes the pattern independent of `radius`.
  const colour = (x: number, y: number, z: number) =>
    corners.some((corner) => dot(unit([x, y, z]), corner) > 0.925) ? black : white;
  const frame = frameAlong(centre, [Math.sin(turn), 1, 0.3], [Math.cos(turn * 2), 0, 1]);
  return new Body([ball(frame, [radius, radius, radius], { colour, shine: 0.35 })]);
}

export function basketball(centre: Vec, turn = 0.5): Body {
  const radius = 0.125;
  const [leather, seam] = [paint('#E8742A'), paint('#2A1710')];
  const colour = (x: number, y: number, z: number) => {
    const [a, b, c] = unit([x, y, z]);
    // Each entry is the distance to one seam on a ball of radius 1: two straight seams through the
    // middle, and a pair that bends outwards as `c` grows. At [0.55, 0.8, 0.24] the third is about
    // 0.55 - 0.52 - 0.007 = 0.023, under 0.045, so the point is seam.
    const lines = [Math.abs(a), Math.abs(b), Math.abs(Math.abs(a) - 0.52 - c * c * 0.12)];
    return Math.min(...lines) < 0.045 ? seam : leather;
  };
  const frame = frameAlong(centre, [Math.sin(turn), 1, 0.4], [Math.cos(turn * 2), 0, 1]);
  return new Body([ball(frame, [radius, radius, radius], { colour, shine: 0.25 })]);
}
export function goal(side: 1 | -1 = 1): Body {
  const white = plain([0.9, 0.9, 0.9], { shine: 0.4 });
  // The goal line lies 52.5 metres from the middle of the field, and `side` picks the end. The
  // posts at 3.66 either way leave the standard 7.32 metres between them.
  const x = 52.5 * side;
  return new Body([
    limb([x, 0, -3.66], [x, 2.44, -3.66], 0.06, 0.0601, white),
    limb([x, 0, 3.66], [x, 2.44, 3.66], 0.06, 0.0601, white),
    limb([x, 2.44, -3.66], [x, 2.44, 3.66], 0.06, 0.0601, white),
  ]);
}

/** The basket at one end of the hall, its hoop 3.05 metres up. */
export function basket(side: 1 | -1 = 1): Body {
  const [rim, pole, cord] = [
    plain(paint('#F0541E'), { shine: 0.5 }),
    plain(paint('#20242E')),
    plain([0.85, 0.85, 0.85]),
  ];
  // This is the middle of the hoop. The offsets below are multiplied by `side` too, so the board,
  // at 12.805, and the foot of the pole, at 15.025, lie beyond the hoop at both ends.
  const x = 12.425 * side;
  const sheet = {
    shine: 0.8,
    colour: (across: number, up: number): Rgb => {
      const frame = Math.abs(across) > 0.86 || Math.abs(up) > 0.49;
      const square =
        Math.abs(up + 0.2) < 0.24 &&
        Math.abs(across) < 0.3 &&
        !(Math.abs(up + 0.2) < 0.19 && Math.abs(across) < 0.25);
      return frame ? [0.85, 0.85, 0.88] : square ? paint('#F0541E') : [0.22, 0.26, 0.32];
    },
  };
  const strings = Array.from({ length: 10 }, (_, index) => {
    const turn = (index * Math.PI) / 5;
    const at = (radius: number, up: number, shift: number): Vec => [
      x + radius * Math.cos(turn + shift),
      up,
      radius * Math.sin(turn + shift),
    ];
    // Ten strings, 36 degrees apart, narrow from 0.225 to 0.13. Shifting the lower end by 0.5
    // radians slants them all the same way, so they do not cross.
    return limb(at(0.225, 3.04, 0), at(0.13, 2.62, 0.5), 0.008, 0.0081, cord);
  });
  return new Body(
    [
      box(frameAt([x + 0.38 * side, 3.4, 0], Math.PI / 2), [0.9, 0.53, 0.02], 0.01, sheet),
      ring(frameAt([x, 3.05, 0]), 0.23, 0.014, rim),
      limb([x + 0.36 * side, 3.05, 0], [x + 0.2 * side, 3.05, 0], 0.03, 0.02, rim),
      limb([x + 0.45 * side, 3.3, 0], [x + 2.2 * side, 2.2, 0], 0.07, 0.09, pole),
      limb([x + 2.2 * side, 2.2, 0], [x + 2.6 * side, 0, 0], 0.12, 0.16, pole),
      ...strings,
    ],
    0.001,
  );
}

/** A desk that curves towards the camera, with a line of light along its edge. */
export function desk(at: Vec, half: [number, number], top: string, light: string): Body {
  const [wood, glow] = [paint(top), paint(light)];
  const front = {
    shine: 0.6,
    // `up` counts from the middle of the box, which is 0.37 above `at`, so the strip of light runs
    // at 0.55. The factor 1.6 may push it past 1, which `Rgb` allows.
    colour: (_: number, up: number): Rgb => (Math.abs(up - 0.18) < 0.018 ? times(glow, 1.6) : wood),
  };
  const frame = frameAt(at);
  return new Body(
    [
      box({ ...frame, origin: add(at, [0, 0.37, 0]) }, [half[0] * 0.94, 0.37, half[1] * 0.8], 0.08, front),
      box(
        { ...frame, origin: add(at, [0, 0.76, 0]) },
        [half[0], 0.025, half[1]],
        0.02,
        plain(times(wood, 1.5), { shine: 0.8 }),
      ),
    ],
    0.001,
  );
}

/** A screen on a stand, seen from `heading`. */
export function monitor(at: Vec, heading: number, half: [number, number], show: Screen): Body {
  const frame = frameAt(at, heading);
  const black = plain([0.012, 0.012, 0.015], { shine: 0.6 });
  const picture = {
    glows: true,
    // Box places run from minus to plus the half size, while a `Screen` wants 0 to 1: the left
    // edge gives -0.5 + 0.5 = 0 and the right edge 1.
    colour: (across: number, up: number) =>
      times(show(across / half[0] / 2 + 0.5, up / half[1] / 2 + 0.5), 1.1),
  };
  // The case is centred on `at` with a half depth of 0.02. The thin picture plate is moved
  // forward, or it would be buried inside the case.
  const ahead = add(at, times(frame.forward, 0.022));
  return new Body(
    [
      box(frame, [half[0] + 0.02, half[1] + 0.02, 0.02], 0.01, black),
      box({ ...frame, origin: ahead }, [half[0], half[1], 0.003], 0.001, picture),
      limb(add(at, [0, -half[1], 0]), add(at, [0, -half[1] - 0.16, 0]), 0.025, 0.03, black),
    ],
    0.001,
  );
}

/** A cup on a foot, with two handles. */
export function trophy(at: Vec, size = 1): Body {
  const gold = plain(paint('#F2B33A'), { shine: 1 });
  const dark = plain(paint('#2A1A12'), { shine: 0.5 });
  const up = (height: number): Vec => add(at, [0, height * size, 0]);
  const frame = frameAt(up(0.37));
  // A ring in a plain frame lies flat, like the hoop in `basket`. Swapping `up` and `forward`,
  // with one sign changed, stands it upright without turning the frame inside out. Its inner part
  // is hidden in the cup.
  const handle = (side: number) =>
    ring(
      {
        ...frame,
        origin: add(up(0.38), [side * 0.1 * size, 0, 0]),
        up: frame.forward,
        forward: times(frame.up, -1),
      },
      0.06 * size,
      0.011 * size,
      gold,
    );
  return new Body(
    [
      box(frameAt(up(0.04)), [0.09 * size, 0.04 * size, 0.09 * size], 0.01, dark),
      limb(up(0.08), up(0.24), 0.05 * size, 0.018 * size, gold),
      limb(up(0.26), up(0.44), 0.05 * size, 0.105 * size, gold),
      ball({ ...frame, origin: up(0.53) }, [0.05 * size, 0.02 * size, 0.05 * size], gold),
      handle(-1),
      handle(1),
    ],
    0.02 * size,
  );
}
