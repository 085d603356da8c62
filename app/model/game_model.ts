// Matches, and what their status numbers mean.
import { always, int, listOf, one, record, text, truth, type RecordOf } from './codec';

export const snakeCase = (field: string) => field.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`);

/** A match: one of the two is null. */
export const GameModel = record(
  'GameModel',
  {
    football: one(() => Football),
    basketball: one(() => Basketball),
  },
  { writesNullRecords: true },
);
export type GameModel = RecordOf<typeof GameModel>;

export const Football = record(
  'Football',
  {
    id: int,
    competitionName: text,
    matchTime: int,
    homeScore: int,
    homeHalfScore: int,
    homeRed: int,
    homeYellow: int,
    homeCorner: int,
    homeRegularScore: int,
    homePenaltyScore: int,
    awayScore: int,
    awayHalfScore: int,
    awayRed: int,
    awayYellow: int,
    awayCorner: int,
    awayRegularScore: int,
    awayPenaltyScore: int,
    homeName: text,
    awayName: text,
    homeFormation: text,
    awayFormation: text,
    homeLogo: text,
    awayLogo: text,
    competitionLogo: text,
    competitionColor: text,
    statusId: int,
    statusCn: text,
    collect: truth,
    anchors: always(listOf(() => Anchor)),
  },
  { keyOf: snakeCase },
);
export type Football = RecordOf<typeof Football>;

export const Basketball = record(
  'Basketball',
  {
    id: int,
    competitionName: text,
    competitionColor: text,
    homeHalfScore: int,
    homeScore: int,
    hs1: int,
    hs2: int,
    hs3: int,
    hs4: int,
    hs5: int,
    awayHalfScore: int,
    awayScore: int,
    as1: int,
    as2: int,
    as3: int,
    as4: int,
    as5: int,
    homeName: text,
    awayName: text,
    homeLogo: text,
    awayLogo: text,
    statusId: int,
    statusCn: text,
    matchTime: int,
    collect: truth,
    anchors: always(listOf(() => Anchor)),
  },
  { keyOf: snakeCase },
);
export type Basketball = RecordOf<typeof Basketball>;

/** An anchor who streams the match; `userId` is the id of the room. */
export const Anchor = record('Anchor', {
  userId: text,
  nickname: text,
  face: text,
  rank: int,
});
export type Anchor = RecordOf<typeof Anchor>;

/** Ball types, as everywhere in the match centre. */
export const BASKETBALL = 1;
export const FOOTBALL = 2;
export type BallType = typeof BASKETBALL | typeof FOOTBALL;

export type Match = Football | Basketball;

export const matchOf = (game: GameModel): Match | null => game.football ?? game.basketball;
export const isFootball = (match: Match): match is Football => 'homeCorner' in match;

export function ballTypeOf(game: GameModel): BallType {
  return game.football ? FOOTBALL : BASKETBALL;
}

interface StatusTable {
  finished: number;
  irregular: Record<number, string>;
}

/** In both sports. */
const CANCELLED = 12;

const statusTables: Record<BallType, StatusTable> = {
  [FOOTBALL]: {
    finished: 8,
    irregular: { 0: '异常', 9: '推迟', 10: '中断', 11: '腰斩', [CANCELLED]: '取消', 13: '待定' },
  },
  [BASKETBALL]: {
    finished: 10,
    irregular: { 0: '异常', 11: '中断', [CANCELLED]: '取消', 13: '延期', 14: '腰斩', 15: '待定' },
  },
};

type MatchPhase = 'notStarted' | 'running' | 'finished' | 'irregular';

export function matchPhase(ballType: BallType, statusId: number | null): MatchPhase {
  const { finished } = statusTables[ballType];
  if (statusId === 1) return 'notStarted';
  if (statusId === finished) return 'finished';
  return statusId !== null && statusId > 1 && statusId < finished ? 'running' : 'irregular';
}

/** Nothing more happens in it: one that is interrupted or put off may still go on. */
export function isOver(ballType: BallType, statusId: number | null): boolean {
  return statusId === CANCELLED || matchPhase(ballType, statusId) === 'finished';
}

interface StatusText {
  text: string;
  color: string;
}

const RED = '#ff3f51';
const GREY = '#606972';

function statusText(ballType: BallType, statusId: number | null, statusCn: string | null): StatusText {
  if (statusId === null) return { text: statusCn ?? '', color: GREY };
  switch (matchPhase(ballType, statusId)) {
    case 'notStarted':
      return { text: '未开始', color: GREY };
    case 'running':
      return { text: statusCn ?? '', color: RED };
    case 'finished':
      return { text: statusCn ?? '', color: GREY };
    case 'irregular':
      return { text: statusTables[ballType].irregular[statusId] ?? 'undefined', color: RED };
  }
}

export function getFootballStatusText(statusId: number | null, statusCn: string | null): StatusText {
  return statusText(FOOTBALL, statusId, statusCn);
}

export function getBasketballStatusText(statusId: number | null, statusCn: string | null): StatusText {
  return statusText(BASKETBALL, statusId, statusCn);
}
