// Football and basketball matches, a month back and a month ahead. What happens in a match is settled before
// it begins; its status and scores follow from the clock, so a running match moves by itself.
//
//   momentOf(match, now)   where it stands: phase, status, the text of its clock
//   happened(match, now)   what has happened so far; `tally` in play.ts counts it
//   playOf(match)          the whole course, line-ups included
import { BASKETBALL, FOOTBALL } from '../../app/model/game_model';
import { picture } from '../pictures/pictures';
import { basketballPositions, playBasketball } from './basketball_play';
import { footballFormations, footballPositions, playFootball } from './football_play';
import {
  basketballCompetitions,
  basketballNicknames,
  footballCompetitions,
  footballNicknames,
  givenNames,
  places,
  surnames,
  type Competition,
} from './match_texts';
import { tally, type Happening, type Play, type Player, type Side, type Stretch } from './play';
import { Random } from './random';

export type Sport = 'football' | 'basketball';
/** As clients number them. */
export const ballTypes = { basketball: BASKETBALL, football: FOOTBALL };

export interface Team {
  id: number;
  name: string;
  /** Path on the picture host. */
  logo: string;
  manager: string;
  squad: Player[];
}

export interface Match {
  id: number;
  sport: Sport;
  competition: Competition;
  home: Team;
  away: Team;
  /** Football only means something by them. */
  formations: Record<Side, string>;
  /** Unix seconds. */
  startTime: number;
  /** Of a match that isn't played as planned. */
  calledOff?: { status: number; text: string };
  /** Rooms that stream the match. */
  roomIds: string[];
}

const MINUTE = 60;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;
/** No match takes longer. */
const longest = 4 * HOUR;

const plays = new WeakMap<Match, Play>();

/** Everything that the match will have been: made when first asked for, the same whenever that is. */
export function playOf(match: Match): Play {
  let play = plays.get(match);
  if (!play) {
    const random = new Random(match.id);
    const squads = { home: match.home.squad, away: match.away.squad };
    const teams = { squads, formations: match.formations };
    play =
      match.sport === 'football'
        ? playFootball(random, teams, match.competition.cup === true)
        : playBasketball(random, teams);
    plays.set(match, play);
  }
  return play;
}

export interface Moment {
  phase: 'notStarted' | 'running' | 'finished' | 'calledOff';
  status: number;
  text: string;
  /** Seconds played so far, without breaks. */
  played: number;
}

export function momentOf(match: Match, now: number): Moment {
  if (match.calledOff) return { phase: 'calledOff', ...match.calledOff, played: 0 };
  let left = now - match.startTime;
  if (left < 0) return { phase: 'notStarted', status: 1, text: '未开始', played: 0 };
  const { stretches, happenings } = playOf(match);
  let played = 0;
  for (const stretch of stretches) {
    const spent = Math.min(left, stretch.length);
    if (stretch.playing) played += spent;
    left -= stretch.length;
    if (left >= 0) continue;
    const text = stretch.playing && stretch.minutes ? minuteOf(stretches, played) : stretch.text;
    return { phase: 'running', status: stretch.status, text, played };
  }
  const { home, away } = tally(happenings);
  const text = home.count('shootout') ? `点球${home.scored('shootout')}:${away.scored('shootout')}` : '完场';
  return { phase: 'finished', status: match.sport === 'football' ? 8 : 10, text, played };
}

/** Like `momentOf`, without a look at the course of matches that are long over. */
export function phaseOf(match: Match, now: number): Moment['phase'] {
  if (match.calledOff) return 'calledOff';
  return now - match.startTime > longest ? 'finished' : momentOf(match, now).phase;
}

/** The minute that the clock of a football match shows: "63'", "90+2'". */
export function minuteOf(stretches: Stretch[], at: number): string {
  let start = 0;
  for (const { length, playing, minutes } of stretches) {
    if (!playing) continue;
    if (at >= start + length) {
      start += length;
      continue;
    }
    if (!minutes) break;
    const minute = minutes[0] + Math.floor((at - start) / MINUTE) + 1;
    return minute > minutes[1] ? `${minutes[1]}+${minute - minutes[1]}'` : `${minute}'`;
  }
  return '';
}

export function happened(match: Match, now: number): Happening[] {
  const { played } = momentOf(match, now);
  return playOf(match).happenings.filter((happening) => happening.at < played);
}

/** Adds to the course of a running match, as if it had just happened. */
export function letHappen(match: Match, now: number, side: Side, kind: Happening['kind'], score: number) {
  const { lineups, happenings } = playOf(match);
  const at = momentOf(match, now).played - 1;
  const player = lineups[side].first[lineups[side].first.length - 1];
  const next = happenings.findIndex((happening) => happening.at > at);
  happenings.splice(next < 0 ? happenings.length : next, 0, { at, side, kind, score, player });
}

export class Fixtures {
  readonly #random: Random;
  #nextId = 500001;
  readonly #teams: Record<Sport, Map<Competition, Team[]>>;
  /** Until when a team rests. */
  readonly #rests = new Map<Team, number>();

  constructor(seed: number) {
    this.#random = new Random(seed);
    this.#teams = {
      football: this.#makeTeams('football', footballCompetitions, 12),
      basketball: this.#makeTeams('basketball', basketballCompetitions, 10),
    };
  }

  /** A month back and a month ahead, in the order of their start. */
  plan(now: number): Match[] {
    const random = this.#random;
    const matches: Match[] = [];
    const firstHour = Math.floor(now / HOUR) * HOUR - 31 * DAY;
    for (let hour = firstHour; hour < firstHour + 62 * DAY; hour += HOUR) {
      const starts = (count: number) =>
        Array.from({ length: count }, () => hour + random.int(0, 3) * 15 * MINUTE);
      for (const start of starts(random.int(2, 4))) matches.push(this.make('football', start));
      for (const start of starts(random.int(2, 3))) matches.push(this.make('basketball', start));
    }
    return matches.sort((a, b) => a.startTime - b.startTime);
  }

  make(sport: Sport, startTime: number): Match {
    const random = this.#random;
    const teams = this.#teams[sport];
    let tries = 0;
    let competition: Competition;
    let rested: Team[];
    do {
      competition = random.pick([...teams.keys()]);
      rested = (teams.get(competition) ?? []).filter((team) => (this.#rests.get(team) ?? 0) <= startTime);
    } while (rested.length < 2 && ++tries < 100);
    const [home, ...others] = random.shuffled(rested.length < 2 ? [...teams.values()].flat() : rested);
    // There are fewer crests than teams.
    const away = others.find((team) => team.logo !== home.logo) ?? others[0];
    for (const team of [home, away]) this.#rests.set(team, startTime + 8 * HOUR);
    const callOffs = {
      football: [
        { status: 9, text: '推迟' },
        { status: 9, text: '推迟' },
        { status: 12, text: '取消' },
      ],
      basketball: [
        { status: 13, text: '延期' },
        { status: 12, text: '取消' },
      ],
    };
    return {
      id: this.#nextId++,
      sport,
      competition,
      home,
      away,
      startTime,
      formations: { home: random.pick(footballFormations), away: random.pick(footballFormations) },
      ...(random.chance(0.03) && { calledOff: random.pick(callOffs[sport]) }),
      roomIds: [],
    };
  }

  #makeTeams(sport: Sport, competitions: Competition[], size: number) {
    const nicknames = sport === 'football' ? footballNicknames : basketballNicknames;
    const uses = new Map<string, number>();
    let count = 0;
    const makeTeam = (place: string): Team => {
      const use = uses.get(place) ?? 0;
      uses.set(place, use + 1);
      const id = (sport === 'football' ? 1 : 1001) + count++;
      return {
        id,
        name: `${place}${nicknames[(places.indexOf(place) + use * 5) % nicknames.length]}`,
        logo: picture(`logo/${sport}`, id),
        manager: this.#personName(),
        squad: this.#makeSquad(sport, id),
      };
    };
    const leagues = competitions.filter((competition) => !competition.cup);
    const teams = new Map(
      leagues.map(
        (league) => [league, this.#random.some(places, size).map((place) => makeTeam(place))] as const,
      ),
    );
    const everyone = [...teams.values()].flat();
    for (const cup of competitions) if (cup.cup) teams.set(cup, everyone);
    return teams;
  }

  #makeSquad(sport: Sport, teamId: number): Player[] {
    const positions = sport === 'football' ? footballPositions() : basketballPositions;
    const shirts = this.#random.shuffled(Array.from({ length: 32 }, (_, i) => i + 2));
    return positions.map((position, i) => ({
      id: teamId * 100 + i,
      name: this.#personName(),
      shirt: i === 0 ? 1 : shirts[i],
      position,
      photo: picture('player', teamId + i * 3),
    }));
  }

  #personName = () => this.#random.pick(surnames) + this.#random.pick(givenNames);
}
