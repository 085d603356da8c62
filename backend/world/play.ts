// What can happen in a match, and how it is counted. A match is a list of happenings in the order of playing
// time; scores, cards, statistics and box scores are all counted from it, so that they agree.
import type { Random } from './random';

export type Side = 'home' | 'away';
export const sides = ['home', 'away'] as const;
export const otherSide = (side: Side): Side => (side === 'home' ? 'away' : 'home');

export interface Player {
  id: number;
  name: string;
  shirt: number;
  /** Football: in words; basketball: "PG", "SG", "SF", "PF" or "C". */
  position: string;
  /** Path on the picture host. */
  photo: string;
}

export interface Lineup {
  first: Player[];
  substitutes: Player[];
}

export type FootballKind =
  | 'goal'
  | 'penalty'
  /** Of the shoot-out: doesn't count for the score. */
  | 'shootout'
  | 'shotSaved'
  | 'shotWide'
  | 'dangerousAttack'
  | 'attack'
  | 'corner'
  | 'yellow'
  | 'red'
  | 'substitution';
export type BasketballKind =
  | 'two'
  | 'three'
  | 'freeThrow'
  | 'offensiveRebound'
  | 'defensiveRebound'
  | 'assist'
  | 'steal'
  | 'block'
  | 'turnover'
  | 'foul';

export interface Happening {
  /** Playing time in seconds, breaks left out. */
  at: number;
  side: Side;
  kind: FootballKind | BasketballKind;
  /** Goals or points; 0 for a miss and for what can't score. */
  score: number;
  player?: Player;
  /** Who gave the pass to a goal, or left the pitch. */
  other?: Player;
}

/** A stretch of a match by the clock on the wall. */
export interface Stretch {
  /** In seconds. */
  length: number;
  /** Status while it lasts, as the match records number it. */
  status: number;
  text: string;
  playing: boolean;
  /** Football: the minutes that the clock shows; what is played beyond is added time. */
  minutes?: [from: number, to: number];
}

/** Everything that a match will have been, settled before it begins. */
export interface Play {
  stretches: Stretch[];
  happenings: Happening[];
  lineups: Record<Side, Lineup>;
}

export interface Teams {
  squads: Record<Side, Player[]>;
  formations: Record<Side, string>;
}

export class Tally {
  score = 0;
  readonly #all = new Map<Happening['kind'], number>();
  readonly #scored = new Map<Happening['kind'], number>();

  add({ kind, score }: Happening) {
    this.#all.set(kind, this.count(kind) + 1);
    if (score > 0) this.#scored.set(kind, this.scored(kind) + 1);
    if (kind !== 'shootout') this.score += score;
  }
  /** How often it happened, misses included. */
  count(...kinds: Happening['kind'][]) {
    return kinds.reduce((sum, kind) => sum + (this.#all.get(kind) ?? 0), 0);
  }
  /** How often it brought goals or points. */
  scored(...kinds: Happening['kind'][]) {
    return kinds.reduce((sum, kind) => sum + (this.#scored.get(kind) ?? 0), 0);
  }
}

export function tally(happenings: Happening[]): Record<Side, Tally> {
  const tallies = { home: new Tally(), away: new Tally() };
  for (const happening of happenings) tallies[happening.side].add(happening);
  return tallies;
}

/** One of the list, the first ones more often than the last. */
export function pickEarly<T>(random: Random, list: T[]): T {
  return list[Math.floor(random.next() ** 1.5 * list.length)];
}
