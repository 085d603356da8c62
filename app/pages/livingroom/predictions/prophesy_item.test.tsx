// @vitest-environment jsdom
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ProphesyData, Wager } from '../../../model/prophesy';
import { UserInfo } from '../../../model/user_info';
import { pageStack } from '../../../routers/page_stack';
import { SpUtil } from '../../../platform/sp_util';
import { toasts } from '../../../utils/toast_util';
import { renderForTest } from '../../../widget/render_for_test';
import { RoomPredictions } from './room_predictions';
import { ProphesyItem } from './prophesy_item';
import { signedIn } from '../../../http/signed_in';

const NOW = 1_800_000_000;

beforeEach(async () => {
  vi.useFakeTimers({ now: NOW * 1000 });
  await SpUtil.getInstance();
  signedIn.save(UserInfo.create({ id: 'me', token: 't' }));
});

afterEach(() => {
  pageStack.entries.clear();
  vi.useRealTimers();
});

function card(fields: Partial<ProphesyData>) {
  const prophesy = ProphesyData.create({
    odds1: 15,
    odds2: 18,
    wager1: 0,
    wager2: 0,
    gold: 1000,
    answer: 0,
    answerTime: 0,
    endTime: NOW + 65,
    wager: [],
    ...fields,
  });
  const { place } = renderForTest(
    <ProphesyItem prophesy={prophesy} prophesies={new RoomPredictions('room')} />,
  );
  const texts = (selector: string) => [...place.querySelectorAll(selector)].map((each) => each.textContent);
  return { state: texts('h3 + p')[0], options: texts('button'), tap: (option: number) => tap(place, option) };
}

function tap(place: HTMLElement, option: number) {
  act(() => place.querySelectorAll('button')[option - 1]?.click());
}

const stake = (answer: number) => [Wager.create({ answer, gold: 300 })];
const ODDS = ['赔率：1.5', '赔率：1.8'];
const decided = (answer: number) => ({ answer, answerTime: 1 });

test.each<[string, Partial<ProphesyData>, string, string[]]>([
  ['open', {}, '00:01:05', ODDS],
  ['open, staked', { wager: stake(1) }, '已投注    00:01:05', ['已投300 ', ODDS[1]]],
  ['at its end', { endTime: NOW }, '00:00:00', ODDS],
  ['closed', { endTime: 0 }, '已结束', ODDS],
  ['closed, staked', { endTime: 0, wager: stake(2) }, '等待预言结果', [ODDS[0], '已投300 ']],
  [
    'sold out over an own stake',
    { wager1: 2000, wager: stake(1) },
    '已投注    00:01:05',
    ['已售罄', ODDS[1]],
  ],
  ['decided', decided(1), '已结束', ODDS],
  ['won', { ...decided(2), wager: stake(2) }, '恭喜你，您答对了！赢得240', [ODDS[0], '已投300 ']],
  ['lost', { ...decided(1), wager: stake(2) }, '很遗憾，您答错了，再接再厉~', [ODDS[0], '已投300 ']],
  ['void', { ...decided(3), wager: stake(2) }, '流局', ODDS],
])('%s', (_name, fields, state, options) => {
  const shown = card(fields);
  expect([shown.state, shown.options]).toEqual([state, options]);
});

test('takes a stake only while there is time, and only one', () => {
  card({}).tap(1);
  expect(pageStack.entries).toHaveLength(1);
  for (const fields of [{ endTime: NOW }, { wager: stake(1) }, decided(1)]) {
    toasts.message = '';
    card(fields).tap(2);
    expect(toasts.message).toBe('该预言已不能参与~');
  }
  card({ wager1: 2000 }).tap(1);
  expect(pageStack.entries).toHaveLength(1);
});
