// Matches: those of the home strip and the match centre's lists, and the record of a single one.
import { Refusal, unixNow, type Api, type Fields } from '../api';
import { momentOf, type Match } from '../world/matches';

export function matchRoutes(api: Api) {
  const { world } = api;
  // Of a given stretch of time everything; else what runs now or is about to begin.
  api.get('match/runing', ({ fields, answers }) => {
    const now = unixNow();
    const isCurrent = (match: Match) => momentOf(match, now).phase === 'running' || isSoon(match, now);
    return world.matches
      .filter((match) => isWanted(match, fields) && (fields.has('startTime') || isCurrent(match)))
      .sort((a, b) => a.startTime - b.startTime)
      .map((match) => answers.match(match));
  });

  for (const sport of ['football', 'basketball'] as const) {
    api.get(sport, ({ fields, answers }) => {
      const match = world.match(fields.int('id'));
      if (match?.sport !== sport) throw new Refusal('比赛不存在');
      return answers.matchRecord(match);
    });
  }
}

const isSoon = (match: Match, now: number) => match.startTime > now && match.startTime - now < 2 * 3600;

/** By sport, competition and time; a filter that is missing or empty lets everything pass. */
function isWanted(match: Match, fields: Fields): boolean {
  const sport = match.sport === 'basketball' ? '1' : '2';
  const ballType = fields.text('ballType', '');
  const competitions = fields.text(match.sport === 'basketball' ? 'bcids' : 'fcids', '');
  return (
    (ballType === '' || ballType === '0' || ballType === sport) &&
    (competitions === '' || competitions.split(',').includes(String(match.competition.id))) &&
    match.startTime >= fields.int('startTime', 0) &&
    match.startTime <= fields.int('endTime', Number.MAX_SAFE_INTEGER)
  );
}
