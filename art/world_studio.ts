// Studios, commentary boxes and gaming stages for covers, news and clips.
import { Body, box, frameAt, limb, plain } from './world_bodies';
import { type Dice, type Shot, looks, moods } from './world_cast';
import { type Kit, type Looks, type Pose, basketball, football, person, poses } from './world_people';
import { type Screen, bandScreen, desk, monitor, pitchScreen, room, stadium, trophy } from './world_places';
import { type Vec, between, clamp, cloud, paint, speckle, times } from './world_space';

const suit = (main: string, second: string): Kit => ({
  ...{ main, second, shorts: '#16181F', socks: '#16181F', boots: '#1B1B1F' },
});
const suits = [
  suit('#1B2A4E', '#B3262E'),
  suit('#33373F', '#2F6FC0'),
  suit('#5A1F2C', '#23252E'),
  suit('#6B7280', '#1F2937'),
  suit('#0F4C45', '#D9A441'),
  suit('#C9B79C', '#4A2E1E'),
];
const tops: Kit[] = ['#D8324A', '#1E56B5', '#15161C', '#F3F3F1', '#15804A', '#E9A21E', '#6B3FC0'].map(
  (main) => ({
    ...{ main, second: main, pattern: 'plain', shorts: '#20242E', socks: '#20242E' },
  }),
);

/** Looks of the sets: wall, floor, light and the picture on the screens. */
const sets: { wall: string; floor: string; lines: string; top: string; show: Screen }[] = [
  { wall: '#16305F', floor: '#0D1526', lines: '#58B6FF', top: '#7388A8', show: pitchScreen },
  {
    wall: '#3B1A1A',
    floor: '#170B0B',
    lines: '#FF8A4C',
    top: '#3A2420',
    show: bandScreen('#E8433A', '#F2B01E'),
  },
  { wall: '#123A33', floor: '#081A17', lines: '#3BE0A8', top: '#86A79B', show: pitchScreen },
  {
    wall: '#2A2150',
    floor: '#110D22',
    lines: '#B48CFF',
    top: '#2B2540',
    show: bandScreen('#7A3FC0', '#E44FA0'),
  },
  {
    wall: '#5B4630',
    floor: '#1F1710',
    lines: '#FFD08A',
    top: '#6B4A2E',
    show: bandScreen('#C7822E', '#F4D58A'),
  },
  { wall: '#7F8DA3', floor: '#6C7788', lines: '#D8ECFF', top: '#98A4B8', show: pitchScreen },
];

const colourful = tops.filter(({ main }) => main !== '#F3F3F1');

const guest = (
  dice: Dice,
  at: [number, number],
  heading: number,
  pose: Pose,
  worn: Kit,
  more: Partial<Looks> = {},
) => person({ at, heading, pose, looks: { ...looks(dice, worn), number: undefined, ...more } });

const speaker = (dice: Dice, x: number, turn = 0, more: Partial<Looks> = {}): Body =>
  guest(dice, [x, 1], Math.PI + turn, dice.roll() < 0.5 ? poses.sit : poses.sitTalk, dice.of(suits), {
    suit: true,
    long: dice.roll() < 0.4,
    ...more,
  });

const set = (
  index: number,
  screens: [Vec, Vec][] = [
    [
      [0, 2.05, 0],
      [1.65, 0.92, 0],
    ],
  ],
) => {
  const { wall, floor, lines, top, show } = sets[index % sets.length]!;
  const backdrop = room({
    wall,
    floor,
    lines,
    screens: screens.map(([at, half]) => ({
      at: [at[0], at[1]],
      half: [half[0], half[1]],
      show,
      light: 0.75,
    })),
  });
  return { backdrop, mood: moods.studio, lines, top };
};

type Composition = (dice: Dice, index: number) => Shot;

const host: Composition = (dice, index) => {
  const { top, lines, ...place } = set(index, [
    [
      [-1.25, 1.9, 0],
      [1.35, 0.8, 0],
    ],
  ]);
  return {
    ...place,
    ...{ from: [0.35, 1.45, -3.6], to: [-0.12, 1.25, 1], height: 1.18, lens: 0.3 },
    bodies: [speaker(dice, 0.25, dice.between(-0.2, 0.15)), desk([0.1, 0, 0.42], [1.2, 0.4], top, lines)],
  };
};

const pair: Composition = (dice, index) => {
  const { top, lines, ...place } = set(index);
  return {
    ...place,
    ...{ from: [dice.between(-0.8, 0.8), 1.5, -4.2], to: [0, 1.2, 1], height: 1.75, lens: 0.3 },
    bodies: [
      speaker(dice, -0.6, -0.22),
      speaker(dice, 0.6, 0.22),
      desk([0, 0, 0.42], [1.5, 0.42], top, lines),
    ],
  };
};

const panel: Composition = (dice, index) => {
  const { top, lines, ...place } = set(index, [
    [
      [-1.9, 2, 0],
      [1.1, 0.7, 0],
    ],
    [
      [1.9, 2, 0],
      [1.1, 0.7, 0],
    ],
  ]);
  return {
    ...place,
    ...{ from: [0.5, 1.7, -5], to: [0, 1.15, 1], height: 2.15, lens: 0.3 },
    bodies: [
      speaker(dice, -1.05, -0.3),
      speaker(dice, 0),
      speaker(dice, 1.05, 0.3),
      desk([0, 0, 0.42], [1.9, 0.42], top, lines),
    ],
  };
};

/** A commentator high above the field. */
const commentary: Composition = (dice, index) => {
  const fans = dice.of(['#C8202F', '#1459C7', '#0E9F6E', '#F2B01E']);
  const field = stadium({
    hour: index % 2 ? 'night' : 'day',
    fans: [fans],
    boards: ['#1459C7', '#F2B01E', '#E8433A'],
  });
  const counter = plain(paint('#23262E'), { shine: 0.5 });
  const z = -62;
  const sit = (x: number, turn: number) =>
    person({
      at: [x, z],
      heading: Math.PI + turn,
      lift: 15,
      pose: poses.sitTalk,
      looks: { ...looks(dice, dice.of(tops)), number: undefined, headset: '#15161C' },
    });
  const microphone = new Body(
    [
      limb([0.75, 15.8, z - 0.55], [0.62, 16.02, z - 0.5], 0.012, 0.012, counter),
      limb([0.62, 16.02, z - 0.5], [0.57, 16.1, z - 0.48], 0.03, 0.034, plain(paint('#E8433A'))),
    ],
    0.004,
  );
  return {
    ...{ backdrop: field, mood: moods[index % 2 ? 'night' : 'day'] },
    ...{ from: [0.3, 16.75, z - 3.6], to: [0, 16.1, z], height: 1.65, lens: 0.18 },
    bodies: [
      sit(-0.42, 0.35),
      sit(0.5, -0.25),
      microphone,
      new Body([
        box(frameAt([0, 15.77, z - 0.62]), [2.4, 0.03, 0.35], 0.01, counter),
        box(frameAt([0, 15.3, z - 0.8]), [2.4, 0.45, 0.05], 0.01, counter),
      ]),
    ],
  };
};

/** A presenter with the ball under discussion. */
const standing: Composition = (dice, index) => {
  const {
    top: _,
    lines: __,
    ...place
  } = set(index, [
    [
      [0.9, 1.75, 0],
      [1.9, 1.1, 0],
    ],
  ]);
  const ballAt: Vec = [0.62, 1.2, 0.6];
  return {
    ...place,
    ...{ from: [0.5, 1.35, -4], to: [0.25, 1.2, 1], height: 1.75, lens: 0.3 },
    bodies: [
      guest(
        dice,
        [-0.3, 1],
        Math.PI - 0.25,
        {
          ...poses.stand,
          hands: [
            [-0.42, 1.18, 0.34],
            [0.2, 1.05, 0.3],
          ],
        },
        dice.of(suits),
        { suit: true, long: dice.roll() < 0.5 },
      ),
      index % 2 ? basketball(ballAt) : football(ballAt),
    ],
  };
};

/** The picture of a game on a monitor: a field with two lanes, glowing figures, a map and bars of strength. */
const gameScreen = (seed: number): Screen => {
  const ground = paint(['#23507A', '#2F6B3E', '#5B357A', '#7A4A26'][seed % 4]!);
  const figures = Array.from({ length: 7 }, (_, index) => ({
    at: [0.15 + 0.7 * speckle(index, seed, 1), 0.25 + 0.5 * speckle(index, seed, 2)] as const,
    light: paint(index % 2 ? '#FF5A4D' : '#4DD8FF'),
  }));
  return (across, up) => {
    if (up > 0.9 && Math.abs(across - 0.5) < 0.3)
      return Math.abs(across - 0.5) < 0.03 ? [0.9, 0.8, 0.5] : paint(across < 0.5 ? '#2F8CFF' : '#F0483E');
    if (across > 0.82 && up < 0.3)
      return speckle(Math.floor(across * 60), Math.floor(up * 34), seed) > 0.8
        ? [0.9, 0.75, 0.3]
        : [0.03, 0.05, 0.09];
    if (up < 0.08 && Math.abs(across - 0.45) < 0.2)
      return Math.floor(across * 40) % 2 ? [0.75, 0.6, 0.25] : [0.04, 0.05, 0.08];
    const lane = Math.min(Math.abs(up - 0.2 - across * 0.55), Math.abs(up - 0.75 + across * 0.4));
    let colour = times(ground, 0.45 + 0.9 * cloud(across * 16, up * 9, seed));
    if (lane < 0.07) colour = between(colour, [0.5, 0.42, 0.3], 0.6);
    for (const { at, light } of figures) {
      const far = Math.hypot((across - at[0]) * 1.7, up - at[1]);
      if (far < 0.11) colour = between(colour, far < 0.035 ? [1, 1, 1] : light, clamp(1.15 - far * 10));
    }
    return colour;
  };
};

const neon = (index: number) => {
  const [from, to, lines] = [
    ['#2E1A6B', '#E43F9A', '#FF4FB8'],
    ['#0E3A7A', '#2BE0E0', '#3BD8FF'],
    ['#6B1A2E', '#FF8A3D', '#FF6A4D'],
    ['#1A5B3A', '#B8F24F', '#7CFF8A'],
  ][index % 4] as [string, string, string];
  return { from, to, lines };
};

/** A gamer behind the screen, lit by it. */
const gamer: Composition = (dice, index) => {
  const { from, to, lines } = neon(index);
  return {
    backdrop: room({
      wall: '#120E26',
      floor: '#0A0816',
      lines,
      screens: [{ at: [-1.4, 2], half: [1.2, 0.75], show: bandScreen(from, to), light: 1 }],
    }),
    mood: moods.neon,
    ...{ from: [-1.55, 1.4, -2.5], to: [-0.02, 1.16, 0.8], height: 1.32, lens: 0.25 },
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
const shoulder: Composition = (dice, index) => {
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
    ...{ from: [-0.85, 1.62, -2.1], to: [0.12, 1.16, 0.6], height: 1.3, lens: 0.12 },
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
const stage: Composition = (dice, index) => {
  const { from, to, lines } = neon(index);
  const [left, right] = [dice.of(tops), dice.of(tops)];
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
    ...{ from: [dice.between(-1, 1), 2, -8], to: [0, 1.65, 1], height: 3.9, lens: 0 },
    bodies: [...[0, 1].flatMap((place) => [...seat(-1, place), ...seat(1, place)]), table(-1), table(1)],
  };
};

/** The winners hold up the cup. */
const cup: Composition = (dice, index) => {
  const { from, to, lines } = neon(index + 2);
  const worn = tops[[0, 1, 5, 4][index % 4]!]!;
  return {
    backdrop: room({
      wall: '#120E26',
      floor: '#0A0816',
      lines,
      screens: [{ at: [0, 2.4], half: [2.6, 1.3], show: bandScreen(from, to), light: 0.9 }],
    }),
    mood: moods.neon,
    ...{ from: [0.4, 1, -5], to: [0, 1.55, 1], height: 2.55, lens: 0.25 },
    bodies: [
      guest(dice, [0, 1], Math.PI, poses.lift, worn),
      trophy([0, 2.02, 0.84], 0.85),
      guest(dice, [-0.95, 1.35], Math.PI - 0.2, poses.arms, worn),
      guest(dice, [0.95, 1.35], Math.PI + 0.2, poses.fist, worn),
    ],
  };
};

export const studioShots = { host, pair, panel, commentary, standing, gamer, shoulder, stage, cup };
export type StudioShot = keyof typeof studioShots;

export const studioScene = (dice: Dice, kind: StudioShot, index: number): Shot =>
  studioShots[kind](dice, index);
