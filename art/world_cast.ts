// What the covers have in common: kits, faces, light, and how the camera frames a scene.
import { Body } from './world_bodies';
import { type Light, type Scene, photograph } from './world_camera';
import { type Kit, type Looks } from './world_dress';
import { type Standing, person } from './world_people';
import { type Backdrop, type Hour } from './world_places';
import { type Pose, mirrored } from './world_poses';
import { type Vec, type Rgb, minus, length, unit, speckle } from './world_space';

/** Repeatable choices for one picture. */
export class Dice {
  private rolled = 0;
  constructor(private readonly seed: number) {}
  /** From 0 to 1. */
  roll(): number {
    // Each call moves the counter on, so a picture repeats with the same seed and the same order
    // of rolls. One roll more or less changes the choices after it.
    return speckle(this.seed, ++this.rolled, 40);
  }
  between(low: number, high: number): number {
    return low + (high - low) * this.roll();
  }
  /**
   * Each place in the list has the same chance, so an item written twice comes up twice as often.
   * The list must not be empty, or undefined comes back as a T.
   */
  of<T>(items: readonly T[]): T {
    return items[Math.floor(this.roll() * items.length)]!;
  }
}

/**
 * Shorts and socks that are left out take the main colour: '#1B3F94', '#F4F4F4', 'plain' gives one
 * blue from shirt to socks.
 */
const kit = (main: string, second: string, pattern: Kit['pattern'], shorts = main, socks = main): Kit => ({
  main,
  second,
  pattern,
  shorts,
  socks,
});

/** Two sides that are easily told apart, with the colours of the home crowd. */
export const matches: { home: Kit; away: Kit }[] = [
  { home: kit('#C4202E', '#F4F4F4', 'plain', '#F4F4F4'), away: kit('#1B3F94', '#F4F4F4', 'plain') },
  {
    home: kit('#1E56B5', '#6FD0E8', 'stripes', '#16264F'),
    away: kit('#F2B824', '#1D1D22', 'shoulders', '#1D1D22', '#F2B824'),
  },
  {
    home: kit('#F3F3F1', '#111318', 'plain', '#111318', '#F3F3F1'),
    away: kit('#1F9A8A', '#123B44', 'stripes', '#123B44'),
  },
  {
    home: kit('#15804A', '#E9D75A', 'hoops', '#0E5230'),
    away: kit('#E9681E', '#14161C', 'plain', '#14161C', '#E9681E'),
  },
  {
    home: kit('#7CC4EC', '#F6F6F6', 'plain', '#F6F6F6', '#7CC4EC'),
    away: kit('#8E1730', '#E8C36A', 'plain'),
  },
  { home: kit('#5B2A8C', '#F4D58A', 'sash'), away: kit('#F4F4F2', '#1D7A4B', 'shoulders', '#F4F4F2') },
  { home: kit('#1B1C22', '#F0B33A', 'shoulders'), away: kit('#D8324A', '#F4F4F4', 'halves', '#F4F4F4') },
  {
    home: kit('#F0C419', '#5A2E8C', 'plain', '#3D2068', '#F0C419'),
    away: kit('#163E8C', '#6FB8EA', 'hoops'),
  },
  {
    home: kit('#E8551F', '#FFFFFF', 'plain', '#22242C', '#E8551F'),
    away: kit('#0E8C86', '#F3F3F3', 'plain'),
  },
  { home: kit('#A01830', '#E9B949', 'stripes', '#5E0F1E'), away: kit('#F3F3F3', '#C79A3E', 'sash') },
];

/**
 * Night stands here three times and day twice, so an even pick from the list meets them more
 * often.
 */
export const hours: Hour[] = ['night', 'day', 'dusk', 'night', 'rain', 'day', 'night'];

/**
 * Runs from light to dark, and looks relies on that: indexes above 4, the last three, get one dark
 * hair colour and their own cuts. A new tone has to go in at its right place.
 */
const skins = ['#F0C3A0', '#E8B48C', '#E3AC82', '#EDBD93', '#D59C70', '#B5794E', '#8D5B3E', '#6C432D'];
const hairs = ['#1B181B', '#1E1A1D', '#2A2021', '#17161A', '#3B2A23', '#5B3A25', '#B98545'];

export function looks(dice: Dice, worn: Kit, more: Partial<Looks> = {}): Looks {
  const skin = dice.of(skins);
  const dark = skins.indexOf(skin) > 4;
  // Rolled from top to bottom; a light skin costs one roll more, for the hair. Values set in
  // `more` are still rolled before they are replaced, so overriding them doesn't shift later
  // choices. Numbers run from 1 to 29.
  return {
    kit: worn,
    skin,
    hair: dark ? '#17131A' : dice.of(hairs),
    cut: dice.of(
      dark ? (['crop', 'curls', 'crop'] as const) : (['short', 'quiff', 'short', 'crop', 'band'] as const),
    ),
    beard: dice.roll() < 0.25,
    number: 1 + Math.floor(dice.roll() * 29),
    ...more,
  };
}

/** Someone on the field; the rest of their looks is left to chance. */
export function player(
  dice: Dice,
  worn: Kit,
  at: [x: number, z: number],
  heading: number,
  pose: Pose,
  more: Partial<Omit<Standing, 'looks'> & Looks> = {},
): Body {
  // Lift and size go to the person as a whole; what remains overrides the looks. Giving a size
  // skips its roll, which shifts the later ones.
  const { lift, size, ...looked } = more;
  return person({
    at,
    heading,
    pose,
    lift,
    size: size ?? dice.between(0.97, 1.05),
    looks: looks(dice, worn, looked),
  });
}

export const either = (dice: Dice, pose: Pose): Pose => (dice.roll() < 0.5 ? pose : mirrored(pose));

/**
 * Only the proportions of x, y and z matter, as unit brings them to length 1. A lamp's strength
 * lies in its colour, which may go above 1.
 */
const lamp = (x: number, y: number, z: number, colour: Rgb, shadow = false): Light => ({
  direction: unit([x, y, z]),
  colour,
  shadow,
});

export type Mood = Pick<Scene, 'lights' | 'sky' | 'ground' | 'tint' | 'exposure'>;

export const moods: Record<Hour | 'hall' | 'studio' | 'neon', Mood> = {
  night: {
    lights: [lamp(-0.55, 0.75, -0.5, [1.5, 1.5, 1.55], true), lamp(0.6, 0.7, 0.5, [0.9, 0.95, 1.1], true)],
    sky: [0.42, 0.47, 0.56],
    ground: [0.1, 0.2, 0.08],
  },
  day: {
    lights: [lamp(0.5, 0.8, -0.45, [2.5, 2.3, 1.95], true)],
    sky: [0.55, 0.68, 0.85],
    ground: [0.16, 0.26, 0.1],
    exposure: 0.95,
  },
  dusk: {
    lights: [lamp(-0.75, 0.34, 0.45, [1.9, 1.2, 0.7], true), lamp(0.4, 0.7, -0.6, [0.85, 0.8, 0.95])],
    sky: [0.52, 0.48, 0.6],
    ground: [0.16, 0.17, 0.08],
    tint: [1.07, 0.98, 0.9],
  },
  rain: {
    lights: [lamp(-0.3, 0.9, -0.4, [1.1, 1.2, 1.3], true), lamp(0.5, 0.5, 0.6, [0.7, 0.8, 0.95])],
    sky: [0.6, 0.66, 0.74],
    ground: [0.12, 0.17, 0.1],
    tint: [0.95, 1, 1.06],
  },
  hall: {
    lights: [lamp(-0.4, 0.85, -0.45, [1.7, 1.65, 1.6], true), lamp(0.6, 0.6, 0.5, [0.8, 0.85, 1])],
    sky: [0.42, 0.42, 0.48],
    ground: [0.3, 0.2, 0.12],
  },
  studio: {
    lights: [lamp(-0.5, 0.6, -0.8, [1.35, 1.3, 1.25], true), lamp(0.7, 0.4, 0.5, [0.6, 0.8, 1.2])],
    sky: [0.42, 0.44, 0.5],
    ground: [0.2, 0.2, 0.24],
  },
  neon: {
    lights: [
      lamp(-0.8, 0.35, -0.4, [1, 0.3, 0.95]),
      lamp(0.8, 0.35, -0.35, [0.2, 0.7, 1.15]),
      lamp(0, 0.7, -0.7, [1.15, 1.1, 1.15], true),
    ],
    sky: [0.22, 0.2, 0.36],
    ground: [0.12, 0.08, 0.2],
    exposure: 0.85,
  },
};

export interface Shot {
  from: Vec;
  /**
   * Also the point of focus: shoot measures the distance from `from` to here, so moving either one
   * changes what is sharp.
   */
  to: Vec;
  /** Metres that the picture shows from bottom to top at `to`. */
  height: number;
  backdrop: Backdrop;
  mood: Mood;
  bodies: Body[];
  /** Metres that have to fit from side to side, where the picture stands upright. */
  spread?: number;
  lens?: number;
}

/** Upright pictures show more above and below, so that the people keep their width. */
export function shoot(shot: Shot, width: number, height: number, quality?: number): Buffer {
  const { from, to, backdrop, bodies, mood, lens = 1 } = shot;
  const focus = length(minus(to, from));
  // The larger need wins. With height 2 and no spread an upright picture shows 2.7 metres; a
  // spread of 2.5 at 1000 by 1600 asks for 4 and gets it.
  const upright = Math.max(shot.height * 1.35, ((shot.spread ?? 0) * height) / width);
  // A square picture keeps the plain height, and one wider than 2 to 1 is framed a little tighter.
  const seen = height > width ? upright : shot.height * (width / height > 2 ? 0.92 : 1);
  // Half the height over the distance gives half the angle; 360 / Math.PI doubles it and turns it
  // into degrees. Seeing 4 metres from 2 away makes 90.
  const angle = (Math.atan(seen / 2 / focus) * 360) / Math.PI;
  return photograph(
    { eye: from, target: to, angle, focus, lens, bodies, backdrop, ...mood },
    width,
    height,
    quality,
  );
}

/** A scene in a studio or on a stage; `index` chooses the set. */
export type SetShot = (dice: Dice, index: number) => Shot;

export const tops: Kit[] = ['#D8324A', '#1E56B5', '#15161C', '#F3F3F1', '#15804A', '#E9A21E', '#6B3FC0'].map(
  (main) => ({
    main,
    second: main,
    pattern: 'plain',
    shorts: '#20242E',
    socks: '#20242E',
  }),
);

export const colourful = tops.filter(({ main }) => main !== '#F3F3F1');

/**
 * The undefined number comes before `more`, so guests have none unless the caller gives one. looks
 * has rolled it all the same, so the dice move on as they do for a player's looks.
 */
export const guest = (
  dice: Dice,
  at: [number, number],
  heading: number,
  pose: Pose,
  worn: Kit,
  more: Partial<Looks> = {},
) => person({ at, heading, pose, looks: { ...looks(dice, worn), number: undefined, ...more } });
