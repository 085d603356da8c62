// Plays a football match from whistle to whistle, with extra time and a shoot-out where a cup asks for them.
import {
  pickEarly,
  sides,
  tally,
  type FootballKind,
  type Happening,
  type Lineup,
  type Play,
  type Player,
  type Side,
  type Stretch,
  type Teams,
} from './play';
import type { Random } from './random';

const MINUTE = 60;
/**
 * Lengths include stoppage time, so a half lasts longer than the 45 minutes it stands for; minutes
 * holds the range on the match clock.
 */
const halves: Stretch[] = [
  { length: 46 * MINUTE, status: 2, text: '上半场', playing: true, minutes: [0, 45] },
  { length: 15 * MINUTE, status: 3, text: '中场', playing: false },
  { length: 49 * MINUTE, status: 4, text: '下半场', playing: true, minutes: [45, 90] },
];
const extraTime: Stretch = {
  length: 31 * MINUTE,
  status: 5,
  text: '加时',
  playing: true,
  minutes: [90, 120],
};
const shootout: Stretch = { length: 10 * MINUTE, status: 7, text: '点球大战', playing: true };

export const firstHalf = halves[0].length;
/**
 * Half-time is left out: happenings are timed in seconds of play, and the second half runs from
 * 2760 to 5700.
 */
export const regularTime = halves[0].length + halves[2].length;
const withExtraTime = regularTime + extraTime.length;

/**
 * Defenders first, forwards last, and what stands between is midfield. The numbers add up to ten,
 * as the goalkeeper isn't named.
 */
export const footballFormations = ['4-3-3', '4-4-2', '4-2-3-1', '3-5-2', '5-3-2', '3-4-3'];

/**
 * These 21 players fill any of the formations, which ask for at most five defenders, five
 * midfielders and three forwards. At least one goalkeeper and two of each other position remain
 * for the bench.
 */
export function footballPositions(): string[] {
  const line = (position: string, count: number) => Array<string>(count).fill(position);
  return [...line('门将', 2), ...line('后卫', 7), ...line('中场', 7), ...line('前锋', 5)];
}

/** How often things happen on one side in ninety minutes. */
const rates: [kind: FootballKind, low: number, high: number][] = [
  ['attack', 40, 70],
  ['dangerousAttack', 18, 40],
  ['shotSaved', 1, 5],
  ['shotWide', 3, 8],
  ['corner', 2, 8],
  ['yellow', 0, 3],
];

/**
 * Works in two passes. First it draws what happens, on which side and when; only after sorting
 * does castPlayers name the players, because who is on the pitch depends on what came before.
 */
export function playFootball(random: Random, teams: Teams, isCup: boolean): Play {
  const lineups = {
    home: lineUp(teams.squads.home, teams.formations.home),
    away: lineUp(teams.squads.away, teams.formations.away),
  };
  const strength = { home: random.int(85, 130) / 100, away: random.int(70, 115) / 100 };
  const happenings: Happening[] = [];
  // The end is left out, so nothing falls on the first second of the next stretch.
  const add = (kind: FootballKind, side: Side, from: number, to: number, score = 0) =>
    happenings.push({ at: random.int(from, to - 1), side, kind, score });
  const stretches = [...halves];

  for (const side of sides) {
    for (const [kind, low, high] of rates) {
      // A stronger side attacks and shoots more often but isn't booked more: 50 attacks at
      // strength 1.2 become 60.
      const count = Math.round(random.int(low, high) * (kind === 'yellow' ? 1 : strength[side]));
      for (let i = 0; i < count; i++) add(kind, side, MINUTE, regularTime);
    }
    // The product of two random numbers favours low scores. With 0.5 twice and strength 1 it is
    // floor(1.25 + 0.35) = 1; even at strength 1.3 there are no more than 6.
    const goals = Math.floor(random.next() * random.next() * 5 * strength[side] + 0.35);
    for (let i = 0; i < goals; i++) add('goal', side, 2 * MINUTE, regularTime, 1);
    // A missed penalty is kept as well, with score 0.
    if (random.chance(0.13)) add('penalty', side, 9 * MINUTE, regularTime, random.chance(0.78) ? 1 : 0);
    if (random.chance(0.06)) add('red', side, 20 * MINUTE, regularTime);
    for (let i = random.int(3, 5); i > 0; i--) add('substitution', side, 56 * MINUTE, 88 * MINUTE);
  }

  // Outside a cup a match may end level. In a cup extra time follows, and the second check below
  // counts its goals too.
  if (isCup && isLevel(happenings)) {
    stretches.push(extraTime);
    for (const side of sides) {
      for (let i = random.int(8, 16); i > 0; i--) add('attack', side, regularTime, withExtraTime);
      for (let i = random.int(3, 9); i > 0; i--) add('dangerousAttack', side, regularTime, withExtraTime);
      for (let i = random.int(0, 2); i > 0; i--) add('shotSaved', side, regularTime, withExtraTime);
      if (random.chance(0.3)) add('goal', side, regularTime, withExtraTime, 1);
    }
    if (isLevel(happenings)) {
      stretches.push(shootout);
      happenings.push(...shootPenalties(random));
    }
  }
  // castPlayers walks the list once from front to back, so it has to be in order of time.
  happenings.sort((a, b) => a.at - b.at);
  return { stretches, happenings: castPlayers(random, happenings, lineups), lineups };
}

function isLevel(happenings: Happening[]) {
  const { home, away } = tally(happenings);
  return home.score === away.score;
}

/** In turns, until the other side can't catch up or, after five each, one is ahead. */
function shootPenalties(random: Random): Happening[] {
  const kicks: Happening[] = [];
  const goals = { home: 0, away: 0 };
  // The last of 18 kicks comes 20 + 17 * 32 = 564 seconds into the shoot-out, which still fits its
  // ten minutes.
  for (let kick = 0; kick < 18; kick++) {
    const side = sides[kick % 2];
    const isLast = kick === 17;
    // The final kick belongs to the away side and must decide: it goes in when the score is level
    // and misses when the home side is ahead.
    const score = isLast ? Number(goals.home === goals.away) : Number(random.chance(0.74));
    goals[side] += score;
    kicks.push({ at: withExtraTime + 20 + kick * 32, side, kind: 'shootout', score });
    // Kicks left of the first five. After three each both have 2, so a lead of 3 to 0 ends the
    // shoot-out there.
    const left = { home: 5 - Math.ceil((kick + 1) / 2), away: 5 - Math.floor((kick + 1) / 2) };
    const lead = goals.home - goals.away;
    // From the eleventh kick on, a lead counts only once both sides have kicked equally often.
    if (kick >= 10 ? kick % 2 === 1 && lead !== 0 : lead > left.away || -lead > left.home) break;
  }
  return kicks;
}

/**
 * For 4-2-3-1 it takes one goalkeeper, four defenders, 2 + 3 = 5 midfielders and one forward, each
 * in the order of the squad. Everyone else is a substitute.
 */
function lineUp(squad: Player[], formation: string): Lineup {
  const lines = formation.split('-').map(Number);
  const wanted = new Map([
    ['门将', 1],
    ['后卫', lines[0]],
    ['中场', lines.slice(1, -1).reduce((sum, count) => sum + count, 0)],
    ['前锋', lines[lines.length - 1]],
  ]);
  const first = [...wanted].flatMap(([position, count]) =>
    squad.filter((player) => player.position === position).slice(0, count),
  );
  return { first, substitutes: squad.filter((player) => !first.includes(player)) };
}

/**
 * Goalkeepers are left out, so they never score, get a card or go off. Lineups run from back to
 * front, hence the reversal; a substitute is appended to the pitch and so comes first here.
 */
const forwardsFirst = (players: Player[]) =>
  players.filter((player) => player.position !== '门将').toReversed();

/** Says who did it: only those on the pitch, and nobody who was sent off or taken off before. */
function castPlayers(random: Random, happenings: Happening[], lineups: Record<Side, Lineup>): Happening[] {
  // Copies, because players leave and join while the match goes on, and the returned lineups must
  // still show who started.
  const pitch = { home: [...lineups.home.first], away: [...lineups.away.first] };
  const bench = { home: [...lineups.home.substitutes], away: [...lineups.away.substitutes] };
  // Nobody gets a second yellow card, so a sending-off comes only from a red one.
  const booked = new Set<Player>();
  return happenings.map((happening) => {
    const { side, kind } = happening;
    const field = forwardsFirst(pitch[side]);
    const leave = (player: Player) => pitch[side].splice(pitch[side].indexOf(player), 1);
    switch (kind) {
      case 'goal': {
        const player = pickEarly(random, field);
        const passer = random.pick(field);
        // When the same player is drawn twice, the goal has no passer.
        return { ...happening, player, ...(passer !== player && { other: passer }) };
      }
      case 'yellow': {
        const player = random.pick(field.filter((each) => !booked.has(each)));
        booked.add(player);
        return { ...happening, player };
      }
      case 'red': {
        const player = random.pick(field);
        leave(player);
        return { ...happening, player };
      }
      case 'substitution': {
        const other = random.pick(field);
        // Someone of the same position if the bench has one. Otherwise the second on the bench, as
        // a squad that lists its goalkeepers first has the spare one in front.
        const player = bench[side].find((each) => each.position === other.position) ?? bench[side][1];
        bench[side].splice(bench[side].indexOf(player), 1);
        leave(other);
        pitch[side].push(player);
        return { ...happening, player, other };
      }
      case 'attack':
      case 'dangerousAttack':
      case 'corner':
        // These belong to the side as a whole and name no player.
        return happening;
      default:
        return { ...happening, player: pickEarly(random, field) };
    }
  });
}
