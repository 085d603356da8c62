// Studios, commentary boxes and gaming stages for covers, news and clips.
import { gamingShots } from './world_gaming';
import { plain, limb, box, frameAt, Body } from './world_bodies';
import { looks, Dice, moods, type Shot, type SetShot, tops, guest } from './world_cast';
import { type Kit } from './world_dress';
import { person } from './world_people';
import { stadium } from './world_places';
import { poses } from './world_poses';
import { football, basketball, desk } from './world_props';
import { type Screen, pitchScreen, bandScreen, room } from './world_rooms';
import { type Vec, paint } from './world_space';

/**
 * Only the two main colours vary; the rest of the outfit is the same near-black for each suit.
 */
const suit = (main: string, second: string): Kit => ({
  main,
  second,
  shorts: '#16181F',
  socks: '#16181F',
  boots: '#1B1B1F',
});
const suits = [
  suit('#1B2A4E', '#B3262E'),
  suit('#33373F', '#2F6FC0'),
  suit('#5A1F2C', '#23252E'),
  suit('#6B7280', '#1F2937'),
  suit('#0F4C45', '#D9A441'),
  suit('#C9B79C', '#4A2E1E'),
];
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

/**
 * Speakers sit at depth 1 and the studio cameras stand at negative depths, so a heading of
 * `Math.PI` faces the camera and `turn` swings away from that. Arguments are worked out from left
 * to right: pose, then suit, then hair length. Adding or moving a roll changes what the later ones
 * receive.
 */
const speaker = (dice: Dice, x: number, turn = 0): Body =>
  guest(dice, [x, 1], Math.PI + turn, dice.roll() < 0.5 ? poses.sit : poses.sitTalk, dice.of(suits), {
    suit: true,
    long: dice.roll() < 0.4,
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
  // Numbers past the end start again: 7 gives 7 % 6 = 1, the second set. A negative number would
  // find nothing and fail here, as the `!` only quiets the type checker.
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
  // `lines` and `top` are not part of a shot. They are handed back so that the desk can match the
  // set, and callers take them out before spreading the rest.
  return { backdrop, mood: moods.studio, lines, top };
};

const host: SetShot = (dice, index) => {
  // The screen sits to the left, from -2.6 to 0.1, while the speaker is at 0.25, so the picture
  // shows beside the host and not behind.
  const { top, lines, ...place } = set(index, [
    [
      [-1.25, 1.9, 0],
      [1.35, 0.8, 0],
    ],
  ]);
  return {
    ...place,
    from: [0.35, 1.45, -3.6],
    to: [-0.12, 1.25, 1],
    height: 1.18,
    lens: 0.3,
    bodies: [speaker(dice, 0.25, dice.between(-0.2, 0.15)), desk([0.1, 0, 0.42], [1.2, 0.4], top, lines)],
  };
};

const pair: SetShot = (dice, index) => {
  const { top, lines, ...place } = set(index);
  // `from` is worked out before `bodies`, so the camera's sideways place uses the dice before the
  // two speakers do.
  return {
    ...place,
    from: [dice.between(-0.8, 0.8), 1.5, -4.2],
    to: [0, 1.2, 1],
    height: 1.75,
    lens: 0.3,
    bodies: [
      speaker(dice, -0.6, -0.22),
      speaker(dice, 0.6, 0.22),
      desk([0, 0, 0.42], [1.5, 0.42], top, lines),
    ],
  };
};

const panel: SetShot = (dice, index) => {
  // The screens cover -3 to -0.8 and 0.8 to 3, leaving a gap of 1.6 behind the middle speaker.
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
    from: [0.5, 1.7, -5],
    to: [0, 1.15, 1],
    height: 2.15,
    lens: 0.3,
    bodies: [
      speaker(dice, -1.05, -0.3),
      speaker(dice, 0),
      speaker(dice, 1.05, 0.3),
      desk([0, 0, 0.42], [1.9, 0.42], top, lines),
    ],
  };
};

/** A commentator high above the field. */
const commentary: SetShot = (dice, index) => {
  const fans = dice.of(['#C8202F', '#1459C7', '#0E9F6E', '#F2B01E']);
  // The same odd or even test picks the hour here and the mood below. Both must change together,
  // or the light would not fit the stadium.
  const field = stadium({
    hour: index % 2 ? 'night' : 'day',
    fans: [fans],
    boards: ['#1459C7', '#F2B01E', '#E8433A'],
  });
  const counter = plain(paint('#23262E'), { shine: 0.5 });
  // People, microphone, counter and camera all take their depth from `z`, so the box can be moved
  // as one. Heights are written out separately: a new `lift` needs the other heights changed by
  // the same amount.
  const z = -62;
  const sit = (x: number, turn: number) =>
    person({
      at: [x, z],
      heading: Math.PI + turn,
      lift: 15,
      pose: poses.sitTalk,
      looks: { ...looks(dice, dice.of(tops)), number: undefined, headset: '#15161C' },
    });
  // The stalk starts at 15.8, exactly the top of the counter (15.77 + 0.03), and the red head
  // begins where the stalk ends.
  const microphone = new Body(
    [
      limb([0.75, 15.8, z - 0.55], [0.62, 16.02, z - 0.5], 0.012, 0.012, counter),
      limb([0.62, 16.02, z - 0.5], [0.57, 16.1, z - 0.48], 0.03, 0.034, plain(paint('#E8433A'))),
    ],
    0.004,
  );
  return {
    backdrop: field,
    mood: moods[index % 2 ? 'night' : 'day'],
    from: [0.3, 16.75, z - 3.6],
    to: [0, 16.1, z],
    height: 1.65,
    lens: 0.18,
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
const standing: SetShot = (dice, index) => {
  // There is no desk in this scene, so both desk colours are dropped and `place` keeps just the
  // backdrop and mood.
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
  // The presenter uses a copy of `stand` with the hands replaced; the spread must come first, or
  // the old hands would win. The ball follows the set number, not the dice: set 4 shows a football
  // and set 1 a basketball.
  return {
    ...place,
    from: [0.5, 1.35, -4],
    to: [0.25, 1.2, 1],
    height: 1.75,
    lens: 0.3,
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

/**
 * The keys of this table are the names allowed after `s:` in the scene list, so a new shot needs
 * only an entry here to become usable. The gaming shots come last and would replace a studio shot
 * of the same name.
 */
const studioShots = { host, pair, panel, commentary, standing, ...gamingShots };
export type StudioShot = keyof typeof studioShots;

export const studioScene = (dice: Dice, kind: StudioShot, index: number): Shot =>
  studioShots[kind](dice, index);
