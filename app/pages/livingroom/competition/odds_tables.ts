// Where the odds of each table stand in a bookmaker's row, by sport, and which of them rose or fell.
import type { Json } from '../../../model/codec';
import { BASKETBALL, type BallType, FOOTBALL } from '../../../model/game_model';
import { tableRowBlack, tableRowGreen, tableRowRed } from './competition_common';

/** The tables, as requests number them. */
export const ASIA = 0;
export const EUROPE = 1;
export const GOALS = 2;
export type OddsTable = typeof ASIA | typeof EUROPE | typeof GOALS;

export const COMPANY_ID = 0;
export const COMPANY_NAME = 1;

interface Column {
  title: string;
  position: number;
}
const column = (title: string, position: number): Column => ({ title, position });

/** How far behind a first value the current one stands. */
export const CURRENT = 3;

/** First values of the European table; basketball rows begin with the away side. */
export const europeColumns: Record<BallType, Column[]> = {
  [FOOTBALL]: [column('主胜', 2), column('平局', 3), column('客胜', 4)],
  [BASKETBALL]: [column('主胜', 4), column('客胜', 2)],
};

/** First values of its highest, lowest and average rows, which have neither id nor name. */
export const statisticPositions: Record<BallType, number[]> = {
  [FOOTBALL]: [0, 1, 2],
  [BASKETBALL]: [0, 2],
};

/** How far behind a changed value its flag stands, and where the time of the change does. */
export const FLAG = 3;
export const CHANGE_TIME = 6;

const goalColumns = [column('大球', 0), column('大小', 1), column('小球', 2)];
/** Values of a change. */
export const changeColumns: Record<OddsTable, Record<BallType, Column[]>> = {
  [ASIA]: {
    [FOOTBALL]: [column('主队', 0), column('亚指', 1), column('客队', 2)],
    [BASKETBALL]: [column('主队', 2), column('亚指', 1), column('客队', 0)],
  },
  [EUROPE]: {
    [FOOTBALL]: [column('主胜', 0), column('和局', 1), column('客胜', 2)],
    [BASKETBALL]: [column('主胜', 2), column('客胜', 0)],
  },
  [GOALS]: { [FOOTBALL]: goalColumns, [BASKETBALL]: goalColumns },
};

export const cellText = (value: Json | undefined): string => String(value ?? '');

/** The looks of a value with a flag: 1 rose, -1 fell, 0 neither. */
export function getDataTableRowTs(flag: Json | undefined): string {
  if (flag === 1) return tableRowRed;
  if (flag === -1) return tableRowGreen;
  return flag === 0 ? tableRowBlack : '';
}

/** The looks of a current value beside its first one. What can't be read as a number didn't move. */
export function getDataNowTs(initial: Json | undefined, current: Json | undefined): string {
  const difference = Number.parseFloat(cellText(current)) - Number.parseFloat(cellText(initial));
  if (difference > 0) return tableRowRed;
  return difference < 0 ? tableRowGreen : tableRowBlack;
}
