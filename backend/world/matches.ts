// Football and basketball matches, a week back and a week ahead. What happens in a match is settled when the
// world is made; scores and status follow from the clock, so a running match moves by itself.
import {
  basketballCompetitions,
  basketballNicknames,
  footballCompetitions,
  footballNicknames,
  places,
  type Competition,
} from './texts';
import type { Random } from './random';

export type Side = 'home' | 'away';

export interface Team {
  id: number;
  name: string;
  /** Path on the picture host. */
  logo: string;
}

export interface Happening {
  /** Playing time in seconds. */
  at: number;
  side: Side;
  kind: 'goal' | 'corner' | 'yellow' | 'red' | 'points';
  /** Goals or points that it adds to the score. */
  score: number;
}

interface BaseMatch {
  id: number;
  competition: Competition;
  home: Team;
  away: Team;
  /** Unix seconds. */
  startTime: number;
  happenings: Happening[];
  /** Rooms that stream the match. */
  roomIds: string[];
}
export interface FootballMatch extends BaseMatch {
  sport: 'football';
  formations: Record<Side, string>;
}
export interface BasketballMatch extends BaseMatch {
  sport: 'basketball';
}
export type Match = FootballMatch | BasketballMatch;

interface Stretch {
  /** Wall-clock length in seconds. */
  length: number;
  /** Status while it lasts, as the match records number it. */
  status: number;
  text: string;
  playing: boolean;
}
const MINUTE = 60;
const courses: Record<Match['sport'], { stretches: Stretch[]; finished: number }> = {
  football: {
    stretches: [
      { length: 45 * MINUTE, status: 2, text: '上半场', playing: true },
      { length: 15 * MINUTE, status: 3, text: '中场', playing: false },
      { length: 47 * MINUTE, status: 4, text: '下半场', playing: true },
    ],
    finished: 8,
  },
  basketball: {
    // A quarter of twelve minutes takes about twice as long by the clock on the wall.
    stretches: [
      { length: 24 * MINUTE, status: 2, text: '第一节', playing: true },
      { length: 2 * MINUTE, status: 3, text: '第一节完', playing: false },
      { length: 24 * MINUTE, status: 4, text: '第二节', playing: true },
      { length: 15 * MINUTE, status: 5, text: '第二节完', playing: false },
      { length: 24 * MINUTE, status: 6, text: '第三节', playing: true },
      { length: 2 * MINUTE, status: 7, text: '第三节完', playing: false },
      { length: 26 * MINUTE, status: 8, text: '第四节', playing: true },
    ],
    finished: 10,
  },
};

export interface Moment {
  phase: 'notStarted' | 'running' | 'finished';
  status: number;
  text: string;
  /** Seconds played so far, without breaks. */
  played: number;
}

export function momentOf(match: Match, now: number): Moment {
  const { stretches, finished } = courses[match.sport];
  let left = now - match.startTime;
  if (left < 0) return { phase: 'notStarted', status: 1, text: '未开始', played: 0 };
  let played = 0;
  for (const stretch of stretches) {
    const spent = Math.min(left, stretch.length);
    if (stretch.playing) played += spent;
    left -= stretch.length;
    if (left >= 0) continue;
    const minute = `${Math.floor(played / MINUTE) + 1}'`;
    const text = match.sport === 'football' && stretch.playing ? minute : stretch.text;
    return { phase: 'running', status: stretch.status, text, played };
  }
  return { phase: 'finished', status: finished, text: '完场', played };
}

/** What has happened so far. */
export function happened(match: Match, now: number): Happening[] {
  const { played } = momentOf(match, now);
  return match.happenings.filter((happening) => happening.at < played);
}

export function tally(happenings: Happening[], side: Side, kind?: Happening['kind']): number {
  const counted = happenings.filter((happening) => happening.side === side);
  if (kind) return counted.filter((happening) => happening.kind === kind).length;
  return counted.reduce((sum, happening) => sum + happening.score, 0);
}

const DAY = 24 * 60 * MINUTE;
const HALF = 45 * MINUTE;
const formations = ['4-3-3', '4-4-2', '4-2-3-1', '3-5-2', '5-3-2', '3-4-3'];

export function makeMatches(random: Random, now: number, logos: Record<Match['sport'], number>): Match[] {
  const teams = {
    football: makeTeams(random, 'football', footballNicknames, logos.football),
    basketball: makeTeams(random, 'basketball', basketballNicknames, logos.basketball),
  };
  const matches: Match[] = [];
  const firstHour = Math.floor(now / 3600) * 3600 - 7 * DAY;
  for (let hour = firstHour; hour < firstHour + 14 * DAY; hour += 3600) {
    for (let i = random.int(2, 4); i > 0; i--) {
      matches.push({
        ...pairing(random, teams.football, footballCompetitions, hour),
        id: 500001 + matches.length,
        sport: 'football',
        happenings: footballHappenings(random),
        formations: { home: random.pick(formations), away: random.pick(formations) },
      });
    }
    for (let i = random.int(1, 2); i > 0; i--) {
      matches.push({
        ...pairing(random, teams.basketball, basketballCompetitions, hour),
        id: 500001 + matches.length,
        sport: 'basketball',
        happenings: basketballHappenings(random),
      });
    }
  }
  return matches;
}

function makeTeams(random: Random, sport: Match['sport'], nicknames: string[], logos: number): Team[] {
  const offset = sport === 'football' ? 1 : 1001;
  return random.shuffled(places).map((place, i) => ({
    id: offset + i,
    name: `${place}${nicknames[i % nicknames.length]}`,
    logo: `images/logo/${sport}/${twoDigits((i % logos) + 1)}.png`,
  }));
}

function pairing(random: Random, teams: Team[], competitions: Competition[], hour: number) {
  // Who played last goes to the end of the queue: nobody plays two matches at once.
  const [home, away] = random.some(teams.slice(0, 8), 2);
  for (const team of [home, away]) teams.push(...teams.splice(teams.indexOf(team), 1));
  return {
    home,
    away,
    competition: random.pick(competitions),
    startTime: hour + random.int(0, 3) * 15 * MINUTE,
    roomIds: [],
  };
}

function footballHappenings(random: Random): Happening[] {
  const list: Happening[] = [];
  const add = (kind: Happening['kind'], count: number) => {
    for (let i = 0; i < count; i++) {
      const side = random.chance(0.54) ? 'home' : 'away';
      list.push({ at: random.int(60, 2 * HALF), side, kind, score: kind === 'goal' ? 1 : 0 });
    }
  };
  add('goal', random.pick([0, 1, 1, 2, 2, 2, 3, 3, 4, 5]));
  add('corner', random.int(4, 13));
  add('yellow', random.int(0, 6));
  add('red', random.chance(0.12) ? 1 : 0);
  return list.sort((a, b) => a.at - b.at);
}

function basketballHappenings(random: Random): Happening[] {
  const list: Happening[] = [];
  const strength = random.int(44, 56) / 100;
  for (let at = random.int(20, 60); at < 98 * MINUTE; at += random.int(35, 95)) {
    const side = random.chance(strength) ? 'home' : 'away';
    list.push({ at, side, kind: 'points', score: random.pick([1, 2, 2, 2, 2, 3, 3]) });
  }
  return list;
}

export const twoDigits = (number: number) => String(number).padStart(2, '0');
