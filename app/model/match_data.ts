// What the data tabs of a match show: its course, line-ups, earlier matches, news and odds.
import {
  always,
  any_,
  int,
  ints,
  listOf,
  one,
  record,
  required,
  rows,
  text,
  textRows,
  texts,
  type RecordOf,
} from './codec';
import { Basketball, Football, snakeCase } from './game_model';

const keyOf = { keyOf: snakeCase };

// The match by itself, as the data pages ask for it

const { competitionColor: _footballColor, ...football } = Football.fields;
export const FootballMatchModel = record('FootballMatchModel', { ...football, anchors: any_ }, keyOf);
export type FootballMatchModel = RecordOf<typeof FootballMatchModel>;

const { competitionColor: _basketballColor, anchors: _anchors, ...basketball } = Basketball.fields;
export const BasketballMatchModel = record('BasketballMatchModel', basketball, keyOf);
export type BasketballMatchModel = RecordOf<typeof BasketballMatchModel>;

// Situation: football

/** One figure of both sides. */
export const Attack = record('Attack', { home: int, away: int });
export type Attack = RecordOf<typeof Attack>;

const attack = required(one(() => Attack));

export const Stats = record(
  'Stats',
  {
    ballRate: attack,
    penaltyKick: attack,
    dangerousAttack: attack,
    attack,
    /** Shots off target. */
    deflection: attack,
    shotsOnTarget: attack,
    red: attack,
    yellow: attack,
    cornerKick: attack,
  },
  keyOf,
);
export type Stats = RecordOf<typeof Stats>;

export const Incident = record(
  'Incident',
  {
    time: text,
    type: int,
    playerName: text,
    otherPlayerName: text,
    position: int,
    homeScore: int,
    awayScore: int,
    timeInt: int,
  },
  keyOf,
);
export type Incident = RecordOf<typeof Incident>;

export const FootballSituationModel = record('FootballSituationModel', {
  detail: required(one(() => FootballMatchModel)),
  incidents: always(listOf(() => Incident)),
  stats: required(one(() => Stats)),
});
export type FootballSituationModel = RecordOf<typeof FootballSituationModel>;

// Situation: basketball

const { id, competitionName, collect: _collect, ...scores } = basketball;
export const BasketballSituationDetail = record(
  'BasketballSituationDetail',
  { id, competitionId: int, competitionName, homeTeamId: int, awayTeamId: int, ...scores },
  keyOf,
);
export type BasketballSituationDetail = RecordOf<typeof BasketballSituationDetail>;

/** The statistics are known by their position: see `statTitles` of the page. */
export const BasketballSituationModel = record(
  'BasketballSituationModel',
  {
    awayStats: always(ints),
    detail: required(one(() => BasketballSituationDetail)),
    homeStats: always(ints),
  },
  keyOf,
);
export type BasketballSituationModel = RecordOf<typeof BasketballSituationModel>;

// Line-ups

/** A row is a player: name, -, time, points, eleven more figures, photo, position code, shirt number. */
export const BasketballCastModel = record('BasketballCastModel', {
  away: always(textRows),
  home: always(textRows),
});
export type BasketballCastModel = RecordOf<typeof BasketballCastModel>;

/** A player of a football line-up, substitutes included. */
export const First = record(
  'First',
  {
    teamId: int,
    playerId: int,
    teamPosition: int,
    first: int,
    name: text,
    logo: text,
    shirtNumber: text,
    position: text,
    x: text,
    y: text,
    rating: text,
  },
  keyOf,
);
export type First = RecordOf<typeof First>;

/** The key of the corners lacks its first letter, on the wire too. */
export const PlayerOtherIncident = record(
  'PlayerOtherIncident',
  { yellow: int, goal: int, ornerKick: int, red: int },
  keyOf,
);

const otherIncident = required(one(() => PlayerOtherIncident));

export const Replace = record(
  'Replace',
  {
    playerId: int,
    playerName: text,
    playerShirtNumber: int,
    playerOtherIncident: otherIncident,
    otherPlayerId: int,
    otherPlayerName: text,
    otherPlayerShirtNumber: int,
    otherPlayerOtherIncident: otherIncident,
    time: text,
  },
  keyOf,
);
export type Replace = RecordOf<typeof Replace>;

/** The line-up of one side, home as well. */
export const Away = record(
  'Away',
  {
    injury: always(any_),
    first: always(listOf(() => First)),
    substitutes: always(listOf(() => First)),
    replace: always(listOf(() => Replace)),
    managerName: text,
  },
  keyOf,
);
export type Away = RecordOf<typeof Away>;

export const FootballCastModel = record('FootballCastModel', {
  id: int,
  away: required(one(() => Away)),
  home: required(one(() => Away)),
  confirmed: int,
});
export type FootballCastModel = RecordOf<typeof FootballCastModel>;

// Analysis, for both sports

/** An earlier match; `result` is that of the side which the list is about: 2 won, 1 drawn, 0 lost. */
export const AnalysisRecord = record(
  'AnalysisRecord',
  {
    id: int,
    matchTime: int,
    competitionId: int,
    competitionName: text,
    homeName: text,
    awayName: text,
    homeTeamId: int,
    awayTeamId: int,
    homeScore: int,
    homeHalfScore: int,
    awayScore: int,
    awayHalfScore: int,
    date: text,
    quotation: text,
    winningLosing: text,
    selfScore: int,
    otherScore: int,
    result: int,
    allQuotation: text,
    allWinningLosing: text,
  },
  keyOf,
);
export type AnalysisRecord = RecordOf<typeof AnalysisRecord>;

export const BasketballAnalysisModel = record('BasketballAnalysisModel', {
  id: int,
  history: always(listOf(() => AnalysisRecord)),
  home: always(listOf(() => AnalysisRecord)),
  away: always(listOf(() => AnalysisRecord)),
});
export type BasketballAnalysisModel = RecordOf<typeof BasketballAnalysisModel>;

// Information, for both sports

/** `type`: 2 good for the side, 1 bad, 3 neither. */
export const InformationItem = record('InformationItem', {
  level: int,
  content: text,
  position: int,
  type: int,
});
export type InformationItem = RecordOf<typeof InformationItem>;

export const InformationSide = record('InformationSide', {
  good: always(listOf(() => InformationItem)),
  bad: always(listOf(() => InformationItem)),
  neutral: always(listOf(() => InformationItem)),
});
export type InformationSide = RecordOf<typeof InformationSide>;

export const BasketballInformationModel = record('BasketballInformationModel', {
  id: int,
  home: required(one(() => InformationSide)),
  away: required(one(() => InformationSide)),
});
export type BasketballInformationModel = RecordOf<typeof BasketballInformationModel>;

// Odds, for both sports

/** A row is a bookmaker: id, name, three first values, three current ones, three flags of their movement. */
export const Asia = record('Asia', { list: always(rows) });
export type Asia = RecordOf<typeof Asia>;

/** A row is a bookmaker: id, name, three first values, three current ones. The others: three and three. */
export const Eu = record('Eu', {
  list: always(rows),
  min: always(texts),
  max: always(texts),
  average: always(texts),
});
export type Eu = RecordOf<typeof Eu>;

export const BasketballDataModel = record('BasketballDataModel', {
  id: int,
  asia: required(one(() => Asia)),
  eu: required(one(() => Eu)),
  /** Goals or points, over and under. */
  bs: required(one(() => Asia)),
});
export type BasketballDataModel = RecordOf<typeof BasketballDataModel>;
