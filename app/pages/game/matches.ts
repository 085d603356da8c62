// The matches that the app knows: one record each, read by every list, strip, header and room.
import { type Answer, type Fields, ask, rowsOf } from '../../http/ask';
import {
  BASKETBALL,
  Basketball,
  type BallType,
  FOOTBALL,
  Football,
  GameModel,
  type Match,
  isFootball,
  matchOf,
} from '../../model/game_model';
import type {
  BasketballMatchModel,
  BasketballSituationDetail,
  FootballMatchModel,
} from '../../model/match_data';
import { SharedRecords } from '../../utils/shared_records';

/** Each sport counts its matches by itself. */
const keyOf = (ballType: BallType, id: number) => `${ballType} ${id}`;
export const matches = new SharedRecords<Match>(
  (match) => match.id && keyOf(isFootball(match) ? FOOTBALL : BASKETBALL, match.id),
);

const games = new WeakMap<Match, GameModel>();

/** The same for the same match, so that lists see that it hasn't changed. */
function gameOf(match: Match): GameModel {
  const game =
    games.get(match) ?? GameModel.create(isFootball(match) ? { football: match } : { basketball: match });
  games.set(match, game);
  return game;
}

export async function askForMatches(url: string, fields: Fields): Promise<Answer<GameModel[]>> {
  const answer = await matches.list(
    ask.get(url, fields, (json) => rowsOf(GameModel)(json).flatMap(matchesIn)),
  );
  return answer.ok ? { ok: true, value: answer.value.map(gameOf) } : answer;
}

const matchesIn = (game: GameModel) => matchOf(game) ?? [];

/** Empty for as long as nobody has told anything of the match. */
export function matchRecord(ballType: BallType, id: number): Match {
  return (
    matches.find(keyOf(ballType, id)) ??
    matches.take(ballType === FOOTBALL ? Football.create({ id }) : Basketball.create({ id }))
  );
}

/** A match as pages about it are told of it. */
export type MatchDetail = FootballMatchModel | BasketballMatchModel | BasketballSituationDetail;

/** Takes what an answer tells of a match into its record. Call it as the request leaves. */
export function learnMatch<T>(
  request: Promise<Answer<T>>,
  detailOf: (value: T) => MatchDetail | null,
): Promise<Answer<Match>> {
  const told = request.then((answer): Answer<Match> => {
    if (!answer.ok) return answer;
    const detail = detailOf(answer.value);
    return detail ? { ok: true, value: matchFrom(detail) } : { ok: false, message: '' };
  });
  return matches.one(told);
}

function matchFrom(detail: MatchDetail): Match {
  if (!('homeCorner' in detail)) return Basketball.create(detail);
  // Only lists tell who streams it.
  const { anchors: _anchors, ...match } = detail;
  return Football.create(match);
}
