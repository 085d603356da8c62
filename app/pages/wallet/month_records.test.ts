// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ProphesyData, WyWager } from '../../model/prophesy';
import { Reward } from '../../model/reward';
import { serviceTime } from '../../platform/service_time';
import { ChosenMonth } from '../../widget/dialogs/month_choice';
import { asked, backendAnswers, signInAnn, startPhone, wait } from '../phone_for_test';
import { MonthRecordsState } from './month_records';
import { outcomeOf } from './stake_outcome';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');
beforeEach(startPhone);
afterEach(() => void vi.useRealTimers());

const unix = (year: number, month: number) => new Date(year, month).getTime() / 1000;

test('asks for a month from its first second to that of the next, and drops what comes for another', async () => {
  signInAnn();
  // The phone's clock is ahead.
  vi.setSystemTime(new Date(2026, 0, 1, 5));
  serviceTime.hear(new Date(2025, 11, 31, 23, 59, 59).toUTCString());
  const address = (from: number, until: number) =>
    `GET reward/list?state=true&page=1&num=10&startTime=${from}&endTime=${until}`;
  const december = address(unix(2025, 11), unix(2026, 0));
  const february = address(unix(2024, 1), unix(2024, 2));
  backendAnswers({
    [december]: [200, [{ id: 'gift in December' }]],
    [february]: [200, [{ id: 'gift in February' }]],
  });

  const month = new ChosenMonth();
  const kind = { url: '/api/reward/list', record: Reward, fields: { state: true }, empty: '' };
  const records = new MonthRecordsState(kind, month);
  records.initState();
  expect(month.label).toBe('2025年12月');
  month.choose(new Date(2024, 1, 29));
  await wait();
  expect(asked.map(({ request }) => request)).toEqual([december, february]);
  expect([month.label, records.list.rows.map(({ id }) => id)]).toEqual(['2024年2月', ['gift in February']]);
  records.dispose();
});

const prediction = { option1: '主队', option2: '客队', odds1: 13, odds2: 20, answerTime: 1 };
test.each([
  ['won', { answer: 1 }, { outcome: 'won', winner: '主队', odds: '1.3', winnings: 7 }],
  ['lost', { answer: 2 }, { outcome: 'lost', winner: '客队', odds: '1.3', winnings: 0 }],
  ['void', { answer: 3 }, { outcome: 'void', winner: '', winnings: 0 }],
  ['pending', { answer: 1, answerTime: 0 }, { outcome: 'pending', winner: '', winnings: 0 }],
])('a stake that is %s', (_, more, expected) => {
  const prophesy = [ProphesyData.create({ ...prediction, ...more })];
  expect(outcomeOf(WyWager.create({ answer: 1, gold: 25, prophesy }))).toMatchObject({
    chosen: '主队',
    ...expected,
  });
});

test('a stake whose prediction is lost has no outcome', () => {
  expect(outcomeOf(WyWager.create({ answer: 1, prophesy: [] }))).toBeNull();
  expect(outcomeOf(WyWager.create({ answer: 1 }))).toBeNull();
});
