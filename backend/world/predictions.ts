// Predictions of a room: viewers stake diamonds on one of two options until time is up; later one of them wins.
import { minWager } from './catalogue';
import type { Member, Members } from './members';
import type { Random } from './random';
import { prophesies } from './texts';

export interface Stake {
  id: string;
  userId: string;
  answer: 1 | 2;
  gold: number;
  time: number;
}

export interface Prediction {
  id: string;
  title: string;
  options: [string, string];
  /** In tenths. */
  odds: [number, number];
  /** What winners can be paid in all, on top of their stakes. */
  fund: number;
  /** Staked by others than the members of this run. */
  earlier: [number, number];
  stakes: Stake[];
  startTime: number;
  /** End of staking. */
  endTime: number;
  /** 0 while there is no result; 1, 2, or 3 for void. */
  answer: number;
  answerTime: number;
}

export const pool = (prediction: Prediction, option: 1 | 2): number =>
  prediction.stakes
    .filter((stake) => stake.answer === option)
    .reduce((sum, stake) => sum + stake.gold, prediction.earlier[option - 1]);

/** What winners of an option get on top of a stake. */
export const winnings = (prediction: Prediction, option: 1 | 2, stake: number): number =>
  Math.trunc((Math.max(0, prediction.odds[option - 1] - 10) * stake) / 10);

/** What an option's winners would get in all if it won. */
const liability = (prediction: Prediction, option: 1 | 2) =>
  winnings(prediction, option, pool(prediction, option));

export const isOpen = (prediction: Prediction, now: number) =>
  prediction.answerTime === 0 && now < prediction.endTime;

/** Why the member can't stake this; undefined when nothing is in the way. */
export function objection(prediction: Prediction, staker: Member, option: 1 | 2, gold: number, now: number) {
  if (!isOpen(prediction, now)) return '该预言已不能参与~';
  if (prediction.stakes.some((stake) => stake.userId === staker.id)) return '该预言已不能参与~';
  if (gold < minWager) return `输入钻石数量低于${minWager}`;
  if (gold % 10 !== 0) return '投入数量必须为10的倍数';
  if (gold > staker.purse.gold) return '钻石余额不足';
  if (liability(prediction, option) + winnings(prediction, option, gold) > prediction.fund)
    return '输入钻石数量超出范围';
  return undefined;
}

let stakeId = 800001;

export function placeStake(
  prediction: Prediction,
  staker: Member,
  option: 1 | 2,
  gold: number,
  now: number,
): Stake {
  staker.purse.change('gold', -gold, 'stake', now, prediction.title);
  const stake = { id: String(stakeId++), userId: staker.id, answer: option, gold, time: now };
  prediction.stakes.push(stake);
  return stake;
}

/** Gives the result and pays: a void prediction (3) returns every stake. */
export function settle(prediction: Prediction, answer: number, members: Members, now: number) {
  prediction.answer = answer;
  prediction.answerTime = now;
  prediction.endTime = Math.min(prediction.endTime, now);
  for (const stake of prediction.stakes) {
    const { purse } = members.get(stake.userId);
    const { title } = prediction;
    if (answer === 3) purse.change('gold', stake.gold, 'refund', now, title);
    else if (stake.answer === answer) {
      purse.change('gold', stake.gold + winnings(prediction, answer, stake.gold), 'payout', now, title);
    }
  }
}

let predictionId = 700001;

/** A prediction that opens at the given time; one that ended long ago has its result already. */
export function makePrediction(random: Random, startTime: number): Prediction {
  const [title, ...options] = random.pick(prophesies);
  const endTime = startTime + random.int(4, 10) * 60;
  const over = endTime < Date.now() / 1000;
  return {
    id: String(predictionId++),
    title,
    options,
    odds: [random.int(13, 28), random.int(13, 28)],
    fund: random.int(2, 12) * 1000,
    earlier: [random.int(0, 90) * 10, random.int(0, 90) * 10],
    stakes: [],
    startTime,
    endTime,
    answer: over ? drawResult(random) : 0,
    answerTime: over ? endTime + 60 : 0,
  };
}

export const drawResult = (random: Random) => random.pick([1, 1, 1, 1, 2, 2, 2, 2, 3]);
