// Gaming scenes for covers, news and clips.
import { plain, box, frameAt, Body } from './world_bodies';
import { moods, type SetShot, tops, colourful, guest } from './world_cast';
import { poses } from './world_poses';
import { monitor, trophy } from './world_props';
import { type Screen, bandScreen, room } from './world_rooms';
import { times, between, clamp, paint, speckle, cloud } from './world_space';
/** The picture of a game on a monitor: a field with two lanes, glowing figures, a map and bars of strength. */
const gameScreen = (seed: number): Screen => {
  // The seed picks the ground by its remainder, so seed 5 gives entry 1, the green one. It must be
  // a whole number from 0 up.
  const ground = paint(['#23507A', '#2F6B3E', '#5B357A', '#7A4A26'][seed % 4]!);
  // Worked out once per screen, not per point, so the figures stay put while the returned function
  // is asked for one point after another. Four are blue and three red.
  const figures = Array.from({ length: 7 }, (_, index) => ({
    at: [0.15 + 0.7 * speckle(index, seed, 1), 0.25 + 0.5 * speckle(index, seed, 2)] as const,
    light: paint(index % 2 ? '#FF5A4D' : '#4DD8FF'),
  }));
  // Both coordinates run from 0 to 1. The bars and the map are tested first and return at once, so
  // lanes and figures can't show through them.
  return (across, up) => {
    if (up > 0.9 && Math.abs(across - 0.5) < 0.3)
      return Math.abs(across - 0.5) < 0.03 ? [0.9, 0.8, 0.5] : paint(across < 0.5 ? '#2F8CFF' : '#F0483E');
    if (across > 0.82 && up < 0.3)
      return speckle(Math.floor(across * 60), Math.floor(up * 34), seed) > 0.8
        ? [0.9, 0.75, 0.3]
        : [0.03, 0.05, 0.09];
    // Slots are a fortieth of the width: across 0.30 falls in slot 12 and is dark, 0.33 in slot 13
    // and is gold.
    if (up < 0.08 && Math.abs(across - 0.45) < 0.2)
      return Math.floor(across * 40) % 2 ? [0.75, 0.6, 0.25] : [0.04, 0.05, 0.08];
    // Height difference to the nearer of two slanted lines, one rising and one falling. At across
    // 0.5 they lie at 0.475 and 0.55, so with 0.07 to each side the lanes merge there, close to
    // their crossing.
    const lane = Math.min(Math.abs(up - 0.2 - across * 0.55), Math.abs(up - 0.75 + across * 0.4));
    let colour = times(ground, 0.45 + 0.9 * cloud(across * 16, up * 9, seed));
    if (lane < 0.07) colour = between(colour, [0.5, 0.42, 0.3], 0.6);
    for (const { at, light } of figures) {
      // A monitor is about 1.7 times as wide as it is high, so stretching the across distance
      // keeps the figures round.
      const far = Math.hypot((across - at[0]) * 1.7, up - at[1]);
      // White up to 0.035, then the figure's light, which fades: at 0.05 it covers 65 per cent and
      // at 0.11 only 5, so no hard rim shows. Later figures are laid over earlier ones.
      if (far < 0.11) colour = between(colour, far < 0.035 ? [1, 1, 1] : light, clamp(1.15 - far * 10));
    }
    return colour;
  };
};

const neon = (index: number) => {
  // from and to colour the band screens, lines the room and the glowing parts. The remainder makes
  // any index from 0 up valid, and the cast tells the compiler that each row has exactly three
  // entries.
  const [from, to, lines] = [
    ['#2E1A6B', '#E43F9A', '#FF4FB8'],
    ['#0E3A7A', '#2BE0E0', '#3BD8FF'],
    ['#6B1A2E', '#FF8A3D', '#FF6A4D'],
    ['#1A5B3A', '#B8F24F', '#7CFF8A'],
  ][index % 4] as [string, string, string];
  return { from, to, lines };
};

/** A gamer behind the screen, lit by it. */
const gamer: SetShot = (dice, index) => {
  const { from, to, lines } = neon(index);
  // The guest sits at z 1 facing the camera, with the desk at 0.4 in front and the chair back at
  // 1.32 behind. Moving one of them in z means moving the others too.
  return {
    backdrop: room({
      wall: '#120E26',
      floor: '#0A0816',
      lines,
      screens: [{ at: [-1.4, 2], half: [1.2, 0.75], show: bandScreen(from, to), light: 1 }],
    }),
    mood: moods.neon,
    from: [-1.55, 1.4, -2.5],
    to: [-0.02, 1.16, 0.8],
    height: 1.32,
    lens: 0.25,
    bodies: [
      guest(dice, [0, 1], Math.PI + 0.05, poses.play, dice.of(colourful), {
        headset: dice.of(['#F4F4F6', '#FF4FB8', '#3BD8FF']),
        beard: false,
      }),
      new Body([
        box(frameAt([0, 0.74, 0.4]), [1.1, 0.025, 0.38], 0.01, plain(paint('#1A1626'), { shine: 0.6 })),
      ]),
      new Body([
        box(
          frameAt([0, 0.78, 0.62]),
          [0.23, 0.012, 0.08],
          0.008,
          plain(times(paint(lines), 1.6), { glows: true }),
        ),
      ]),
      new Body([
        box(frameAt([0, 0.98, 1.32]), [0.27, 0.46, 0.06], 0.06, plain(paint(lines), { shine: 0.4 })),
      ]),
      monitor([0.78, 1.08, 0.42], 0.5, [0.33, 0.2], gameScreen(index)),
    ],
  };
};

/** Over the gamer's shoulder. */
const shoulder: SetShot = (dice, index) => {
  // The shifted index keeps the shots apart: for index 0 gamer uses palette 0, this one palette 1
  // and cup palette 2.
  const { from, to, lines } = neon(index + 1);
  return {
    backdrop: room({
      wall: '#120E26',
      floor: '#0A0816',
      lines,
      depth: 2.6,
      screens: [{ at: [0, 3.6], half: [2, 0.8], show: bandScreen(from, to) }],
    }),
    mood: moods.neon,
    from: [-0.85, 1.62, -2.1],
    to: [0.12, 1.16, 0.6],
    height: 1.3,
    lens: 0.12,
    bodies: [
      guest(dice, [-0.2, -0.1], 0.1, poses.play, dice.of(tops), {
        headset: dice.of(['#F4F4F6', '#E8433A', '#3BD8FF']),
      }),
      new Body([
        box(frameAt([0.1, 0.74, 0.75]), [1.3, 0.025, 0.42], 0.01, plain(paint('#1A1626'), { shine: 0.6 })),
      ]),
      monitor([0.16, 1.2, 0.95], Math.PI, [0.62, 0.35], gameScreen(index + 2)),
    ],
  };
};

/** Two teams on a stage below a large screen. */
const stage: SetShot = (dice, index) => {
  const { from, to, lines } = neon(index);
  const [left, right] = [dice.of(tops), dice.of(tops)];
  // Seats lie at 1.25 and 2.2 from the middle on either side. The guest and the monitor come back
  // as one list because they share x, and stage flattens the lists into its bodies.
  const seat = (side: -1 | 1, place: number) => {
    const x = side * (1.25 + place * 0.95);
    return [
      guest(dice, [x, 1], Math.PI, poses.play, side < 0 ? left : right, { headset: '#F4F4F6' }),
      monitor([x, 0.98, 0.32], 0, [0.26, 0.15], bandScreen(to, from)),
    ];
  };
  const table = (side: number) =>
    new Body([
      box(frameAt([side * 2.2, 0.4, 0.42]), [1.5, 0.36, 0.3], 0.02, {
        shine: 0.6,
        // Only a band 0.05 high around 0.2 takes the line colour, at twice its strength so that it
        // stands out from the dark table.
        colour: (_, up) => (Math.abs(up - 0.2) < 0.025 ? times(paint(lines), 2) : paint('#181430')),
      }),
    ]);
  return {
    backdrop: room({
      wall: '#0E0A20',
      floor: '#0A0816',
      lines,
      depth: 5,
      screens: [{ at: [0, 2.9], half: [2.3, 1.05], show: gameScreen(index), light: 0.8 }],
    }),
    mood: moods.neon,
    from: [dice.between(-1, 1), 2, -8],
    to: [0, 1.65, 1],
    height: 3.9,
    lens: 0,
    bodies: [...[0, 1].flatMap((place) => [...seat(-1, place), ...seat(1, place)]), table(-1), table(1)],
  };
};

/** The winners hold up the cup. */
const cup: SetShot = (dice, index) => {
  const { from, to, lines } = neon(index + 2);
  // One top for all three winners, taken by index and not by dice. The inner list holds positions
  // in tops, so index 2 gives tops[5], and tops needs at least six entries.
  const worn = tops[[0, 1, 5, 4][index % 4]!]!;
  return {
    backdrop: room({
      wall: '#120E26',
      floor: '#0A0816',
      lines,
      screens: [{ at: [0, 2.4], half: [2.6, 1.3], show: bandScreen(from, to), light: 0.9 }],
    }),
    mood: moods.neon,
    from: [0.4, 1, -5],
    to: [0, 1.55, 1],
    height: 2.55,
    lens: 0.25,
    bodies: [
      guest(dice, [0, 1], Math.PI, poses.lift, worn),
      trophy([0, 2.02, 0.84], 0.85),
      guest(dice, [-0.95, 1.35], Math.PI - 0.2, poses.arms, worn),
      guest(dice, [0.95, 1.35], Math.PI + 0.2, poses.fist, worn),
    ],
  };
};

/**
 * These four share one signature, so a caller can pick by key and pass the dice and an index from
 * 0 up.
 */
export const gamingShots = { gamer, shoulder, stage, cup };
