// Football scenes for covers, news and clips.
import { Dice, matches, hours, player, either, moods, type Shot } from './world_cast';
import { type Hour, stadium, withNet } from './world_places';
import { poses, mirrored } from './world_poses';
import { football, goal } from './world_props';

/**
 * What each composition gets: the dice, plus the teams and the hour that footballScene has already
 * settled from the match number.
 */
interface Match {
  dice: Dice;
  home: (typeof matches)[number]['home'];
  away: (typeof matches)[number]['away'];
  hour: Hour;
}

/**
 * Takes three draws from the dice: two board colours, then the mowing. Race draws its position
 * before calling this and finish draws its side, so moving the call hands the draws out
 * differently. Listing home.main twice doubles its weight: stadium repeats the three fans and adds
 * three neutral shirts, so four shirts in nine are home.main and two are home.second.
 */
const common = ({ hour, home, away, dice }: Match) => ({
  mood: moods[hour],
  backdrop: stadium({
    hour,
    fans: [home.main, home.main, home.second],
    boards: [
      home.main,
      away.main,
      dice.of(['#1459C7', '#0E9F6E', '#E8433A']),
      dice.of(['#F2B01E', '#7A3FC0', '#101828']),
    ],
    mown: dice.of(['bands', 'checks', 'rings'] as const),
  }),
});

/**
 * Places use the pitch's own coordinates: x runs along the field with the goal lines at 52.5
 * either way, height comes second and z runs across. Players get only x and z, because height
 * comes from lift.
 */
type Composition = (match: Match) => Shot;

/** Two players race for the ball. */
const race: Composition = (match) => {
  const { dice, home, away } = match;
  // x and z move the group and the camera together, since the other places are offsets from them.
  // The framing hardly changes while another part of the stadium comes up behind it.
  const x = dice.between(-25, 30);
  const z = dice.between(-6, 10);
  return {
    ...common(match),
    from: [x + dice.between(-2.5, 2), dice.between(0.7, 1.7), z - 9],
    to: [x + 0.25, 1.02, z],
    height: 2.75,
    spread: 3.1,
    bodies: [
      player(dice, home, [x - 0.75, z], 1.55, either(dice, poses.run)),
      player(dice, away, [x + 0.75, z + 0.55], 1.75, either(dice, poses.sprint)),
      football([x + 1.45, 0.115, z - 0.35], dice.roll() * 3),
      player(dice, home, [x + 6, z + 14], 4.2, poses.jog),
      player(dice, away, [x - 5, z + 17], 2, poses.jog),
    ],
  };
};

/** The whole field as the main camera shows it. */
const overview: Composition = (match) => {
  const { dice, home, away } = match;
  const x = dice.of([-22, 20, 4, 27]);
  const ballAt: [number, number] = [x + dice.between(-5, 5), dice.between(-6, 8)];
  // Odd indices play for home and even ones for away, so 17 players split into 8 and 9. The home
  // player added on the ball below makes it nine each.
  const others = Array.from({ length: 17 }, (_, index) => {
    const spot: [number, number] = [x + dice.between(-15, 15), dice.between(-12, 16)];
    // Heading 0 looks along z, so the x difference goes first, unlike the usual order. A ball 3 to
    // the right at the same depth gives atan2(3, 0), a quarter turn to the right.
    const towards = Math.atan2(ballAt[0] - spot[0], ballAt[1] - spot[1]);
    return player(
      dice,
      index % 2 ? home : away,
      spot,
      towards,
      either(dice, dice.of([poses.run, poses.jog, poses.jog, poses.stand, poses.sprint])),
      { size: 1.25 },
    );
  });
  // A goal joins in only when x lies more than 15 from the middle: 20 and 27 bring the right one,
  // -22 the left one, and 4 shows midfield without any.
  return {
    ...common(match),
    from: [x * 0.55, dice.between(14, 19), -52],
    to: [x, 0, 1],
    height: dice.between(14, 17),
    lens: 0,
    bodies: [
      ...others,
      player(dice, home, [ballAt[0] - 0.9, ballAt[1]], 1.6, poses.run, { size: 1.25 }),
      football([ballAt[0], 0.18, ballAt[1]], 1, 0.19),
      ...(Math.abs(x) > 15 ? [goal(x > 0 ? 1 : -1)] : []),
    ],
  };
};

/** A shot at goal, seen from behind the striker. */
const finish: Composition = (match) => {
  const { dice, home, away } = match;
  // Multiplying the x values and headings by side lets one set of numbers serve both ends, while z
  // stays as it is. The ball at 49.2 is 3.3 short of the goal line.
  const side = dice.of([1, -1] as const);
  // Kept in a variable because withNet wraps its backdrop. A second call to common would draw
  // other boards and another mowing.
  const scene = common(match);
  const dive = side * dice.of([1, -1]) > 0 ? poses.dive : mirrored(poses.dive);
  // A copy, so the defender below still wears the away kit. The plain pattern also makes person
  // colour the sleeves with main instead of second. Shorts and socks can follow main only after it
  // has been drawn, hence the second spread further down.
  const keeper = {
    ...away,
    main: dice.of(['#3ED07A', '#F2D21E', '#FF7A2E']),
    second: '#1A1A20',
    pattern: 'plain' as const,
  };
  // The backdrop must come after the spread, or the one without a net would replace it.
  return {
    ...scene,
    backdrop: withNet(scene.backdrop, side),
    from: [side * 35, 1.9, dice.between(-4.2, -3)],
    to: [side * 49, 1.2, 0.6],
    height: 4.6,
    lens: 0.14,
    bodies: [
      player(dice, home, [side * 42.3, -0.9], (side * Math.PI) / 2 + 0.2, poses.follow),
      player(
        dice,
        { ...keeper, shorts: keeper.main, socks: keeper.main },
        [side * 51.6, 0.6],
        (-side * Math.PI) / 2,
        dive,
        { lift: 0.25, gloves: '#F4F4F4' },
      ),
      player(dice, away, [side * 45.5, 2.7], side * 0.6, poses.tackle),
      football([side * 49.2, 1.5, 1.5], 1),
      goal(side),
    ],
  };
};

/** The scorer runs off with spread arms, the others after him. */
const joy: Composition = (match) => {
  const { dice, home } = match;
  const x = dice.between(20, 40);
  // Chosen before the shot is built because the camera depends on it: for the kneeling pose the
  // target drops from 1.2 to 0.95.
  const main = dice.of([poses.wings, poses.knees, poses.fist, poses.arms]);
  // Half a turn faces the camera. Players left of the scorer turn slightly less and those on the
  // right slightly more, so all of them converge on him, and their larger z keeps them behind him.
  return {
    ...common(match),
    from: [x + dice.between(-1.5, 1.5), 1.1, 13.5],
    to: [x, main === poses.knees ? 0.95 : 1.2, 22],
    height: 2.7,
    bodies: [
      player(dice, home, [x, 22], Math.PI + dice.between(-0.35, 0.35), main),
      player(dice, home, [x - 1.35, 23.6], Math.PI - 0.35, poses.run),
      player(dice, home, [x + 1.5, 24], Math.PI + 0.4, either(dice, poses.arms)),
      player(dice, home, [x + 3.1, 26], Math.PI + 0.5, poses.sprint),
      player(dice, home, [x - 3.4, 26.5], Math.PI - 0.5, poses.jog),
    ],
  };
};

/** Heads rise for a corner. */
const corner: Composition = (match) => {
  const { dice, home, away } = match;
  const scene = common(match);
  // The two jumpers face each other with the ball between them at x 47.55. Their lifts differ,
  // 0.55 against 0.36, so the home player gets higher. withNet takes its default side, the right
  // end, which the positive x values rely on.
  return {
    ...scene,
    backdrop: withNet(scene.backdrop),
    from: [41.5, 1.3, -8],
    to: [47.2, 1.75, 0],
    height: 3.2,
    bodies: [
      player(dice, home, [47.1, 0], 1.2, poses.header, { lift: 0.55 }),
      player(dice, away, [47.75, 0.45], -1.6, poses.header, { lift: 0.36 }),
      player(dice, home, [45.9, 1.8], 1, poses.jog),
      player(dice, away, [48.9, 1.6], -2, poses.guard),
      player(dice, away, [45.6, -0.5], 1.5, poses.jog),
      football([47.55, 2.62, -0.1], 2),
      goal(),
    ],
  };
};

/** A wall waits for the free kick. */
const freeKick: Composition = (match) => {
  const { dice, home, away } = match;
  const scene = common(match);
  // The wall stands at z 0.2, 0.82, 1.44 and 2.06, facing back along x to the ball. Spreading
  // poses.stand copies it before the hands are replaced, so other scenes keep the shared pose.
  return {
    ...scene,
    backdrop: withNet(scene.backdrop),
    from: [23.5, 1.7, -2.6],
    to: [33.5, 1.1, 0.2],
    height: 3.9,
    lens: 0.12,
    bodies: [
      player(dice, home, [30.4, -0.7], 1.5, poses.strike),
      football([31.15, 0.115, -0.32], 0.7),
      ...[0, 1, 2, 3].map((index) =>
        player(dice, away, [39.2, 0.2 + index * 0.62], -Math.PI / 2, {
          ...poses.stand,
          hands: [
            [-0.05, 0.86, 0.16],
            [0.05, 0.84, 0.17],
          ],
        }),
      ),
      goal(),
    ],
  };
};

/** A sliding tackle takes the ball off a dribbler. */
const challenge: Composition = (match) => {
  const { dice, home, away } = match;
  const x = dice.between(-20, 20);
  return {
    ...common(match),
    from: [x + 1.2, 0.75, -9],
    to: [x + 0.1, 0.92, 0],
    height: 2.5,
    spread: 2.9,
    bodies: [
      player(dice, home, [x - 0.45, 0.2], 1.4, poses.sprint, { lift: 0.08 }),
      player(dice, away, [x + 1.25, -0.15], -1.45, poses.tackle),
      football([x + 0.42, 0.115, -0.45], 0.2),
      player(dice, away, [x - 4.5, 11], 1.2, poses.jog),
    ],
  };
};

/** One player comes towards the camera with the ball. */
const solo: Composition = (match) => {
  const { dice, home, away } = match;
  const x = dice.between(-20, 20);
  // The ball's z of -0.75 puts it between the player and the camera, and the two away players
  // follow at greater z.
  return {
    ...common(match),
    from: [x + dice.between(-1.6, 1.6), 0.6, -8],
    to: [x + 0.1, 1.02, 0],
    height: 2.45,
    bodies: [
      player(
        dice,
        home,
        [x, 0],
        Math.PI + dice.between(-0.5, 0.5),
        either(dice, dice.of([poses.run, poses.pass])),
      ),
      football([x + 0.2, 0.115, -0.75], dice.roll() * 3),
      player(dice, away, [x + 1.7, 2.4], Math.PI + 0.4, poses.run),
      player(dice, away, [x - 2.6, 6], Math.PI - 0.3, poses.jog),
    ],
  };
};

/** Players stand in a row before the match. */
const lineUp: Composition = (match) => {
  const { dice, home } = match;
  // Steps of 0.7 leave room between the shoulders. Each player draws a pose separately, so the row
  // is mixed.
  const row = [-2.1, -1.4, -0.7, 0, 0.7, 1.4, 2.1];
  return {
    ...common(match),
    from: [-3.2, 1.6, -6.2],
    to: [-0.1, 1.22, 0],
    height: 2.35,
    bodies: row.map((x) =>
      player(dice, home, [x, 0], Math.PI + 0.1, dice.of([poses.stand, poses.handsOnHips])),
    ),
  };
};

/** A keeper waits on his line. */
const keeper: Composition = (match) => {
  const { dice, away } = match;
  const scene = common(match);
  const worn = {
    ...away,
    main: dice.of(['#3ED07A', '#F2D21E', '#FF7A2E', '#9B6CF0']),
    second: '#1A1A20',
    pattern: 'plain' as const,
  };
  return {
    ...scene,
    backdrop: withNet(scene.backdrop),
    from: [44.5, 1.15, -0.8],
    to: [52, 1.12, 0],
    height: 2.9,
    bodies: [
      player(dice, { ...worn, shorts: worn.main, socks: worn.main }, [51.8, 0.1], -Math.PI / 2, poses.ready, {
        gloves: '#F4F4F4',
      }),
      goal(),
    ],
  };
};

/** The ball rests on the grass before the stands. */
const restingBall: Composition = (match) => ({
  ...common(match),
  from: [-0.5, 0.28, -1.5],
  to: [0.1, 0.17, 0],
  height: 0.62,
  lens: 0.35,
  bodies: [football([0, 0.115, 0], match.dice.roll() * 3)],
});

/**
 * The keys of this table become the type FootballShot, so a composition added here can be asked
 * for by name at once.
 */
const footballShots = {
  race,
  overview,
  finish,
  joy,
  corner,
  freeKick,
  challenge,
  solo,
  lineUp,
  keeper,
  restingBall,
};

export type FootballShot = keyof typeof footballShots;

export function footballScene(dice: Dice, kind: FootballShot, match: number): Shot {
  // Teams and hour wrap round their lists separately: with five matches and four hours, say, match
  // 7 would take entry 2 and hour 3. The number must be whole and not negative, because a negative
  // remainder finds no entry and the destructuring throws.
  const { home, away } = matches[match % matches.length]!;
  return footballShots[kind]({ dice, home, away, hour: hours[match % hours.length]! });
}
