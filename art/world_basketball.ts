// Basketball scenes for covers, news and clips.
import { Dice, player, either, moods, type Shot } from './world_cast';
import { type Kit } from './world_dress';
import { hall } from './world_places';
import { poses, mirrored } from './world_poses';
import { basketball, basket } from './world_props';

const kit = (main: string, second: string): Kit => ({
  main,
  second,
  pattern: 'plain',
  shorts: main,
  socks: '#F2F2F2',
  boots: second,
  sleeveless: true,
});

/**
 * `zone` goes to hall as the colour for fans, boards and floor zone alike. A row without `wood`
 * hands over undefined there.
 */
const matches: { home: Kit; away: Kit; zone: string; wood?: string }[] = [
  { home: kit('#F4F4F2', '#5A2A86'), away: kit('#C8202F', '#15151A'), zone: '#5A2A86' },
  { home: kit('#1D4FA6', '#F3A92B'), away: kit('#F4F4F2', '#0E7A5A'), zone: '#1D4FA6' },
  { home: kit('#15161C', '#E0B04A'), away: kit('#F2F2F0', '#C8202F'), zone: '#23252E', wood: '#C89A66' },
  { home: kit('#0E7A5A', '#F4F4F4'), away: kit('#F2B824', '#1B2A5A'), zone: '#0E6B4F', wood: '#DDB27A' },
  { home: kit('#E4572A', '#1C2230'), away: kit('#6FB4E8', '#F6F6F6'), zone: '#C9461E' },
  { home: kit('#F4F4F2', '#C0233A'), away: kit('#27346E', '#F0F0F0'), zone: '#A81C32', wood: '#D6A26A' },
  { home: kit('#2BA5B8', '#16202C'), away: kit('#F4F4F4', '#E4572A'), zone: '#167C8C' },
  { home: kit('#8E1730', '#F0D08A'), away: kit('#20242E', '#8FD0F2'), zone: '#7A1329', wood: '#E0BB86' },
];

interface Match {
  dice: Dice;
  home: Kit;
  away: Kit;
  place: Pick<Shot, 'backdrop' | 'mood'>;
}
type Composition = (match: Match) => Shot;

/**
 * The camera's x of 6.4 to 7.6 is the one thing rolled for the framing. That roll comes before the
 * players' own, so moving or dropping it changes their looks for the same seed.
 */
const dunk: Composition = ({ dice, home, away, place }) => ({
  ...place,
  from: [6.4 + dice.between(0, 1.2), 1.5, -7],
  to: [11.4, 2.25, 0],
  height: 3.5,
  lens: 0.8,
  bodies: [
    player(dice, home, [11.45, -0.05], 1.57, poses.dunk, { lift: 0.98, size: 1.06 }),
    player(dice, away, [10.3, 1.1], 1.4, poses.guard, { size: 1.05 }),
    basketball([11.98, 3.33, -0.3]),
    basket(),
  ],
});

const layup: Composition = ({ dice, home, away, place }) => ({
  ...place,
  from: [13.6, 1.3, -6.6],
  to: [11.2, 2, 0],
  height: 3.3,
  lens: 0.8,
  bodies: [
    player(dice, home, [10.75, -0.25], 1.35, poses.layup, { lift: 0.5, size: 1.06 }),
    player(dice, away, [11.75, 0.7], -1.6, poses.header, { lift: 0.3, size: 1.06 }),
    basketball([11.15, 3.02, -0.5]),
    basket(),
  ],
});

const duel: Composition = ({ dice, home, away, place }) => {
  // Camera, target, players and ball all hang on this x, so the group slides along the court
  // without changing its own layout.
  const x = dice.between(-3, 4);
  // `spread` matters for upright pictures: at 2 wide by 3 high, 2.5 metres across need 3.75 in
  // height, more than the 2.55 * 1.35 = 3.44 that shoot would take otherwise.
  return {
    ...place,
    from: [x + dice.between(-1.5, 1.5), 1.25, -7.6],
    to: [x + 0.1, 1.05, 0],
    height: 2.55,
    spread: 2.5,
    bodies: [
      player(dice, home, [x - 0.65, 0], 1.5, poses.dribble, { size: 1.05 }),
      player(dice, away, [x + 0.85, 0.35], -1.7, poses.guard, { size: 1.05 }),
      basketball([x + 0.02, 0.52, -0.5]),
      player(dice, away, [x + 4, 4], -2, poses.jog),
    ],
  };
};

const jumpShot: Composition = ({ dice, home, away, place }) => {
  // The basket stays where it is while the shooter moves, so x also sets the length of the throw.
  const x = dice.between(3.5, 6);
  return {
    ...place,
    from: [x - 4.2, 1.1, -6.4],
    to: [x + 0.35, 1.75, 0],
    height: 3.1,
    bodies: [
      player(dice, home, [x - 0.2, 0], 1.35, poses.shot, { lift: 0.42, size: 1.05 }),
      player(dice, away, [x + 1.05, 0.3], -1.6, either(dice, poses.fist), { lift: 0.28, size: 1.05 }),
      basketball([x + 0.1, 2.72, -0.05]),
      basket(),
    ],
  };
};

const overview: Composition = ({ dice, home, away, place }) => {
  // One roll picks the half of the court. Whatever lies along x is multiplied by it, while z stays
  // as it is.
  const side = dice.of([1, -1] as const);
  // x and z as they are for side 1. The fifth spot is the dribbler's: index 4 below picks his
  // pose, and the ball at 4.85 lies just beyond his 4.4, so these must change together.
  const spots: [number, number][] = [
    [5, -4.6],
    [6.6, 3.6],
    [9.2, -1.4],
    [10.6, 2.4],
    [4.4, 0.2],
  ];
  return {
    ...place,
    from: [side * 1.5, 6.4, -16],
    to: [side * 7.2, 0.9, 0],
    height: 6.6,
    lens: 0,
    bodies: [
      ...spots.flatMap(([x, z], index) => {
        // Points from the player to x 12.4, z 0 on the chosen side. For the spot [5, -4.6] and
        // side 1 this is atan2(7.4, 4.6), about 1.01. The defender stands 1.1 farther out along x
        // and gets half a turn more, so he looks back at the attacker.
        const heading = Math.atan2(side * 12.4 - side * x, -z);
        return [
          player(
            dice,
            home,
            [side * x, z],
            heading,
            index === 4 ? poses.dribble : dice.of([poses.jog, poses.stand, poses.guard]),
          ),
          player(
            dice,
            away,
            [side * (x + 1.1), z * 0.85 + 0.2],
            heading + Math.PI,
            dice.of([poses.guard, poses.guard, poses.ready]),
          ),
        ];
      }),
      basketball([side * 4.85, 0.6, -0.1]),
      basket(side),
    ],
  };
};

const joy: Composition = ({ dice, home, place }) => {
  // The headings below lie around Math.PI, which turns the players towards negative z, where the
  // camera stands.
  const x = dice.between(-4, 4);
  return {
    ...place,
    from: [x + dice.between(-1, 1), 1, -7.5],
    to: [x, 1.3, 0],
    height: 2.7,
    bodies: [
      player(
        dice,
        home,
        [x, 0],
        Math.PI + dice.between(-0.3, 0.3),
        dice.of([poses.fist, poses.arms, mirrored(poses.fist)]),
        { size: 1.05 },
      ),
      player(dice, home, [x - 1.25, 1.3], Math.PI - 0.4, poses.arms),
      player(dice, home, [x + 1.3, 1.6], Math.PI + 0.4, either(dice, poses.fist)),
      player(dice, home, [x + 2.9, 3], Math.PI + 0.4, poses.jog),
    ],
  };
};

const tipOff: Composition = ({ dice, home, away, place }) => ({
  ...place,
  from: [0.4, 1.1, -8],
  to: [0, 1.75, 0],
  height: 3.4,
  bodies: [
    player(dice, home, [-0.42, 0], 1.5, poses.dunk, { lift: 0.45, size: 1.07 }),
    player(dice, away, [0.42, 0], -1.5, mirrored(poses.dunk), { lift: 0.4, size: 1.07 }),
    basketball([0.02, 3.05, -0.1]),
    player(dice, home, [-2.2, 2.4], 1.9, poses.ready),
    player(dice, away, [2.3, 2.2], -1.9, poses.ready),
  ],
});

/**
 * A close view, 0.68 metres from bottom to top. Blur grows quickly at so short a focus, and the
 * weak lens of 0.35 holds it back.
 */
const restingBall: Composition = ({ dice, place }) => ({
  ...place,
  from: [9.4, 0.3, -1.6],
  to: [10, 0.2, 0],
  height: 0.68,
  lens: 0.35,
  bodies: [basketball([10, 0.125, 0], dice.roll() * 3), basket()],
});

/**
 * BasketballShot is drawn from these keys, so a composition can be asked for as soon as it is
 * added here.
 */
const basketballShots = { dunk, layup, duel, jumpShot, overview, joy, tipOff, restingBall };

export type BasketballShot = keyof typeof basketballShots;

export function basketballScene(dice: Dice, kind: BasketballShot, match: number): Shot {
  // Counts round the list: with eight pairs, match 9 gives the second. It has to be a whole number
  // from zero up, as a negative remainder would find no row.
  const { home, away, zone, wood } = matches[match % matches.length]!;
  const backdrop = hall({
    fans: [home.main, zone, home.second],
    boards: [zone, home.second, '#E8433A', '#1459C7'],
    zone,
    wood,
  });
  return basketballShots[kind]({ dice, home, away, place: { backdrop, mood: moods.hall } });
}
