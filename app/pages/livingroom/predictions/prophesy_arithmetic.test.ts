import { expect, test } from 'vitest';
import { ProphesyData, Wager } from '../../../model/prophesy';
import {
  firstShare,
  isOpen,
  isSoldOut,
  oddsText,
  ownWinnings,
  paidOut,
  payout,
  poolLeft,
} from './prophesy_arithmetic';

test.each([
  { odds1: 20, wager1: 500, gold: 500, minWager: 100, isFull: true },
  { odds1: 15, wager1: 1900, gold: 1000, minWager: 100, isFull: false },
  { odds1: 15, wager1: 1901, gold: 1000, minWager: 100, isFull: false },
  { odds1: 15, wager1: 1920, gold: 1000, minWager: 100, isFull: true },
  // Even odds win nothing, which can always be paid.
  { odds1: 10, wager1: 5000, gold: 1, minWager: 100, isFull: false },
  { odds1: 10, wager1: 0, gold: 0, minWager: 100, isFull: true },
])(
  'odds $odds1, $wager1 staked, $gold to pay from: sold out is $isFull',
  ({ minWager, isFull, ...fields }) => {
    // The same on the other side, where the first option's figures would be wrong.
    const { odds1: odds2, wager1: wager2, gold } = fields;
    const first = ProphesyData.create({ ...fields, odds2: 30, wager2: gold + 1 });
    const second = ProphesyData.create({ gold, odds1: 30, wager1: gold + 1, odds2, wager2 });
    expect([isSoldOut(first, 1, minWager), isSoldOut(second, 2, minWager)]).toEqual([isFull, isFull]);
  },
);

test('payouts are cut to whole diamonds', () => {
  expect([payout(15, 1901), payout(13, 7), payout(9, 15)]).toEqual([950, 2, 0]);
  expect(poolLeft(ProphesyData.create({ odds1: 15, wager1: 400, gold: 1000 }), 1)).toBe(800);
  expect([15, 20, 105].map(oddsText)).toEqual(['1.5', '2.0', '10.5']);
});

test('a stake wins with its option alone, and only once there is a result; a void one comes back', () => {
  const wager = [Wager.create({ answer: 2, gold: 300 })];
  const ended = (answer: number, answerTime = 1) =>
    ProphesyData.create({ odds1: 50, odds2: 18, answer, answerTime, wager });
  const ends = [ended(2), ended(1), ended(3), ended(2, 0)];
  expect(ends.map(ownWinnings)).toEqual([240, null, null, null]);
  expect(ends.map(paidOut)).toEqual([540, 0, 300, 0]);
  expect(ownWinnings(ProphesyData.create({ odds2: 18, answer: 2, answerTime: 1, wager: [] }))).toBeNull();
});

test('shares of the pools; stakes are taken until the end time', () => {
  const share = (wager1: number, wager2: number) => firstShare(ProphesyData.create({ wager1, wager2 }));
  expect([share(0, 0), share(0, 500), share(500, 0), share(100, 300)]).toEqual([0.5, 0, 1, 0.25]);
  const prophesy = ProphesyData.create({ endTime: 100, answerTime: 0 });
  expect([isOpen(prophesy, 99), isOpen(prophesy, 100)]).toEqual([true, false]);
  expect(isOpen({ ...prophesy, answerTime: 1 }, 99)).toBe(false);
});
