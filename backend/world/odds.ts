// What bookmakers offer on a match. Each changes its odds a few times a day before the match and every minute or
// two while it runs, by the score and the time that is left, so they move by themselves and agree with the match.
import { playOf, momentOf, type Match } from './matches';
import { Random } from './random';

export const bookmakers = [
  '恒星',
  '九鼎',
  '澜沧',
  '青禾彩',
  '云帆',
  '东篱',
  '鸿雁国际',
  '极昼',
  '百川',
  '石桥体育',
].map((name, i) => ({ id: 31 + i * 3, name }));
type Bookmaker = (typeof bookmakers)[number];

/** 0 Asian handicap, 1 European, 2 goals or points, as requests number them. */
export type OddsKind = 0 | 1 | 2;

export interface Change {
  /** Unix seconds. */
  time: number;
  /** Home, line or draw, away; of goals and points: over, line, under. */
  values: [number, number, number];
}

const HOUR = 3600;

/** What separates the sports: how much is scored, how much chance there is in it, how lines are stepped. */
const sports = {
  football: { total: 2.7, spread: 1.6, strength: 0.5, step: 0.25, drawWidth: 0.5, length: 95 * 60 },
  basketball: { total: 196, spread: 12, strength: 5, step: 0.5, drawWidth: 0, length: 96 * 60 },
};

/** First to last, up to now. */
export function changesOf(match: Match, bookmaker: Bookmaker, kind: OddsKind, now: number): Change[] {
  const random = new Random(match.id * 1000 + bookmaker.id * 10 + kind);
  const margin = 0.92 + random.next() * 0.04;
  const changes: Change[] = [];
  const scores = playOf(match).happenings.filter(({ kind, score }) => score > 0 && kind !== 'shootout');
  let time = match.startTime - random.int(40, 60) * HOUR;
  while (time <= now) {
    const { phase, played } = momentOf(match, time);
    if (phase === 'finished' || phase === 'calledOff') break;
    const scored = { home: 0, away: 0 };
    for (const { at, side, score } of scores) if (at < played) scored[side] += score;
    const values = offer(match, kind, { ...scored, played, margin, mood: random.next() - 0.5 });
    const last = changes.at(-1);
    if (!last || last.values.some((value, i) => value !== values[i])) changes.push({ time, values });
    time += phase === 'running' ? random.int(50, 130) : random.int(3 * HOUR, 9 * HOUR);
    // The last word before the match is spoken just before it.
    if (phase === 'notStarted' && time > match.startTime) time = match.startTime + random.int(10, 60);
  }
  return changes;
}

interface State {
  home: number;
  away: number;
  played: number;
  /** What the bookmaker pays out of what it takes. */
  margin: number;
  /** From -0.5 to 0.5. */
  mood: number;
}

function offer(match: Match, kind: OddsKind, state: State): Change['values'] {
  const sport = sports[match.sport];
  const { home, away, played, margin, mood } = state;
  const left = Math.max(0, 1 - played / sport.length);
  // The same for every bookmaker.
  const strength = (new Random(match.id).next() * 2 - 0.8) * sport.strength;
  const toStep = (value: number) => Math.round(value / sport.step) * sport.step;
  if (kind === 1) {
    const lead = home - away + (strength + mood * 0.2 * sport.strength) * left;
    const spread = sport.spread * Math.sqrt(left) + 0.1;
    const wins = {
      home: chance((lead - sport.drawWidth) / spread),
      away: chance((-lead - sport.drawWidth) / spread),
    };
    return [price(wins.home, margin), price(1 - wins.home - wins.away, margin), price(wins.away, margin)];
  }
  const water = twoDecimals(0.9 + mood * 0.24);
  const other = twoDecimals(1.8 - water);
  if (kind === 0) return [water, toStep(-strength * left), other];
  return [water, toStep(home + away + sport.total * left + sport.step / 2), other];
}

/** That something of normal spread stays below `z`. */
const chance = (z: number) => 1 / (1 + Math.exp(-1.7 * z));
const price = (probability: number, margin: number) =>
  twoDecimals(Math.min(Math.max(margin / Math.max(probability, 0.001), 1.01), 81));
const twoDecimals = (value: number) => Math.round(value * 100) / 100;
