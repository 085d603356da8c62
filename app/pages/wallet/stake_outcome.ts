// How a stake of the user's own ended, from the prediction that comes with it.
import { type ProphesyData, type WyWager, prophesyResult } from '../../model/prophesy';
import { getOption, oddsText, payout, stakedOption } from '../livingroom/predictions/prophesy_arithmetic';

export type Outcome = 'pending' | 'won' | 'void' | 'lost';

export const outcomeNames: Record<Outcome, string> = {
  pending: '等待结果',
  won: '获胜',
  void: '流局',
  lost: '败北',
};

export interface StakeOutcome {
  title: string;
  outcome: Outcome;
  chosen: string;
  /** Empty while there is none. */
  winner: string;
  odds: string;
  /** On top of the stake; 0 unless it won. */
  winnings: number;
}

/** Null where the backend has lost the prediction. */
export function outcomeOf(wager: WyWager): StakeOutcome | null {
  const [prophesy] = wager.prophesy ?? [];
  if (!prophesy) return null;
  const outcome = resultFor(wager, prophesy);
  const chosen = getOption(prophesy, stakedOption(wager));
  const isDecided = outcome === 'won' || outcome === 'lost';
  return {
    title: prophesy.title,
    outcome,
    chosen: chosen.text,
    winner: isDecided ? getOption(prophesy, prophesy.answer === 1 ? 1 : 2).text : '',
    odds: oddsText(chosen.odds),
    winnings: outcome === 'won' ? payout(chosen.odds, wager.gold) : 0,
  };
}

function resultFor({ answer }: WyWager, prophesy: ProphesyData): Outcome {
  const result = prophesyResult(prophesy);
  if (result === null) return 'pending';
  if (result === answer) return 'won';
  return result === 3 ? 'void' : 'lost';
}
