// Matches: the lists of the match centre and the home strip, who follows what, a single match and how it stands.
import { Refusal, unixNow, type Api, type Fields } from '../api';
import { MatchAnswers } from '../match_answers';
import { ballTypes, phaseOf, type Match, type Moment, type Sport } from '../world/matches';
import type { World } from '../world/world';

/**
 * Registers the match routes on the api. A list request runs each match in the world through the
 * sport and competition filters, works out its phase for the current second, applies the rule of
 * the requested list and sends the survivors out ordered by start time. Follows live in one shared
 * set of the world, which a PUT toggles and a GET reads back. The routes for one match look it up
 * through askedMatch, which refuses unless the id belongs to the sport in the path.
 */
export function matchRoutes(api: Api) {
  const { world } = api;
  // The keys double as route paths, so an entry added here becomes a route through the loop below.
  // A schedule leaves out only finished matches, so one already running still counts.
  const lists: Record<
    string,
    (phase: Moment['phase'], match: Match, now: number, fields: Fields) => boolean
  > = {
    // Of a given stretch of time everything, with what was in play when it began; else what runs now or soon.
    'match/runing': (phase, match, now, fields) =>
      fields.has('startTime')
        ? beginsWithin(match, fields) || phaseOf(match, fields.int('startTime')) === 'running'
        : phase === 'running' || (phase === 'notStarted' && isSoon(match, now)),
    'match/matching': (phase) => phase === 'running',
    'match/schedule': (phase, match, _, fields) => phase !== 'finished' && beginsWithin(match, fields),
    'match/finish': (phase, match, _, fields) => phase === 'finished' && beginsWithin(match, fields),
  };
  for (const [path, belongs] of Object.entries(lists)) {
    api.get(path, ({ fields, viewer }) => {
      const now = unixNow();
      // filter makes a new array, so sorting leaves the order of world.matches alone. The listed
      // function is handed over detached from its object and must work without a receiver.
      return world.matches
        .filter((match) => isWanted(match, fields) && belongs(phaseOf(match, now), match, now, fields))
        .sort((a, b) => a.startTime - b.startTime)
        .map(new MatchAnswers(world, viewer).listed);
    });
  }

  api.get('ball/collect', ({ fields, member }) => {
    const { id } = member();
    return world.matches
      .filter((match) => world.followedMatches.has(`${id} ${match.id}`) && isWanted(match, fields))
      .map(new MatchAnswers(world, member()).listed);
  });
  api.put('ball/collect', ({ fields, member }) => {
    const match = world.match(fields.int('matchId'));
    if (!match || ballType(match) !== fields.text('type')) throw new Refusal('比赛不存在');
    const follow = `${member().id} ${match.id}`;
    // Deleting tells whether the follow existed, so one call both tests and removes. The answer is
    // '-1' for a follow taken back and '1' for a new one.
    if (world.followedMatches.delete(follow)) return '-1';
    world.followedMatches.add(follow);
    return '1';
  });

  for (const sport of ['football', 'basketball'] as const) {
    api.get(sport, ({ fields, viewer }) =>
      new MatchAnswers(world, viewer).single(askedMatch(world, sport, fields)),
    );
    api.get(`${sport}/detail`, ({ fields, viewer }) =>
      new MatchAnswers(world, viewer).situation(askedMatch(world, sport, fields)),
    );
  }
}

export function askedMatch(world: World, sport: Sport, fields: Fields): Match {
  const match = world.match(fields.int('id'));
  // An unknown id gives undefined here, which equals no sport, so it meets the same refusal as a
  // match of the other sport.
  if (match?.sport !== sport) throw new Refusal('比赛不存在');
  return match;
}

const ballType = ({ sport }: Match) => String(ballTypes[sport]);
/**
 * A match 7199 seconds away is soon, one 7200 away is not. A start in the past passes too, hence
 * the check for notStarted beside the call.
 */
const isSoon = (match: Match, now: number) => match.startTime - now < 2 * 3600;

/**
 * The start belongs to the window and the end doesn't: from 1000 to 2000, a match at 1000 is in
 * and one at 2000 is out. Adjoining windows therefore never share a match.
 */
const beginsWithin = (match: Match, fields: Fields) =>
  match.startTime >= fields.int('startTime', 0) &&
  match.startTime < fields.int('endTime', Number.MAX_SAFE_INTEGER);

/** By sport and competition; a filter that is missing or empty lets everything pass. */
function isWanted(match: Match, fields: Fields): boolean {
  const wantedType = fields.text('ballType', '');
  // The field read depends on the sport of the match at hand, so a request with only bcids narrows
  // basketball and leaves football untouched. Ids compare as whole entries: "12" doesn't let 112
  // through.
  const competitions = fields.text(match.sport === 'basketball' ? 'bcids' : 'fcids', '');
  return (
    (wantedType === '' || wantedType === '0' || wantedType === ballType(match)) &&
    (competitions === '' || competitions.split(',').includes(String(match.competition.id)))
  );
}
