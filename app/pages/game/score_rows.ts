// Turns matches into the rows of a score list: matches, dates, and the heading over those that are finished.
import { compareShallow } from 'mobx';
import {
  BASKETBALL,
  FOOTBALL,
  type GameModel,
  ballTypeOf,
  matchOf,
  matchPhase,
} from '../../model/game_model';
import { GameScoreList } from '../../model/game_score';
import { TimeUtil } from '../../utils/time_util';

const DATE = 3;
const FINISHED = 4;

export const isHeading = ({ rowType }: GameScoreList) => rowType === DATE || rowType === FINISHED;
export const rowKey = ({ rowType, matchId }: GameScoreList) => `${rowType} ${matchId}`;

/** Dates can come again, so each goes by the match that it stands above. */
const heading = (rowType: number, text: string, matchId: number | null = null) =>
  GameScoreList.create({ rowType, homeName: text, matchId });

export function matchRow(game: GameModel): GameScoreList {
  const ballType = ballTypeOf(game);
  const match = matchOf(game);
  return GameScoreList.create({
    ...match,
    rowType: ballType,
    matchId: match?.id,
    status: matchPhase(ballType, match?.statusId ?? null) === 'running',
    gameModel: game,
  });
}

const phaseOf = ({ rowType, statusId }: GameScoreList) =>
  matchPhase(rowType === FOOTBALL ? FOOTBALL : BASKETBALL, statusId);

/** A heading wherever the date changes from one match to the next. */
function underDates(matches: GameScoreList[]): GameScoreList[] {
  let latest = '';
  return matches.flatMap((match) => {
    const date = TimeUtil.formatUnixWeek(match.matchTime ?? 0);
    if (date === latest) return match;
    latest = date;
    return [heading(DATE, date, match.matchId), match];
  });
}

/** What is over comes last, and can't be followed any more. */
export function rowsOfNow(games: GameModel[]): GameScoreList[] {
  const matches = games.map(matchRow);
  const finished = matches.filter((match) => phaseOf(match) === 'finished');
  const others = matches.filter((match) => phaseOf(match) !== 'finished');
  return [
    ...underDates(others),
    ...(finished.length > 0 ? [heading(FINISHED, '已结束')] : []),
    ...finished.map((match) => ({ ...match, collect: null })),
  ];
}

/** Only what is still to come or in play. */
export function rowsOfFollowed(games: GameModel[]): GameScoreList[] {
  const isAhead = (match: GameScoreList) => ['notStarted', 'running'].includes(phaseOf(match));
  return underDates(games.map(matchRow).filter(isAhead));
}

export const rowsOfResults = (games: GameModel[]): GameScoreList[] =>
  games.map((game) => ({ ...matchRow(game), collect: null }));

/** Rows that say the same as before stay the same objects, and so does their list: only the others are drawn again. */
export function keepUnchanged(before: GameScoreList[], rows: GameScoreList[]): GameScoreList[] {
  const known = new Map(before.map((row) => [rowKey(row), row]));
  const after = rows.map((row) => {
    const old = known.get(rowKey(row));
    return compareShallow(old, row) ? old! : row;
  });
  return compareShallow(before, after) ? before : after;
}
