// People for the covers: built on a skeleton whose hands and feet are placed, dressed in a club's kit or a suit.
import {
  Body,
  type Frame,
  type Part,
  type Surface,
  ball,
  frameAlong,
  frameAt,
  inFrame,
  limb,
  plain,
  ring,
} from './world_bodies';
import {
  type Rgb,
  type Vec,
  add,
  between,
  clamp,
  cloud,
  dot,
  length,
  minus,
  paint,
  times,
  unit,
} from './world_space';

/** Places are in metres: right, up and forward of the spot where the person stands. */
export interface Pose {
  hips: Vec;
  /** How the back leans: to the right and forward. */
  lean: [right: number, forward: number];
  /** How the shoulders turn against the hips. */
  twist?: number;
  /** Where the head looks: to the right and up. */
  look?: [right: number, up: number];
  hands: [left: Vec, right: Vec];
  feet: [left: Vec, right: Vec];
  /** How far the toes point down. */
  toes?: [left: number, right: number];
  /** Tips the whole body over its feet: to the right and forward. */
  tip?: [right: number, forward: number];
}

export interface Kit {
  main: string;
  second: string;
  pattern?: 'plain' | 'stripes' | 'hoops' | 'sash' | 'halves' | 'shoulders';
  shorts: string;
  socks: string;
  boots?: string;
  /** Basketball shirts have no sleeves. */
  sleeveless?: boolean;
}

export interface Looks {
  kit: Kit;
  skin: string;
  hair: string;
  number?: number;
  beard?: boolean;
  /** A tail or long hair. */
  long?: boolean;
  cut?: 'short' | 'crop' | 'curls' | 'quiff' | 'band';
  gloves?: string;
  suit?: boolean;
  headset?: string;
}

/** Three columns by five rows a digit. */
const digits = [
  ...['111101101101111', '010110010010111', '111001111100111', '111001111001111', '101101111001001'],
  ...['111100111001111', '111100111101111', '111001010010010', '111101111101111', '111101111001111'],
];

function onNumber(number: number, across: number, up: number): boolean {
  const text = String(number);
  const column = Math.floor(across / 0.021 + (text.length * 4 - 1) / 2);
  const row = Math.floor((0.42 - up) / 0.036);
  const digit = text[Math.floor(column / 4)];
  return (
    column >= 0 &&
    column % 4 < 3 &&
    row >= 0 &&
    row < 5 &&
    digit !== undefined &&
    digits[Number(digit)]![row * 3 + (column % 4)] === '1'
  );
}

function shirt(looks: Looks, raised: number): Surface {
  const { kit, number, suit, skin } = looks;
  const [main, second, throat, white] = [paint(kit.main), paint(kit.second), paint(skin), paint('#F4F4F6')];
  const dark = dot(main, [0.3, 0.6, 0.1]) < 0.45;
  const print = dark ? white : paint('#1A2036');
  const colour = (right: number, height: number, forward: number): Rgb => {
    const up = height + raised;
    if (suit) {
      const open = (up - 0.2) * 0.32;
      if (forward > 0 && Math.abs(right) < open) return Math.abs(right) < 0.02 - open * 0.05 ? second : white;
      return main;
    }
    if (up > 0.47 && Math.abs(right) < 0.07) return kit.sleeveless ? throat : second;
    if (number !== undefined && forward < 0 && onNumber(number, right, up)) return print;
    if (number !== undefined && kit.sleeveless && forward > 0 && onNumber(number, -right, up - 0.02))
      return print;
    if (forward > 0 && !kit.sleeveless && Math.hypot(right - 0.075, up - 0.37) < 0.018) return print;
    switch (kit.pattern) {
      case 'stripes':
        return Math.floor((right + 1.02) / 0.05) % 2 === 0 ? main : second;
      case 'hoops':
        return Math.floor((up + 1) / 0.075) % 2 === 0 ? main : second;
      case 'sash':
        return Math.abs(right * 0.75 + up - 0.27) < 0.06 ? second : main;
      case 'halves':
        return right > 0 ? main : second;
      case 'shoulders':
        return up > 0.4 ? second : main;
      default:
        return Math.abs(right) > 0.14 && !kit.sleeveless && up < 0.32 ? second : main;
    }
  };
  return { colour, shine: 0.05, folds: suit ? 0.25 : 0.5 };
}

function face(looks: Looks, offset: Vec): Surface {
  const skin = paint(looks.skin);
  const hair = paint(looks.hair);
  const colour = (x: number, y: number, z: number): Rgb => {
    const [right, up, forward] = [x + offset[0], y + offset[1], z + offset[2]];
    if (forward < 0.02) return skin;
    const side = Math.abs(right);
    const eye = Math.hypot((side - 0.033) / 0.017, (up - 0.004) / 0.0085);
    if (eye < 1) return side > 0.024 && side < 0.041 ? [0.02, 0.014, 0.012] : [0.75, 0.72, 0.7];
    if (side > 0.013 && side < 0.055 && Math.abs(up - 0.029 + side * 0.08) < 0.0055) return times(hair, 0.8);
    if (side < 0.024 && Math.abs(up + 0.059 - side * side * 12) < 0.0052)
      return [skin[0] * 0.55, skin[1] * 0.28, skin[2] * 0.27];
    if (looks.beard && up < -0.03 && !(side < 0.03 && up > -0.064 && up < -0.046))
      return between(skin, hair, 0.72);
    const cheek = clamp(1 - Math.hypot(side - 0.045, up + 0.025) / 0.03) * 0.25;
    return [skin[0], skin[1] * (1 - cheek), skin[2] * (1 - cheek)];
  };
  return { colour, shine: 0.22 };
}

/** The joint between two bones, bent towards `bend`; the far end comes nearer when it is out of reach. */
function bent(from: Vec, to: Vec, first: number, second: number, bend: Vec): [joint: Vec, end: Vec] {
  const along = unit(minus(to, from));
  const reach = Math.min(length(minus(to, from)), first + second - 0.004);
  const share = (reach * reach + first * first - second * second) / (2 * reach);
  const aside = unit(minus(bend, times(along, dot(bend, along))));
  const out = Math.sqrt(Math.max(0, first * first - share * share));
  return [add(from, add(times(along, share), times(aside, out))), add(from, times(along, reach))];
}

export interface Standing {
  /** On the ground: right along the pitch, and away from the camera. */
  at: [x: number, z: number];
  /** Which way the person faces; 0 looks away from the camera, half a turn looks at it. */
  heading: number;
  pose: Pose;
  looks: Looks;
  /** Above the ground, as in a jump. */
  lift?: number;
  size?: number;
}

export function person({ at, heading, pose, looks, lift = 0, size = 1 }: Standing): Body {
  const flat = frameAt([at[0], lift, at[1]], heading);
  const [tipRight, tipForward] = pose.tip ?? [0, 0];
  const up = unit(
    add(flat.up, add(times(flat.right, Math.tan(tipRight)), times(flat.forward, Math.tan(tipForward)))),
  );
  const stand = frameAlong(flat.origin, up, flat.forward);
  const spot = (place: Vec) => inFrame(stand, times(place, size));
  const m = (value: number) => value * size;

  const hips = spot(pose.hips);
  const spine = unit(
    add(stand.up, add(times(stand.right, pose.lean[0]), times(stand.forward, pose.lean[1]))),
  );
  const twist = pose.twist ?? 0;
  const front = add(times(stand.forward, Math.cos(twist)), times(stand.right, Math.sin(twist)));
  const trunk = frameAlong(hips, spine, front);
  const onTrunk = (right: number, height: number, forward = 0) =>
    inFrame(trunk, times([right, height, forward], size));
  const trunkAt = (height: number, forward = 0): Frame => ({ ...trunk, origin: onTrunk(0, height, forward) });

  const { kit } = looks;
  const skin = plain(paint(looks.skin), { shine: 0.25 });
  const sleeve = plain(paint(kit.pattern === 'plain' || !kit.pattern || looks.suit ? kit.main : kit.second), {
    folds: 0.4,
  });
  const shorts = plain(paint(kit.shorts), { folds: 0.6 });
  const socks = plain(paint(kit.socks));
  const boots = plain(paint(kit.boots ?? '#F2F2F2'), { shine: 0.5 });
  const gloves = looks.gloves ? plain(paint(looks.gloves)) : skin;
  const parts: Part[] = [
    ball(trunkAt(0.34, -0.005), [m(0.178), m(0.19), m(0.118)], shirt(looks, 0.34)),
    ball(trunkAt(0.14), [m(0.157), m(0.23), m(0.11)], shirt(looks, 0.14)),
    limb(
      onTrunk(-0.14, 0.445),
      onTrunk(0.14, 0.445),
      m(0.062),
      m(0.062),
      { ...shirt(looks, 0.445), colour: sleeve.colour },
      trunk,
    ),
    ball(trunkAt(-0.03), [m(0.158), m(0.12), m(0.125)], shorts),
    limb(onTrunk(0, 0.44), onTrunk(0, 0.57, 0.015), m(0.06), m(0.055), skin),
  ];

  for (const side of [0, 1] as const) {
    const sign = side === 0 ? -1 : 1;
    const shoulder = onTrunk(sign * 0.185, 0.435);
    const elbowOut = add(
      times(trunk.forward, -0.8),
      add(times(trunk.right, sign * 0.7), times(trunk.up, -0.5)),
    );
    const [elbow, wrist] = bent(shoulder, spot(pose.hands[side]), m(0.285), m(0.255), elbowOut);
    const hand = add(wrist, times(unit(minus(wrist, elbow)), m(0.085)));
    const covered = looks.suit ? 1 : 0.62;
    if (!kit.sleeveless) {
      parts.push(
        limb(shoulder, between(shoulder, elbow, covered), m(0.07), m(looks.suit ? 0.058 : 0.066), sleeve),
      );
    }
    parts.push(
      limb(shoulder, elbow, m(kit.sleeveless ? 0.064 : 0.056), m(0.043), looks.suit ? sleeve : skin),
      limb(
        elbow,
        wrist,
        m(looks.suit ? 0.054 : 0.044),
        m(looks.suit ? 0.04 : 0.029),
        looks.suit ? sleeve : skin,
      ),
      limb(wrist, hand, m(looks.gloves ? 0.046 : 0.033), m(looks.gloves ? 0.05 : 0.027), gloves),
    );

    const hip = add(hips, add(times(stand.right, m(sign * 0.088)), times(stand.up, m(-0.05))));
    const [knee, ankle] = bent(
      hip,
      spot(pose.feet[side]),
      m(0.44),
      m(0.44),
      add(stand.forward, times(stand.right, sign * 0.12)),
    );
    const down = pose.toes?.[side] ?? 0;
    const toe = unit(
      add(
        times(stand.forward, Math.cos(down)),
        add(times(stand.up, -Math.sin(down)), times(stand.right, sign * 0.15)),
      ),
    );
    const sole = times(frameAlong(ankle, toe, stand.up).forward, m(-0.04));
    const calf = add(
      between(knee, ankle, 0.32),
      times(unit(minus(between(hip, ankle, 0.6), knee)), m(0.012)),
    );
    parts.push(
      limb(
        hip,
        between(hip, knee, looks.suit ? 1 : 0.66),
        m(0.1),
        m(looks.suit ? 0.07 : kit.sleeveless ? 0.112 : 0.098),
        shorts,
      ),
      limb(hip, knee, m(0.085), m(0.056), looks.suit ? shorts : skin),
      limb(knee, calf, m(0.05), m(0.057), looks.suit ? shorts : kit.sleeveless ? skin : socks),
      limb(calf, ankle, m(0.057), m(0.037), looks.suit ? shorts : socks),
      limb(
        add(add(ankle, sole), times(toe, m(-0.035))),
        add(add(ankle, sole), times(toe, m(0.15))),
        m(0.043),
        m(0.034),
        boots,
      ),
    );
  }

  const [lookRight, lookUp] = pose.look ?? [0, 0];
  const upright = unit(add(times(spine, 0.5), times(stand.up, 0.5)));
  const gaze = add(times(trunk.forward, Math.cos(lookRight)), times(trunk.right, Math.sin(lookRight)));
  const headUp = unit(minus(upright, times(gaze, Math.tan(lookUp))));
  const head = frameAlong(add(onTrunk(0, 0.57, 0.02), times(headUp, m(0.115))), headUp, gaze);
  const onHead = (place: Vec): Frame => ({ ...head, origin: inFrame(head, times(place, size)) });
  const strand = paint(looks.hair);
  const hair: Surface = {
    shine: 0.06,
    folds: 0.9,
    colour: (right, height, forward) =>
      times(strand, 0.65 + 0.8 * cloud(right * 90 + height * 30, forward * 60 + height * 20, 7)),
  };
  parts.push(
    ball(head, [m(0.079), m(0.108), m(0.096)], face(looks, [0, 0, 0])),
    ball(onHead([0, -0.052, 0.018]), [m(0.058), m(0.064), m(0.068)], face(looks, [0, -0.052, 0.018])),
    ball(onHead([0, -0.018, 0.094]), [m(0.012), m(0.022), m(0.016)], skin),
    ball(onHead([-0.08, -0.005, -0.005]), [m(0.012), m(0.026), m(0.018)], skin),
    ball(onHead([0.08, -0.005, -0.005]), [m(0.012), m(0.026), m(0.018)], skin),
  );
  const cut = looks.cut ?? 'short';
  const tuft = (place: Vec, extent: Vec) => ball(onHead(place), times(extent, size), hair);
  if (cut === 'crop') parts.push(tuft([0, 0.03, -0.014], [0.083, 0.088, 0.092]));
  else if (cut === 'curls') {
    parts.push(tuft([0, 0.056, -0.032], [0.104, 0.1, 0.106]));
  } else {
    parts.push(
      tuft([0, 0.046, -0.024], [0.087, 0.086, 0.096]),
      tuft([0.012, 0.09, 0.03], [0.06, 0.034, 0.058]),
    );
    if (cut === 'quiff') parts.push(tuft([0.01, 0.115, 0.045], [0.05, 0.034, 0.046]));
    if (cut === 'band') {
      const bandAt = onHead([0, 0.05, -0.005]);
      parts.push(ring(bandAt, m(0.083), m(0.012), plain(paint(looks.kit.second))));
    }
  }
  if (looks.long) {
    parts.push(
      limb(onHead([0, 0.05, -0.1]).origin, onHead([0, -0.16, -0.13]).origin, m(0.04), m(0.022), hair),
      ball(onHead([0, -0.02, -0.045]), [m(0.088), m(0.11), m(0.075)], hair),
    );
  }
  if (looks.headset) {
    const band = plain(paint(looks.headset), { shine: 0.7 });
    const arch = onHead([0, 0.03, -0.01]);
    parts.push(
      ring({ ...arch, up: arch.forward, forward: times(arch.up, -1) }, m(0.103), m(0.011), band),
      ball(onHead([-0.094, -0.005, 0]), [m(0.024), m(0.042), m(0.036)], band),
      ball(onHead([0.094, -0.005, 0]), [m(0.024), m(0.042), m(0.036)], band),
      limb(
        onHead([0.09, -0.03, 0.03]).origin,
        onHead([0.035, -0.075, 0.11]).origin,
        m(0.005),
        m(0.009),
        band,
      ),
    );
  }
  return new Body(parts, 0.016 * size);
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
  const flip = ([right, up, forward]: Vec): Vec => [-right, up, forward];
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

const corners: Vec[] = [-1, 1].flatMap((a) =>
  [-1.618, 1.618].flatMap((b): Vec[] => [unit([0, a, b]), unit([a, b, 0]), unit([b, 0, a])]),
);

export function football(centre: Vec, turn = 0.4, radius = 0.115): Body {
  const [white, black] = [paint('#F6F6F4'), paint('#1C2028')];
  const colour = (x: number, y: number, z: number) =>
    corners.some((corner) => dot(unit([x, y, z]), corner) > 0.925) ? black : white;
  const frame = frameAlong(centre, [Math.sin(turn), 1, 0.3], [Math.cos(turn * 2), 0, 1]);
  return new Body([ball(frame, [radius, radius, radius], { colour, shine: 0.35 })]);
}

export function basketball(centre: Vec, turn = 0.5, radius = 0.125): Body {
  const [leather, seam] = [paint('#E8742A'), paint('#2A1710')];
  const colour = (x: number, y: number, z: number) => {
    const [a, b, c] = unit([x, y, z]);
    const lines = [Math.abs(a), Math.abs(b), Math.abs(Math.abs(a) - 0.52 - c * c * 0.12)];
    return Math.min(...lines) < 0.045 ? seam : leather;
  };
  const frame = frameAlong(centre, [Math.sin(turn), 1, 0.4], [Math.cos(turn * 2), 0, 1]);
  return new Body([ball(frame, [radius, radius, radius], { colour, shine: 0.25 })]);
}
