// Plays a basketball match, possession by possession, with overtime when it stands level.
import {
  otherSide,
  pickEarly,
  sides,
  tally,
  type BasketballKind,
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
/** A quarter of twelve minutes takes about twice as long by the clock on the wall. */
export const quarterLength = 24 * MINUTE;
/**
 * Happenings are timed in seconds of play, without the pauses: the fourth quarter ends at 5760,
 * though the stretches together last 19 minutes longer.
 */
const regularTime = 4 * quarterLength;
const overtime: Stretch = { length: 10 * MINUTE, status: 9, text: '加时', playing: true };
const quarter = (status: number, text: string): Stretch => ({
  length: quarterLength,
  status,
  text,
  playing: true,
});
const pause = (status: number, text: string, minutes: number): Stretch => ({
  length: minutes * MINUTE,
  status,
  text,
  playing: false,
});
const regular = [
  quarter(2, '第一节'),
  pause(3, '第一节完', 2),
  quarter(4, '第二节'),
  pause(5, '中场', 15),
  quarter(6, '第三节'),
  pause(7, '第三节完', 2),
  quarter(8, '第四节'),
];

/**
 * Each position comes once among the first five, so a squad built in this order has a complete set
 * of starters for lineUp.
 */
export const basketballPositions = ['PG', 'SG', 'SF', 'PF', 'C', 'PG', 'SG', 'SF', 'PF', 'C', 'SF', 'SG'];

/** Counted from 1; 5 is overtime. */
export const quarterOf = (at: number) => Math.min(Math.floor(at / quarterLength), 4) + 1;

/** The players change all six minutes of the wall clock: starters play about two thirds of the time. */
const shift = 6 * MINUTE;

/**
 * In turn 0 the third starter rests, in turn 1 the second and the fifth, in turn 2 the first and
 * the fourth. A substitute takes the place with the same index, so a lineup needs at least five of
 * them.
 */
export function onCourt(lineup: Lineup, at: number): Player[] {
  const turn = Math.floor(at / shift);
  return lineup.first.map((player, i) => ((turn + i) % 3 === 2 ? lineup.substitutes[i] : player));
}

export function playBasketball(random: Random, teams: Teams): Play {
  const lineups = { home: lineUp(teams.squads.home), away: lineUp(teams.squads.away) };
  const strength = { home: random.int(44, 54) / 100, away: random.int(42, 52) / 100 };
  const happenings: Happening[] = [];
  // Picks from those on court at that second and returns the player, so that a later happening can
  // name or exclude the same one.
  const add = (at: number, side: Side, kind: BasketballKind, score = 0, but?: Player) => {
    const player = pickEarly(
      random,
      onCourt(lineups[side], at).filter((each) => each !== but),
    );
    happenings.push({ at, side, kind, score, player });
    return player;
  };

  // A side of strength 0.50 makes 38% of its threes and 55% of its twos. A miss is recorded too,
  // with score 0, and the result tells attack whether there is a rebound to give.
  const shoot = (at: number, side: Side) => {
    const isThree = random.chance(0.36);
    const isMade = random.chance(isThree ? strength[side] - 0.12 : strength[side] + 0.05);
    const player = add(at, side, isThree ? 'three' : 'two', isMade ? (isThree ? 3 : 2) : 0);
    if (isMade && random.chance(0.58)) add(at, side, 'assist', 0, player);
    if (!isMade && random.chance(0.1)) add(at, otherSide(side), 'block');
    return isMade;
  };
  const attack = (at: number, side: Side) => {
    const rival = otherSide(side);
    if (random.chance(0.13)) {
      add(at, side, 'turnover');
      if (random.chance(0.55)) add(at, rival, 'steal');
    } else if (random.chance(0.12)) {
      add(at, rival, 'foul');
      const player = add(at, side, 'freeThrow', Number(random.chance(0.77)));
      // The second free throw skips add, which might pick someone else, because the same player
      // has to take both.
      happenings.push({ at: at + 2, side, kind: 'freeThrow', score: Number(random.chance(0.77)), player });
    } else if (!shoot(at, side)) {
      if (random.chance(0.74)) add(at + 1, rival, 'defensiveRebound');
      else {
        add(at + 1, side, 'offensiveRebound');
        // The result of this second try isn't used, so a possession has at most one rebound.
        shoot(at + 4, side);
      }
    }
  };
  const play = (from: number, to: number) => {
    let side = random.pick(sides);
    // Possessions stop 20 seconds before the end. What follows one comes at most 4 seconds later,
    // which leaves the last seconds free for the deciding shots below.
    for (let at = from + 10; at < to - 20; at += random.int(22, 36)) {
      attack(at, side);
      side = otherSide(side);
    }
  };

  play(0, regularTime);
  const lead = leadOf(happenings);
  // Close matches are decided late, and some of them not even then.
  if (lead !== 0 && Math.abs(lead) <= 3 && random.chance(0.7)) {
    const kinds: BasketballKind[] = ['freeThrow', 'two', 'three'];
    // The side behind scores just what it lacks: a lead of 2 takes the second kind, a two-pointer.
    // The match is then level and goes to overtime.
    add(regularTime - 5, lead > 0 ? 'away' : 'home', kinds[Math.abs(lead) - 1], Math.abs(lead));
  }
  // A copy, since overtime would otherwise be added to the list that all matches share.
  const stretches = [...regular];
  if (leadOf(happenings) === 0) {
    stretches.push(overtime);
    play(regularTime, regularTime + overtime.length);
    // A basket five seconds before the end settles an overtime that is still level, so no match
    // ends in a draw.
    if (leadOf(happenings) === 0) add(regularTime + overtime.length - 5, random.pick(sides), 'two', 2);
  }
  // Follow-ups and late shots are pushed out of order. The sort is stable, so an assist stays
  // behind its basket of the same second.
  return { stretches, happenings: happenings.sort((a, b) => a.at - b.at), lineups };
}

/**
 * Positive when the home side is ahead.
 */
function leadOf(happenings: Happening[]) {
  const { home, away } = tally(happenings);
  return home.score - away.score;
}

const lineUp = (squad: Player[]): Lineup => ({ first: squad.slice(0, 5), substitutes: squad.slice(5) });
