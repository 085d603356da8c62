/*
 * Holds the purses of gold and silver against the records that are said to explain them, over HTTP
 * and in the running backend's own objects. The first test rebuilds the balances of four accounts
 * from their lists; the later ones act through requests and then read the balance again. The
 * backend is shared by the tests, so whoever needs a clean start gets an account of their own from
 * newcomer(). The agent's figures are checked the same way: three answers must come to one total.
 */
import { expect, it } from 'vitest';
import { startOfMonth, unixNow } from './clock';
import { startTestBackend } from './client_for_test';
import type { Member } from './world/members';

const backend = startTestBackend();
const { ask, signIn } = backend;

/**
 * Adds up the signed changes of one currency; a purse without such changes gives 0.
 */
const sum = ({ purse }: Member, currency: string) =>
  purse.changes
    .filter((change) => change.currency === currency)
    .reduce((total, { delta }) => total + delta, 0);

it.each([0, 1, 2, 3])('account %i owns what its records add up to', async (account) => {
  const { token, user } = await signIn(account);
  const [gold, silver] = [sum(user, 'gold'), sum(user, 'silver')];
  expect((await ask('GET', 'user', undefined, token)).json).toMatchObject({ gold, silver });

  const everything = 'page=1&num=100&startTime=0&endTime=9999999999';
  // Asks for page after page until one comes back empty, so the loop relies on the server
  // answering [] past the end. The replace() touches only the page number, as in page=2&num=100.
  const all = async (path: string) => {
    const rows = [];
    for (let page = 1; ; page++) {
      const { json } = await ask(
        'GET',
        `${path}?${everything.replace('page=1', `page=${page}`)}&type=silverDetail`,
        undefined,
        token,
      );
      if (json.length === 0) return rows;
      rows.push(...json);
    }
  };
  const total = (rows: Record<string, number>[], key: string) =>
    rows.reduce((whole, row) => whole + row[key], 0);
  expect(total(await all('detail/list'), 'delta')).toBe(silver);
  const [recharges, gifts, wagers] = [
    await all('rechargeRecord/list'),
    await all('reward/list'),
    await all('wager/list'),
  ];
  // What betting brought in net. An answer of 3 leaves the total as it was, any other mismatch
  // costs the stake, and a hit adds the profit without the stake. Odds are in tenths: a stake of
  // 25 at odds 15 gives (15 - 10) * 25 / 10 = 12.5, cut to 12.
  const won = wagers.reduce((whole, { answer, gold: stake, prophesy: [prediction] }) => {
    if (prediction.answer === 3) return whole;
    if (prediction.answer !== answer) return whole - stake;
    return whole + Math.trunc(((prediction[`odds${answer}`] - 10) * stake) / 10);
  }, 0);
  // No list is asked for these rewards, so they come from the purse itself.
  const signedIn = user.purse.changes.filter(
    ({ currency, reason }) => currency === 'gold' && reason === 'signIn',
  );
  expect(
    total(recharges, 'rechargeGold') - total(gifts, 'giftGold') + won + total(signedIn as never, 'delta'),
  ).toBe(gold);
});

/** Somebody new, whom no other test knows. */
let phone = 13600000000;
/**
 * The code has to be requested before the login, which otherwise refuses it. Each call takes the
 * next phone number, and send() carries the new token from then on.
 */
async function newcomer() {
  const fields = { area: '86', phone: String(phone++) };
  await ask('POST', 'sms', fields);
  const { json } = await ask('POST', 'user/login', { ...fields, code: '1234', jpushId: '' });
  const token = String(json.token);
  const send = (method: string, path: string, body?: object) => ask(method, path, body, token);
  return { token, send, id: String(json.data.id) };
}

it('pays for what somebody new really does, and once only', async () => {
  const { id, send } = await newcomer();
  const member = backend.services.world.members.get(id);
  const silver = async () => (await send('GET', 'user')).json.silver;
  // Both requests are under way together, so a reward that is checked and booked in separate steps
  // could be paid twice. Either may win, hence the sorting.
  const twice = async (path: string, body: object) =>
    (await Promise.all([send('POST', path, body), send('POST', path, body)]))
      .map(({ status }) => status)
      .sort();
  expect(await silver()).toBe(100);

  // Three follows with one undone in between still leave followComplete at 1.
  await send('POST', 'follow', { selectId: '100001' });
  await send('DELETE', 'follow', { selectId: '100001' });
  await send('POST', 'follow', { selectId: '100001' });
  await send('POST', 'follow', { selectId: '110001' });
  await send('POST', 'share?type=story', { targetId: '300001' });
  expect((await send('GET', 'dailyTask')).json).toMatchObject({
    followComplete: 1,
    shareVideoComplete: 1,
    receive: 2,
  });
  expect(await twice('dailyTask/receive', { type: 1 })).toEqual([200, 400]);
  expect(await silver()).toBe(110);

  // Whatever a client claims to have earned.
  expect(await twice('dailyTask/signIn', { gold: 999, silver: 999 })).toEqual([200, 400]);
  expect(await silver()).toBe(120);
  expect((await send('POST', 'dailyTask/watchNews')).json).toEqual({ silver: 8 });
  expect(await silver()).toBe(128);
  // The opening 100 must be booked as a change too: 100 + 10 + 10 + 8 = 128.
  expect(sum(member, 'silver')).toBe(128);
});

it('exchanges what can be paid, is there, and not too often', async () => {
  const [one, other] = [await newcomer(), await newcomer()];
  const [gloves, bottle] = [{ id: 9 }, { id: 5 }];
  // Sets the balance to this amount rather than adding to it.
  const own = (id: string, silver: number) =>
    backend.services.world.members.get(id).purse.correct('silver', silver, unixNow());
  const exchange = async ({ send }: typeof one, ware: object) =>
    (await send('POST', 'shop/exchange', ware)).json;
  // One short of the price: 2799 is refused, and 2800 is taken down to exactly 0.
  own(one.id, 2799);
  expect((await exchange(one, gloves)).message).toBe('积分不足');
  own(one.id, 2800);
  expect(await exchange(one, gloves)).toBe('ok');
  expect((await one.send('GET', 'user')).json.silver).toBe(0);

  // With 10,000 to spend, only the stock can stand in the way: the exchange above took the last
  // gloves.
  own(other.id, 10_000);
  expect((await exchange(other, gloves)).message).toBe('商品已兑完');
  expect([await exchange(other, bottle), await exchange(other, bottle)]).toEqual(['ok', 'ok']);
  expect((await exchange(other, bottle)).message).toBe('本月兑换次数已用完');
  // Ware 9 is missing because it is sold out, ware 5 because this member has used up the month's
  // two exchanges.
  const offered = (await other.send('GET', 'shop')).json.filter(
    (ware: { exchange: boolean }) => ware.exchange,
  );
  expect(offered.map((ware: { id: number }) => ware.id)).toEqual([1, 2, 3, 4, 6, 7, 8, 10]);
});

it('keeps months apart to the second', async () => {
  const { id, send } = await newcomer();
  const { world } = backend.services;
  const member = world.members.get(id);
  const start = startOfMonth(unixNow());
  // One order in the last second of the old month and one in the first second of the new.
  for (const time of [start - 1, start]) {
    const order = world.orders.place(member, 1, 'WECHAT_APP', time)!;
    world.orders.settle(order, 'paid', member, time);
  }
  const times = async (from: number, until: number) => {
    const { json } = await send(
      'GET',
      `rechargeRecord/list?state=true&page=1&num=10&startTime=${from}&endTime=${until}`,
    );
    return json.map((row: { createTime: number }) => row.createTime);
  };
  // The end of a range does not belong to it, while its start does. An order at exactly `start` is
  // therefore left out here and found by the next question.
  expect(await times(startOfMonth(start - 1), start)).toEqual([start - 1]);
  expect(await times(start, start + 31 * 86_400)).toEqual([start]);
});

it('tells an agent the same income by day, by member and in all', async () => {
  const { token } = await signIn(5);
  const get = async (path: string) => (await ask('GET', path, undefined, token)).json;
  const agent = await get('agent');
  const total = (rows: { income: number }[]) => rows.reduce((whole, { income }) => whole + income, 0);
  // The agent's own record leaves out today's income and keeps what was cashed out apart, so the
  // three are added before comparing.
  const all = agent.income + agent.cashout + Number(await get('agent/todayIncome'));
  // Without this, three totals of 0 would agree and prove nothing.
  expect(all).toBeGreaterThan(0);
  expect(total(await get('agent/dailyIncome/list?startTime=20000101&endTime=20991231'))).toBe(all);
  expect(total(await get(`agent/user/list?agentId=x&orderCol=income`))).toBe(all);
});
