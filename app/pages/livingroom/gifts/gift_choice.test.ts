// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { rowsOf } from '../../../http/ask';
import { Gift } from '../../../model/gift';
import { Recharge } from '../../../model/recharge';
import { Shop } from '../../../model/shop';
import { wechat } from '../../../platform/wechat';
import { type PageEntry, pageStack } from '../../../routers/page_stack';
import { RechargeWidget } from '../../../routers/pages';
import { signedIn } from '../../../http/signed_in';
import { ShowConfirmDialog } from '../../../widget/dialogs/show_confirm_dialog';
import { typeKey } from '../../../widget/inputs/number_keypad';
import {
  asked,
  backendAnswers,
  openPages,
  signInAnn,
  startPhone,
  told,
  topPage,
  wait,
} from '../../phone_for_test';
import { payments } from '../../wallet/payments';
import { GiftChoice } from './gift_choice';
import { GiftDrawerState } from './gift_drawer';
import { RoomGifts } from './room_gifts';

vi.mock('../../../platform/transport');
vi.mock('../../../platform/debug_log');

const gifts = [
  { id: 1, silver: 20, gold: 0 },
  { id: 2, silver: 0, gold: 10 },
].map((gift) => Gift.create(gift));

let choice: GiftChoice;
const sent = () => asked.flatMap(({ body }) => body ?? []);

beforeEach(async () => {
  await startPhone();
  signInAnn({ gold: 100, silver: 99 });
  backendAnswers({ 'GET user': { id: 'ann', gold: 100, silver: 99 } });
  choice = new GiftChoice(gifts, 'room', true);
});
afterEach(() => {
  choice.dispose();
  vi.useRealTimers();
});

test('prices are read again, and the gift that is about to be given stays the same', async () => {
  const room = new RoomGifts(() => true);
  backendAnswers({ 'GET gift/list': gifts });
  await room.load();
  const { chosen } = new GiftChoice(room.list, 'room', true);
  backendAnswers({ 'GET gift/list': [gifts[1], { ...gifts[0], silver: 30 }] });
  await room.load();
  expect(new GiftChoice(room.list, 'room', true).chosen).toBe(chosen);
  expect(chosen).toMatchObject({ id: 1, silver: 30 });
});

test.each([
  ['silver that is one short', 0, '5', [], ['积分不足'], [100, 99]],
  ['silver', 0, '4', ['4'], [], [100, 19]],
  ['diamonds to the last', 1, '10', ['10'], [], [0, 99]],
  ['none at all', 1, '0', ['0'], [], [100, 99]],
])('%s', async (_, gift, count, counts, messages, left) => {
  choice.choose(gifts[gift]);
  choice.pickCount(count);
  await choice.send();
  expect(sent()).toEqual(counts.map((each) => ({ giftId: String(gift + 1), count: each, roomId: 'room' })));
  expect([told(), [signedIn.user?.gold, signedIn.user?.silver]]).toEqual([messages, left]);
});

test('once sent, a count stays with its gift, and goes with another one or a reopened panel', async () => {
  const counts: string[] = [];
  const note = () => counts.push(choice.count);
  choice.pickCount('4');
  choice.choose(gifts[1]);
  note();
  // Another gift may be chosen before the answer is there.
  const sending = choice.send();
  choice.choose(gifts[1]);
  note();
  choice.choose(gifts[0]);
  note();
  await sending;
  choice.pickCount('2');
  choice.initState();
  note();
  await choice.send();
  choice.initState();
  note();
  expect(counts).toEqual(['4', '4', '1', '2', '1']);
  expect(sent()).toMatchObject([{ count: '4' }, { count: '2' }]);
});

test('what has no price isn’t sold', async () => {
  backendAnswers({
    'GET gift/list': [{ id: 1, gold: 0 }, { id: 2, gold: 5 }, { id: 3 }, { id: 4, silver: 5 }],
  });
  const room = new RoomGifts(() => true);
  await room.load();
  expect(room.list.map(({ id }) => id)).toEqual([1, 2, 4]);
  vi.spyOn(console, 'warn').mockReturnValue();
  expect(rowsOf(Shop)([{ id: 1 }, { id: 2, silver: 5 }])).toMatchObject([{ id: 2 }]);
  expect(
    rowsOf(Recharge)([
      { id: 1, gold: 60 },
      { id: 2, price: 600 },
    ]),
  ).toMatchObject([{ id: 2 }]);
});

test('what the backend refuses costs nothing', async () => {
  backendAnswers({ 'POST user/reward': [400, { message: '钻石余额不足' }] });
  choice.choose(gifts[1]);
  await choice.send();
  expect([told(), signedIn.user?.gold]).toEqual([['钻石余额不足'], 100]);
});

test('too few diamonds lead to a recharge, unless the panel has closed by then', async () => {
  const answerDialog = async (index: number): Promise<PageEntry> => {
    await choice.send();
    const { entry, props } = topPage(ShowConfirmDialog);
    props.onTap(index);
    entry.close();
    await wait();
    return entry;
  };
  choice.choose(gifts[1]);
  choice.pickCount('11');
  await answerDialog(0);
  expect(openPages()).toEqual([]);
  await answerDialog(1);
  expect(openPages()).toEqual([RechargeWidget]);
  pageStack.top?.close();
  await wait();
  await choice.send();
  topPage(ShowConfirmDialog).props.onTap(1);
  pageStack.top?.close();
  choice.dispose();
  await wait();
  expect([openPages(), sent()]).toEqual([[], []]);
  expect([choice.chosen, choice.count]).toEqual([gifts[1], '11']);
  // Nothing was sent yet.
  choice.choose(gifts[0]);
  expect(choice.count).toBe('11');
});

test.each([
  ['bought meanwhile', { id: 'ann', gold: 300 }],
  ['that nobody can count now', null],
])('diamonds %s can be given', async (_, user) => {
  backendAnswers({ 'GET user': user });
  choice.choose(gifts[1]);
  choice.pickCount('11');
  void choice.send();
  void choice.send();
  await wait();
  expect([sent().length, openPages(), told()]).toEqual([1, [], []]);
});

test('the drawer shows the gifts again a second after a recharge, and goes with its page', async () => {
  backendAnswers({
    'GET user': { id: 'ann', gold: 100 },
    'GET recharge/list': [200, [{ id: 1, price: 600, gold: 60 }]],
    'POST wechat/pay': { tradeNo: 'A' },
    'GET wechat/pay/check?tradeType=WECHAT_APP&tradeNo=A': { code: 'SUCCESS' },
  });
  vi.spyOn(wechat, 'pay').mockImplementation(
    async (placeOrder) => (await placeOrder(true)) && { errCode: 0 },
  );
  const stopFollowing = payments.watch();
  const drawer = new GiftDrawerState({ id: 'room', gifts: { list: gifts, load: async () => {} } });
  drawer.open();
  await wait();
  drawer.showRecharge();
  await drawer.recharge.getTradeNo();
  await wait(900);
  expect([drawer.showGiftPanel, told()]).toEqual([false, ['充值成功']]);
  await wait(200);
  expect([drawer.showGiftPanel, openPages().length]).toEqual([true, 1]);
  drawer.dispose();
  stopFollowing();
  await wait();
  expect(openPages()).toEqual([]);
});

test.each([
  ['7', '回退', '0'],
  ['12', '回退', '1'],
  ['0', '3', '3'],
  ['0', '0', '0'],
  ['1', '6', '16'],
  ['99999', '9', '99999'],
])('"%s" and the key %s give "%s"', (text, key, result) => expect(typeKey(text, key, 5)).toBe(result));

test('in full screen, who signs in again finds the gift and count that were chosen; the next user begins anew', () => {
  const drawer = new GiftDrawerState({ id: 'room', gifts: { list: gifts, load: async () => {} } });
  drawer.open();
  drawer.choice.choose(gifts[1]);
  drawer.choice.pickCount('520');
  const found = ['ann', 'ben'].map((id) => {
    signedIn.forget();
    signInAnn({ id });
    drawer.open();
    return [drawer.choice.chosen?.id, drawer.choice.count];
  });
  drawer.dispose();
  expect(found).toEqual([
    [2, '520'],
    [1, '1'],
  ]);
});
