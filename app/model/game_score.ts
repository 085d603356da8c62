// Rows of the match lists and the competitions that filter them.
import { always, int, listOf, one, record, required, startsAs, text, truth, type RecordOf } from './codec';
import { Anchor, GameModel } from './game_model';

/** A competition of the filter; `status` tells whether it is chosen. */
export const GameScoreSelectModel = record('GameScoreSelectModel', {
  id: required(int),
  type: int,
  letter: always(text),
  name: text,
  status: startsAs(truth, false),
});
export type GameScoreSelectModel = RecordOf<typeof GameScoreSelectModel>;

/** The competitions under one letter. */
export const LetterModel = record('LetterModel', {
  letter: text,
  models: listOf(() => GameScoreSelectModel),
});
export type LetterModel = RecordOf<typeof LetterModel>;

/** A row of the match lists. `rowType`: 1 basketball, 2 football, 3 a date, 4 the heading of finished matches. */
export const GameScoreList = record('GameScoreList', {
  rowType: int,
  collect: truth,
  matchId: int,
  matchTime: int,
  competitionName: text,
  competitionColor: text,
  homeName: text,
  awayName: text,
  homeScore: int,
  awayScore: int,
  status: truth,
  statusId: int,
  statusCn: text,
  anchors: listOf(() => Anchor),
  gameModel: one(() => GameModel),
});
export type GameScoreList = RecordOf<typeof GameScoreList>;
