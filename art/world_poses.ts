// How people stand, run, leap and sit on the covers.
import { type Vec } from './world_space';
/** Places are in metres: right, up and forward of the spot where the person stands. */
export interface Pose {
  /**
   * Hips, hands and feet are measured from the same standing spot, not from one another, so
   * lowering the hips leaves the hands and feet where they were. In `stand` the hips are 0.93 up;
   * `sit` drops them to 0.56 and `tackle` to 0.34, and both give new hand and foot places to
   * match. The poses below keep the first number at 0, so mirroring does not move the hips
   * sideways.
   */
  hips: Vec;
  /** How the back leans: to the right and forward. */
  lean: [right: number, forward: number];
  /** How the shoulders turn against the hips. */
  twist?: number;
  /** Where the head looks: to the right and up. */
  look?: [right: number, up: number];
  /**
   * The slot says which hand it is, not the sign of the number. A left hand normally has a
   * negative first number, but in `dive` it has crossed the middle, at 0.02. Heights count from
   * the ground while the body is still upright: `dive` lists its hands at about 2.1, above the
   * hips at 0.95, and leaves it to `tip` to lay the whole body over.
   */
  hands: [left: Vec, right: Vec];
  /**
   * Left comes first here and in `toes`, so `toes[0]` belongs to `feet[0]`; the two pairs must be
   * changed together. A foot at rest is written with a height of 0.08, not 0, as in `stand`. In
   * `run` the left foot is 0.42 up and 0.62 behind with its toes at 1.3, while the right one
   * reaches 0.44 ahead with its toes at -0.2, slightly raised.
   */
  feet: [left: Vec, right: Vec];
  /** How far the toes point down. */
  toes?: [left: number, right: number];
  /** Tips the whole body over its feet: to the right and forward. */
  tip?: [right: number, forward: number];
}

/** The poses by name. A mirrored one is made with `mirrored`. */
export const poses = {
  stand: {
    hips: [0, 0.93, 0],
    lean: [0, 0.02],
    hands: [
      [-0.3, 0.82, 0.06],
      [0.3, 0.82, 0.06],
    ],
    feet: [
      [-0.13, 0.08, 0],
      [0.13, 0.08, 0.03],
    ],
  },
  handsOnHips: {
    hips: [0, 0.93, 0],
    lean: [0, 0],
    hands: [
      [-0.19, 1.0, 0.05],
      [0.19, 1.0, 0.05],
    ],
    feet: [
      [-0.17, 0.08, 0],
      [0.17, 0.08, 0.02],
    ],
  },
  jog: {
    hips: [0, 0.92, 0],
    lean: [0, 0.12],
    twist: 0.2,
    hands: [
      [-0.24, 1.12, 0.25],
      [0.26, 0.98, -0.18],
    ],
    feet: [
      [-0.1, 0.32, -0.42],
      [0.1, 0.12, 0.26],
    ],
    toes: [1, -0.1],
  },
  run: {
    hips: [0, 0.93, 0],
    lean: [0, 0.24],
    twist: 0.3,
    hands: [
      [-0.2, 1.28, 0.36],
      [0.34, 1.0, -0.3],
    ],
    feet: [
      [-0.09, 0.42, -0.62],
      [0.1, 0.16, 0.44],
    ],
    toes: [1.3, -0.2],
  },
  sprint: {
    hips: [0, 0.9, 0],
    lean: [0, 0.36],
    twist: -0.35,
    hands: [
      [-0.36, 1.0, -0.32],
      [0.16, 1.32, 0.42],
    ],
    feet: [
      [-0.08, 0.5, 0.46],
      [0.1, 0.16, -0.66],
    ],
    toes: [0.2, 1.1],
  },
  strike: {
    hips: [0, 0.9, 0],
    lean: [-0.22, 0.08],
    twist: -0.55,
    hands: [
      [-0.62, 1.42, 0.24],
      [0.52, 1.12, -0.3],
    ],
    feet: [
      [-0.14, 0.08, 0.14],
      [0.3, 0.56, -0.62],
    ],
    toes: [0, 1.2],
  },
  follow: {
    hips: [0, 0.95, 0],
    lean: [-0.12, -0.2],
    twist: 0.35,
    hands: [
      [-0.5, 1.3, 0.3],
      [0.55, 1.2, -0.2],
    ],
    feet: [
      [-0.1, 0.1, -0.12],
      [0.02, 0.86, 0.74],
    ],
    toes: [0.4, 0.6],
  },
  pass: {
    hips: [0, 0.9, 0],
    lean: [-0.1, 0.12],
    twist: 0.25,
    hands: [
      [-0.5, 1.2, 0.15],
      [0.46, 1.12, -0.16],
    ],
    feet: [
      [-0.14, 0.08, -0.1],
      [0.1, 0.2, 0.42],
    ],
    toes: [0.1, 0.1],
  },
  tackle: {
    hips: [0, 0.34, 0],
    lean: [0.25, -0.55],
    hands: [
      [-0.5, 0.7, -0.3],
      [0.55, 0.12, -0.45],
    ],
    feet: [
      [-0.16, 0.2, 0.4],
      [0.1, 0.12, 0.84],
    ],
    toes: [0.2, -0.4],
  },
  header: {
    hips: [0, 0.96, 0],
    lean: [0, 0.1],
    look: [0, 0.25],
    hands: [
      [-0.5, 1.35, 0.15],
      [0.5, 1.3, 0.1],
    ],
    feet: [
      [-0.12, 0.32, -0.42],
      [0.13, 0.2, -0.24],
    ],
    toes: [1.3, 1.1],
  },
  arms: {
    hips: [0, 0.94, 0],
    lean: [0, -0.08],
    look: [0, 0.2],
    hands: [
      [-0.5, 1.98, 0.1],
      [0.5, 1.98, 0.1],
    ],
    feet: [
      [-0.2, 0.08, 0],
      [0.2, 0.08, 0.04],
    ],
  },
  fist: {
    hips: [0, 0.93, 0],
    lean: [0.05, -0.05],
    look: [0, 0.15],
    hands: [
      [-0.34, 1.12, 0.18],
      [0.26, 2.02, 0.12],
    ],
    feet: [
      [-0.18, 0.08, 0.1],
      [0.2, 0.08, -0.15],
    ],
  },
  wings: {
    hips: [0, 0.9, 0],
    lean: [0.22, 0.16],
    look: [0, 0.12],
    hands: [
      [-0.6, 1.62, 0.16],
      [0.68, 1.04, 0.1],
    ],
    feet: [
      [-0.1, 0.4, -0.5],
      [0.12, 0.12, 0.3],
    ],
    toes: [1.1, 0],
  },
  knees: {
    hips: [0, 0.44, 0],
    lean: [0, -0.16],
    look: [0, 0.3],
    hands: [
      [-0.62, 1.3, 0.1],
      [0.62, 1.3, 0.1],
    ],
    feet: [
      [-0.2, 0.07, -0.42],
      [0.2, 0.07, -0.42],
    ],
    toes: [1.5, 1.5],
  },
  ready: {
    hips: [0, 0.72, -0.05],
    lean: [0, 0.42],
    hands: [
      [-0.5, 0.9, 0.32],
      [0.5, 0.9, 0.32],
    ],
    feet: [
      [-0.3, 0.08, 0],
      [0.3, 0.08, 0],
    ],
  },
  dive: {
    hips: [0, 0.95, 0],
    lean: [0.12, 0.05],
    hands: [
      [0.02, 2.1, 0.2],
      [0.3, 2.12, 0.12],
    ],
    feet: [
      [-0.2, 0.2, -0.24],
      [0.12, 0.06, 0],
    ],
    toes: [1.2, 0.9],
    tip: [1.2, 0],
  },
  lift: {
    hips: [0, 0.93, 0],
    lean: [0, -0.08],
    look: [0, 0.3],
    hands: [
      [-0.13, 2.06, 0.16],
      [0.13, 2.06, 0.16],
    ],
    feet: [
      [-0.2, 0.08, 0],
      [0.2, 0.08, 0],
    ],
  },
  dribble: {
    hips: [0, 0.8, 0],
    lean: [0.05, 0.34],
    twist: 0.15,
    hands: [
      [-0.42, 1.12, 0.32],
      [0.38, 0.9, 0.36],
    ],
    feet: [
      [-0.22, 0.08, 0.3],
      [0.22, 0.12, -0.3],
    ],
    toes: [0, 0.6],
  },
  guard: {
    hips: [0, 0.74, 0],
    lean: [0, 0.3],
    hands: [
      [-0.76, 1.2, 0.25],
      [0.74, 1.36, 0.25],
    ],
    feet: [
      [-0.4, 0.08, 0.05],
      [0.4, 0.08, 0],
    ],
  },
  shot: {
    hips: [0, 0.98, 0],
    lean: [0, 0.02],
    look: [0, 0.25],
    hands: [
      [-0.06, 1.92, 0.24],
      [0.13, 2.02, 0.2],
    ],
    feet: [
      [-0.1, 0.14, -0.1],
      [0.1, 0.1, -0.04],
    ],
    toes: [0.9, 0.9],
  },
  dunk: {
    hips: [0, 0.98, 0],
    lean: [0.1, 0.16],
    look: [0, 0.3],
    hands: [
      [-0.5, 1.3, 0.1],
      [0.24, 2.12, 0.34],
    ],
    feet: [
      [-0.16, 0.42, -0.46],
      [0.12, 0.3, 0.18],
    ],
    toes: [1.2, 0.5],
  },
  layup: {
    hips: [0, 0.96, 0],
    lean: [0.06, 0.1],
    look: [0, 0.3],
    hands: [
      [-0.3, 1.5, 0.28],
      [0.16, 2.1, 0.26],
    ],
    feet: [
      [-0.1, 0.1, -0.2],
      [0.12, 0.56, 0.28],
    ],
    toes: [1.1, 0.6],
  },
  sit: {
    hips: [0, 0.56, 0],
    lean: [0, 0.04],
    hands: [
      [-0.2, 0.82, 0.42],
      [0.2, 0.82, 0.42],
    ],
    feet: [
      [-0.15, 0.08, 0.42],
      [0.15, 0.08, 0.42],
    ],
  },
  sitTalk: {
    hips: [0, 0.56, 0],
    lean: [0.03, 0.03],
    look: [0.1, 0],
    hands: [
      [-0.2, 0.82, 0.4],
      [0.36, 1.02, 0.36],
    ],
    feet: [
      [-0.15, 0.08, 0.42],
      [0.15, 0.08, 0.42],
    ],
  },
  play: {
    hips: [0, 0.54, 0],
    lean: [0, 0.12],
    hands: [
      [-0.16, 0.84, 0.42],
      [0.22, 0.84, 0.42],
    ],
    feet: [
      [-0.2, 0.08, 0.4],
      [0.2, 0.08, 0.4],
    ],
  },
} satisfies Record<string, Pose>;

/** The same pose with left and right changed. */
export function mirrored(pose: Pose): Pose {
  // Only the first number changes sign, because height and depth are the same on both sides:
  // [0.34, 1.0, -0.3] becomes [-0.34, 1.0, -0.3]. A 0 turns into -0, which adds and multiplies
  // just like 0. The result is a new array, so the shared pose is left as it was.
  const flip = ([right, up, forward]: Vec): Vec => [-right, up, forward];
  // Hands and feet swap slots as well as sides. For `run` the new left hand is the old right one
  // flipped, [-0.34, 1.0, -0.3]; flipping without the swap would leave the arms crossed. Toes swap
  // but keep their sign, since pointing down has no side: [1.3, -0.2] becomes [-0.2, 1.3]. Lean,
  // look and tip lose only their sideways sign. Left-out fields come back as zeros. A new optional
  // field has to be added here too, or mirrored poses drop it without a type error.
  return {
    hips: flip(pose.hips),
    lean: [-pose.lean[0], pose.lean[1]],
    twist: -(pose.twist ?? 0),
    look: [-(pose.look?.[0] ?? 0), pose.look?.[1] ?? 0],
    hands: [flip(pose.hands[1]), flip(pose.hands[0])],
    feet: [flip(pose.feet[1]), flip(pose.feet[0])],
    toes: [pose.toes?.[1] ?? 0, pose.toes?.[0] ?? 0],
    tip: [-(pose.tip?.[0] ?? 0), pose.tip?.[1] ?? 0],
  };
}
