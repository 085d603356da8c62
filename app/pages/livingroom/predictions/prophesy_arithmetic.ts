// What stakes on a prediction are worth. Odds are in tenths, everything else in whole diamonds.
import { type ProphesyData, type Wager, prophesyResult } from '../../../model/prophesy';

export type Option = 1 | 2;

interface OptionFacts {
  text: string;
  odds: number;
  /** Staked on it by everybody. */
  pool: number;
}

export function getOption(prophesy: ProphesyData, option: Option): OptionFacts {
  const { option1, odds1, wager1, option2, odds2, wager2 } = prophesy;
  return option === 1
    ? { text: option1, odds: odds1, pool: wager1 }
    : { text: option2, odds: odds2, pool: wager2 };
}

/** 15 gives "1.5", 20 gives "2.0". */
export function oddsText(odds: number): string {
  return (odds / 10).toFixed(1);
}

/** What a stake wins on top of itself. */
export function payout(odds: number, stake: number): number {
  return Math.trunc((Math.max(0, odds - 10) * stake) / 10);
}

/** What further winners of an option can still be paid. */
export function poolLeft(prophesy: ProphesyData, option: Option): number {
  const { odds, pool } = getOption(prophesy, option);
  return prophesy.gold - payout(odds, pool);
}

/** Not even the smallest stake could be paid. */
export function isSoldOut(prophesy: ProphesyData, option: Option, minWager: number): boolean {
  const left = poolLeft(prophesy, option);
  return left === 0 || left < payout(getOption(prophesy, option).odds, minWager);
}

/** The winnings of another stake can still be paid. */
export function isCovered(prophesy: ProphesyData, option: Option, stake: number): boolean {
  return payout(getOption(prophesy, option).odds, stake) <= poolLeft(prophesy, option);
}

/** What the pool allows; infinite at odds that win nothing. */
export function largestStake(prophesy: ProphesyData, option: Option): number {
  const { odds } = getOption(prophesy, option);
  if (odds <= 10) return Infinity;
  return Math.max(0, Math.trunc((poolLeft(prophesy, option) * 10) / (odds - 10)));
}

/** The viewer's; there is never a second one. */
export function ownStake({ wager }: ProphesyData): Wager | null {
  return wager?.[0] ?? null;
}

export function stakedOption({ answer }: Wager): Option {
  return answer === 1 ? 1 : 2;
}

/** The winning option's text. */
export function resultText(prophesy: ProphesyData): string {
  const result = prophesyResult(prophesy);
  return result === 1 || result === 2 ? getOption(prophesy, result).text : '流局';
}

/** What the viewer has won; null while there is no result, and for a stake that didn't win. */
export function ownWinnings(prophesy: ProphesyData): number | null {
  const stake = ownStake(prophesy);
  const result = prophesyResult(prophesy);
  if (!stake || (result !== 1 && result !== 2) || stakedOption(stake) !== result) return null;
  return payout(getOption(prophesy, result).odds, stake.gold);
}

/** What the result brings into the viewer's account: the stake and what it has won, or a void one's stake. */
export function paidOut(prophesy: ProphesyData): number {
  const stake = ownStake(prophesy)?.gold ?? 0;
  const winnings = ownWinnings(prophesy);
  if (winnings !== null) return stake + winnings;
  const result = prophesyResult(prophesy);
  return result === null || result === 1 || result === 2 ? 0 : stake;
}

/** Of all stakes, as a fraction. */
export function firstShare({ wager1, wager2 }: ProphesyData): number {
  const all = wager1 + wager2;
  return all === 0 ? 0.5 : wager1 / all;
}

/** Stakes are taken. */
export function isOpen(prophesy: ProphesyData, now: number): boolean {
  return prophesyResult(prophesy) === null && now < prophesy.endTime;
}
