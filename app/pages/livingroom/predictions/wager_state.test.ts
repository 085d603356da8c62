// @vitest-environment jsdom
import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Constant } from '../../../constant/constant';
import { HotEventBusUtils } from '../../../eventbus/event_bus_util';
import { OnRefreshProphesyEvent } from '../../../eventbus/events';
import { signedIn } from '../../../http/signed_in';
import { ProphesyData, Wager } from '../../../model/prophesy';
import { UNCONFIRMED } from '../../../platform/transport';
import { CustomRoute, pageStack } from '../../../routers/page_stack';
import { LoginPage } from '../../../routers/pages';
import { ProphesySuccessDialog } from '../pages';
import {
  asked,
  backendAnswers,
  later,
  openPages,
  signInAnn,
  startPhone,
  told,
  topPage,
  wait,
} from '../../phone_for_test';
import type { Option } from './prophesy_arithmetic';
import { WagerState } from './wager_state';

vi.mock('../../../platform/transport');
vi.mock('../../../platform/debug_log');

const answers = { 'POST prophesy/wager': Wager.create({ id: 'w', answer: 1, gold: 1, addTime: 5 }) };

beforeEach(async () => {
  await startPhone();
  runInAction(() => (Constant.minWager = 10));
  backendAnswers(answers);
});
afterEach(() => {
  pageStack.entries.clear();
  vi.useRealTimers();
});

function open(balance: number, fields: Partial<ProphesyData> = {}, option: Option = 1) {
  signInAnn({ gold: balance });
  const prophesy = ProphesyData.create({
    id: 'p',
    odds1: 15,
    wager1: 400,
    odds2: 15,
    wager2: 2000,
    gold: 1000,
    ...fields,
  });
  return new WagerState(pageStack.push(CustomRoute(() => null, {})), prophesy, option, 'room');
}

const even = { odds1: 10, wager1: 5000 };

test.each<[string, number, Partial<ProphesyData>, string, string]>([
  // What the pool allows, in tens.
  ['a large amount', 5000, {}, '2345', '1600'],
  ['an amount between tens', 5000, {}, '57', '50'],
  ['a single digit', 5000, {}, '5', '5'],
  ['what a spent pool allows', 5000, { wager1: 2000 }, '50', '0'],
  ['an overspent pool', 5000, { wager1: 2600 }, '50', '0'],
  ['a small rest of the pool', 5000, { wager1: 1990 }, '50', '10'],
  ['odds that win nothing', 5000, even, '70000', '70000'],
])('types %s', (_name, balance, fields, typed, confirmed) => {
  const state = open(balance, fields);
  state.type(typed);
  state.confirm();
  expect(state.text).toBe(confirmed);
});

test.each([
  [95, {}, '90'],
  [7, {}, '7'],
  [5000, {}, '1600'],
  [5000, even, '5000'],
])('all of a balance of %i with %o is %s', (balance, fields, all) => {
  const state = open(balance, fields);
  state.stakeAll();
  expect(state.text).toBe(all);
});

test.each<[string, number, Partial<ProphesyData>, string, number | null, string[]]>([
  ['up to the last of the pool', 5000, {}, '1600', 1600, []],
  ['nothing', 5000, {}, '0', null, ['输入钻石数量低于10']],
  ['less than the smallest stake', 5000, {}, '9', null, ['输入钻石数量低于10']],
  ['in a spent pool', 5000, { wager1: 2000 }, '100', null, ['输入钻石数量低于10']],
  ['at odds that win nothing', 5000, even, '100', null, ['赔率过低，赢了也没有收益']],
  ['more than the balance', 95, {}, '200', 90, []],
  ['with an empty purse', 0, {}, '200', null, ['钻石余额不足']],
])('stakes %s', async (_name, balance, fields, typed, sent, messages) => {
  const state = open(balance, fields);
  backendAnswers({
    ...answers,
    get 'GET user'() {
      const isTaken = asked.some(({ body }) => body);
      return { id: 'ann', gold: balance - (isTaken && sent ? sent : 0) };
    },
  });
  state.type(typed);
  void state.doWager();
  // Somebody in a hurry.
  if (sent !== null) void state.doWager();
  await wait(0);
  expect(asked.flatMap(({ body }) => body ?? [])).toEqual(
    sent === null ? [] : [{ prophesyId: 'p', answer: 1, gold: sent }],
  );
  expect(told()).toEqual(messages);
  expect(signedIn.user?.gold).toBe(balance - (sent ?? 0));
});

test.each([
  ['bought meanwhile', { id: 'ann', gold: 300 }],
  ['that nobody can count now', null],
])('diamonds %s can be staked', async (_, user) => {
  backendAnswers({ ...answers, 'GET user': user });
  const state = open(0);
  state.type('200');
  await state.doWager();
  expect([asked.flatMap(({ body }) => body ?? []), told()]).toEqual([
    [{ prophesyId: 'p', answer: 1, gold: 200 }],
    [],
  ]);
});

test('who types another amount while the balance is counted anew has staked nothing yet', async () => {
  backendAnswers({ ...answers, 'GET user': later({ id: 'ann', gold: 95 }) });
  const state = open(95);
  state.type('200');
  const stake = state.doWager();
  state.type('50');
  await Promise.all([stake, wait()]);
  expect([asked.flatMap(({ body }) => body ?? []), state.text]).toEqual([[], '50']);
});

test('a placed stake is announced even when the sheet is gone, a refused one leaves it open', async () => {
  const announced: unknown[] = [];
  const subscription = HotEventBusUtils.on(OnRefreshProphesyEvent, (event) => announced.push(event));
  const state = open(500);
  state.type('100');
  const placed = state.doWager();
  pageStack.entries[0]?.close();
  await placed;
  expect(announced).toMatchObject([{ type: 8, time: 5, data: { id: 'p', wager: [{ id: 'w' }] } }]);
  expect(pageStack.entries).toHaveLength(1);

  backendAnswers({ 'POST prophesy/wager': [400, { message: '该预言已不能参与~' }] });
  pageStack.entries.clear();
  const late = open(500);
  late.type('100');
  await late.doWager();
  expect([pageStack.top?.isClosing, late.text, signedIn.user?.gold]).toEqual([false, '100', 500]);
  expect(told()).toEqual(['该预言已不能参与~']);
  subscription.cancel();
});

test('a stake whose answer was lost counts once the room hears of it, with the balance that is left', async () => {
  backendAnswers({ 'POST prophesy/wager': null, 'GET user': { id: 'ann', gold: 400 } });
  const prophesy = observable(ProphesyData.create({ id: 'p', odds1: 15, wager1: 0, gold: 1000 }));
  signInAnn({ gold: 500 });
  const state = new WagerState(pageStack.push(CustomRoute(() => null, {})), prophesy, 1, 'room');
  state.initState();
  state.type('100');
  await Promise.all([state.doWager(), wait(15_000)]);
  expect([openPages().length, state.balance]).toEqual([1, 400]);
  runInAction(() => (prophesy.wager = [Wager.create({ answer: 1, gold: 100 })]));
  await wait(400);
  expect(openPages()).toEqual([ProphesySuccessDialog]);
  state.dispose();
});

test('a stake counts as soon as the room hears of it, and its late answer doesn’t take what it has won', async () => {
  const stake = Wager.create({ id: 'w', answer: 1, gold: 100 });
  backendAnswers({ 'POST prophesy/wager': later(stake), 'GET user': { id: 'ann', gold: 550 } });
  const prophesy = observable(ProphesyData.create({ id: 'p', odds1: 15, wager1: 0, gold: 1000 }));
  signInAnn({ gold: 500 });
  const state = new WagerState(pageStack.push(CustomRoute(() => null, {})), prophesy, 1, 'room');
  state.initState();
  await wait(0);
  signInAnn({ gold: 500 });
  state.type('100');
  const placed = state.doWager();
  runInAction(() => (prophesy.wager = [stake]));
  expect([openPages().at(-1), state.balance]).toEqual([ProphesySuccessDialog, 400]);
  signInAnn({ gold: 550 });
  await Promise.all([placed, wait()]);
  expect([openPages(), state.balance]).toEqual([[ProphesySuccessDialog], 550]);
  state.dispose();
});

test('of a stake whose answer was lost, the next one says that it has worked, and not itself', async () => {
  const prophesy = { id: 'later', wager: [] };
  backendAnswers({ 'POST prophesy/wager': null, 'GET prophesy?roomId=room': { data: [prophesy] } });
  const lost = open(500);
  lost.type('100');
  await Promise.all([lost.doWager(), wait(60_000)]);
  // A list without that prediction doesn't say that it has failed.
  expect(told()).toEqual([UNCONFIRMED]);
  pageStack.entries.clear();
  const data = [prophesy, { id: 'p', wager: [{ answer: 1, gold: 100 }] }];
  backendAnswers({ 'POST prophesy/wager': null, 'GET prophesy?roomId=room': { data } });
  const next = open(500, { wager2: 0 }, 2);
  next.type('50');
  await Promise.all([next.doWager(), wait(500)]);
  expect(topPage(ProphesySuccessDialog).props).toMatchObject({ title: '上次的支持已成功' });
});

test('who was signed out meanwhile signs in first', async () => {
  const state = open(500);
  state.type('100');
  signedIn.forget();
  await state.doWager();
  expect([openPages().at(-1), state.text, asked]).toEqual([LoginPage, '100', []]);
});
