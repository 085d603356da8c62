// People for the covers: built on a skeleton whose hands and feet are placed, dressed in a club's kit or a suit.
import {
  type Frame,
  inFrame,
  type Surface,
  plain,
  type Part,
  frameAlong,
  limb,
  ball,
  ring,
  frameAt,
  Body,
} from './world_bodies';
import { type Looks, shirt, face } from './world_dress';
import { type Pose } from './world_poses';
import { type Vec, add, minus, times, dot, length, unit, between, paint, cloud } from './world_space';

/** The joint between two bones, bent towards `bend`; the far end comes nearer when it is out of reach. */
function bent(from: Vec, to: Vec, first: number, second: number, bend: Vec): [joint: Vec, end: Vec] {
  // The line from the first joint to the target is the base of a triangle whose other two sides
  // are the bones. from and to must differ, or there is no direction and the division by reach
  // fails.
  const along = unit(minus(to, from));
  // Stopping 0.004 short of the full length keeps a slight bend. Two bones of 0.44 reach at most
  // 0.876.
  const reach = Math.min(length(minus(to, from)), first + second - 0.004);
  // The law of cosines gives how far along the base the joint lies. With bones of 0.44 and a reach
  // of 0.8 this is 0.4, and out becomes about 0.183.
  const share = (reach * reach + first * first - second * second) / (2 * reach);
  // Takes from bend the part that runs along the base, leaving the direction square to it. bend
  // must not be parallel to the base.
  const aside = unit(minus(bend, times(along, dot(bend, along))));
  // With a target very close to the start and unequal bones the difference turns negative; the
  // floor of 0 keeps the root from giving NaN.
  const out = Math.sqrt(Math.max(0, first * first - share * share));
  return [add(from, add(times(along, share), times(aside, out))), add(from, times(along, reach))];
}

export interface Standing {
  /** On the ground: right along the pitch, and away from the camera. */
  at: [x: number, z: number];
  /** Which way the person faces; 0 looks away from the camera, half a turn looks at it. */
  heading: number;
  /**
   * Hips, hands and feet are places measured from the standing point as right, up and forward,
   * before size is applied.
   */
  pose: Pose;
  looks: Looks;
  /** Above the ground, as in a jump. */
  lift?: number;
  /**
   * Scales the body and the pose about the standing point, but neither at nor lift.
   */
  size?: number;
}

/**
 * Builds from the ground up: the standing frame places hips, hands and feet, the trunk frame
 * carries shoulders and neck, and the head follows the trunk. Hands and feet are targets, and bent
 * finds the elbows and knees between them.
 */
export function person({ at, heading, pose, looks, lift = 0, size = 1 }: Standing): Body {
  const flat = frameAt([at[0], lift, at[1]], heading);
  const [tipRight, tipForward] = pose.tip ?? [0, 0];
  // The tangent turns a tipping angle into a sideways share of up. A tip of 0.5 forward adds 0.546
  // of forward, which after unit leans exactly 0.5. Angles must stay below a quarter turn.
  const up = unit(
    add(flat.up, add(times(flat.right, Math.tan(tipRight)), times(flat.forward, Math.tan(tipForward)))),
  );
  const stand = frameAlong(flat.origin, up, flat.forward);
  const spot = (place: Vec) => inFrame(stand, times(place, size));
  const m = (value: number) => value * size;

  const hips = spot(pose.hips);
  // Lean is a slope and not an angle: 0.2 forward tilts the spine about 11 degrees. It acts on the
  // trunk alone, so the feet stay where the pose puts them.
  const spine = unit(
    add(stand.up, add(times(stand.right, pose.lean[0]), times(stand.forward, pose.lean[1]))),
  );
  const twist = pose.twist ?? 0;
  // Twist turns the shoulders and, through the trunk, the head. The hands keep their places
  // because spot measures them in the standing frame.
  const front = add(times(stand.forward, Math.cos(twist)), times(stand.right, Math.sin(twist)));
  const trunk = frameAlong(hips, spine, front);
  const onTrunk = (right: number, height: number, forward = 0) =>
    inFrame(trunk, times([right, height, forward], size));
  const trunkAt = (height: number, forward = 0): Frame => ({ ...trunk, origin: onTrunk(0, height, forward) });

  const { kit } = looks;
  const skin = plain(paint(looks.skin), { shine: 0.25 });
  // Patterned kits get sleeves in second. Plain ones, those without a pattern and suits stay in
  // main.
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

  // Side 0 is the left and 1 the right, the order in which a pose lists its hands, feet and toes.
  for (const side of [0, 1] as const) {
    const sign = side === 0 ? -1 : 1;
    const shoulder = onTrunk(sign * 0.185, 0.435);
    // Elbows point back, outwards and a little down, which decides which way the arm folds.
    const elbowOut = add(
      times(trunk.forward, -0.8),
      add(times(trunk.right, sign * 0.7), times(trunk.up, -0.5)),
    );
    // The wrist that comes back is used from here on, since a hand placed too far away is pulled
    // in to what the arm can reach.
    const [elbow, wrist] = bent(shoulder, spot(pose.hands[side]), m(0.285), m(0.255), elbowOut);
    const hand = add(wrist, times(unit(minus(wrist, elbow)), m(0.085)));
    const covered = looks.suit ? 1 : 0.62;
    if (!kit.sleeveless) {
      // The sleeve is thicker than the arm drawn below it, 0.07 against 0.056 at the shoulder, so
      // the skin stays hidden until the sleeve ends at 0.62 of the upper arm.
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

    // Set off along the standing frame, not the trunk, so a leaning or twisted body keeps its legs
    // in place.
    const hip = add(hips, add(times(stand.right, m(sign * 0.088)), times(stand.up, m(-0.05))));
    const [knee, ankle] = bent(
      hip,
      spot(pose.feet[side]),
      m(0.44),
      m(0.44),
      add(stand.forward, times(stand.right, sign * 0.12)),
    );
    // An angle: 0 holds the foot level, and a larger one turns the toe towards the ground.
    const down = pose.toes?.[side] ?? 0;
    const toe = unit(
      add(
        times(stand.forward, Math.cos(down)),
        add(times(stand.up, -Math.sin(down)), times(stand.right, sign * 0.15)),
      ),
    );
    const sole = times(frameAlong(ankle, toe, stand.up).forward, m(-0.04));
    // Pushes the calf from the knee towards a point 60 per cent down from hip to ankle, which lies
    // behind a bent knee. Halfway would almost meet the knee of a straight leg and leave hardly
    // any direction.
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
  // Halfway between the spine and the standing direction, so the head levels out partly when the
  // body leans.
  const upright = unit(add(times(spine, 0.5), times(stand.up, 0.5)));
  const gaze = add(times(trunk.forward, Math.cos(lookRight)), times(trunk.right, Math.sin(lookRight)));
  // Tilting the head's up axis against the gaze raises the face, so a positive lookUp looks
  // upwards.
  const headUp = unit(minus(upright, times(gaze, Math.tan(lookUp))));
  const head = frameAlong(add(onTrunk(0, 0.57, 0.02), times(headUp, m(0.115))), headUp, gaze);
  const onHead = (place: Vec): Frame => ({ ...head, origin: inFrame(head, times(place, size)) });
  const strand = paint(looks.hair);
  const hair: Surface = {
    shine: 0.06,
    folds: 0.9,
    // Noise that changes faster across the head than up it breaks the colour into strands.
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
  // Slightly wider than the skull's 0.079 but set back, so the hair ends at 0.078 in front and
  // leaves the face at 0.096 free.
  if (cut === 'crop') parts.push(tuft([0, 0.03, -0.014], [0.083, 0.088, 0.092]));
  else if (cut === 'curls') {
    parts.push(tuft([0, 0.056, -0.032], [0.104, 0.1, 0.106]));
  } else {
    // Every other cut, including the default, gets these two tufts, and quiff and band add to
    // them.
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
    // Swapping the frame's axes stands the ring upright from ear to ear; with the head's own axes
    // it would lie round it like the hair band.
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
