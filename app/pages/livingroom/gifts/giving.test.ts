// @vitest-environment jsdom
// What gifts have cost at the backend, whatever became of their answers.
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

vi.mock('../../../platform/transport');
vi.mock('../../../platform/debug_log');

const gift = { giftId: 5, count: '1', roomId: 'room', cost: 10, currency: 'gold' } as const;
const done = { ok: true, value: true };
const doneEarlier = { ...done, isEarlier: true };
const unknown = { ok: false, isLost: true };

/** What the user has paid for, newest first. */
let paid: { createTime: number }[] = [];
let isCut = false;
/** The next one is done, and then nothing passes any more. */
let isLast = false;
/** How the backend answers gifts, after how long (ms), and whether it tells of their records. */
let answer: 'ok' | null = 'ok';
let latency = 0;
/** So long (ms) a gift waits at the backend before it is paid. */
let queue = 0;
let isListed = true;
let isOldestFirst = false;
/** It gives none from before the time that it was asked for. */
let keepsToRange = false;
/** So long (ms) after a payment the balance falls, and so long the user's record is on its way. */
let booking = 0;
let recordLatency = 0;
/** Where nothing reaches the backend. */
let isNowhere = false;
/** As the records name it. */
let room: string | undefined;

/** The same gift, from this phone or another one. */
function pay() {
  const createTime = Math.floor(Date.now() / 1000);
  const record = { id: `record ${paid.length}`, giftId: 5, giftCount: 1, roomId: room, createTime };
  paid.unshift(record);
}

/** The app, or its next run. */
async function openApp() {
  vi.resetModules();
  const { asked, backendAnswers } = await import('../../../http/backend_for_test');
  const { signInAnn } = await import('../../phone_for_test');
  const { SpUtil } = await import('../../../platform/sp_util');
  await SpUtil.getInstance();
  signInAnn({ gold: 1000 });
  backendAnswers({
    'GET dailyTask': {},
    'GET user': async () => {
      if (isCut) return null;
      const booked = paid.filter(({ createTime }) => createTime * 1000 + booking <= Date.now());
      const user = { id: 'ann', gold: 1000 - 10 * booked.length };
      if (recordLatency) await new Promise((resolve) => setTimeout(resolve, recordLatency));
      return user;
    },
    'GET reward/list': () => {
      if (isCut) return null;
      if (!isListed) return [500, ''];
      const query = new URLSearchParams(asked.at(-1)?.request.replace(/.*\?/, ''));
      const page = Number(query.get('page'));
      const since = keepsToRange ? Number(query.get('startTime')) : 0;
      const rows = paid.filter(({ createTime }) => createTime >= since);
      // Behind the last page it comes again.
      const first = Math.min(page - 1, Math.floor(Math.max(0, rows.length - 1) / 10)) * 10;
      return [200, (isOldestFirst ? rows.toReversed() : rows).slice(first, first + 10)];
    },
    'POST user/reward': async () => {
      if (isCut || isNowhere) return null;
      if (queue) await new Promise((resolve) => setTimeout(resolve, queue));
      pay();
      isCut = isLast;
      const told = isCut ? null : answer;
      if (latency) await new Promise((resolve) => setTimeout(resolve, latency));
      return told;
    },
  });
  return (await import('./giving')).giving;
}
type Giving = Awaited<ReturnType<typeof openApp>>;

async function give(giving: Giving) {
  const given = giving.give(gift);
  await vi.advanceTimersByTimeAsync(isCut || isLast || isNowhere || !isListed ? 30_000 : 10);
  return given;
}

/** So many taps, one soon after the other, and what became of each. */
async function tap(giving: Giving, taps: number) {
  const given: ReturnType<Giving['give']>[] = [];
  for (let count = 0; count < taps; count++) {
    given.push(giving.give(gift));
    await vi.advanceTimersByTimeAsync(150);
  }
  await vi.advanceTimersByTimeAsync(60_000);
  return Promise.all(given);
}

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  paid = [];
  isCut = isLast = isNowhere = isOldestFirst = keepsToRange = false;
  isListed = true;
  answer = 'ok';
  room = 'room';
  latency = queue = booking = recordLatency = 0;
});
afterEach(() => void vi.useRealTimers());

test.each(['panel', 'app'])(
  'a gift whose answer was lost isn’t paid again from the next %s',
  async (next) => {
    let giving = await openApp();
    await give(giving);
    isLast = true;
    expect(await give(giving)).toMatchObject(unknown);
    isCut = isLast = false;
    if (next === 'app') giving = await openApp();
    expect([await give(giving), paid.length]).toEqual([doneEarlier, 2]);
    // And then another one is meant.
    expect([await give(giving), paid.length]).toEqual([done, 3]);
  },
);

test('one that was paid as the network went is found, however often it was tried again since', async () => {
  const giving = await openApp();
  isLast = true;
  for (let tries = 0; tries < 5; tries++) expect(await give(giving)).toMatchObject(unknown);
  isCut = isLast = false;
  expect([await give(giving), paid.length]).toEqual([doneEarlier, 1]);
  expect([await give(giving), paid.length]).toEqual([done, 2]);
});

test('a panel that opens without a network gives as soon as there is one', async () => {
  const giving = await openApp();
  isCut = true;
  expect(await give(giving)).toMatchObject({ ok: false });
  isCut = false;
  expect([await give(giving), paid.length]).toEqual([done, 1]);
});

test.each(['newest', 'oldest'])(
  'of many gifts, listed %s first, the last is found as well',
  async (first) => {
    isOldestFirst = first === 'oldest';
    for (let gifts = 0; gifts < 15; gifts++) pay();
    await vi.advanceTimersByTimeAsync(60_000);
    const giving = await openApp();
    for (let gifts = 0; gifts < 20; gifts++) await give(giving);
    isLast = true;
    const last = giving.give(gift);
    await vi.advanceTimersByTimeAsync(1000);
    isCut = isLast = false;
    await vi.advanceTimersByTimeAsync(20_000);
    expect([await last, paid.length]).toEqual([done, 36]);
  },
);

test('quick gifts whose answers are all lost are each paid once, however many are tried again', async () => {
  const giving = await openApp();
  answer = null;
  isListed = false;
  expect(await tap(giving, 3)).toMatchObject([unknown, unknown, unknown]);
  answer = 'ok';
  expect(await tap(giving, 3)).toMatchObject([unknown, unknown, unknown]);
  isListed = true;
  expect(await tap(giving, 4)).toEqual([doneEarlier, doneEarlier, doneEarlier, done]);
  expect(paid).toHaveLength(4);
});

test('a lost gift isn’t paid again while an equal one is unanswered, which may have left its record', async () => {
  const giving = await openApp();
  queue = 45_000;
  const first = giving.give(gift);
  await vi.advanceTimersByTimeAsync(500);
  queue = 0;
  answer = null;
  const tries = async () => {
    const given = giving.give(gift);
    await vi.advanceTimersByTimeAsync(14_000);
    return given;
  };
  expect(await tries()).toMatchObject(unknown);
  answer = 'ok';
  expect([await tries(), paid.length]).toMatchObject([unknown, 1]);
  await vi.advanceTimersByTimeAsync(20_000);
  expect([await first, await give(giving), paid.length]).toEqual([done, doneEarlier, 2]);
  expect([await give(giving), paid.length]).toEqual([done, 3]);
});

test.each([
  ['was done', doneEarlier],
  ['never arrived', done],
])('after sixty quick gifts, the last, which %s, is told from the others', async (end, again) => {
  const giving = await openApp();
  latency = 300;
  for (let taps = 1; taps < 60; taps++) {
    void giving.give(gift);
    await vi.advanceTimersByTimeAsync(150);
  }
  if (end === 'was done') isLast = true;
  else isNowhere = true;
  expect(await give(giving)).toMatchObject({ ok: false });
  isCut = isLast = isNowhere = false;
  latency = 0;
  expect([await give(giving), paid.length]).toEqual([again, 60]);
});

test.each([
  ['an app that was closed', 24 * 3600_000],
  ['another window', 20_000],
])('a gift that is still on its way from %s isn’t paid again', async (_, time) => {
  latency = time;
  void (await openApp()).give(gift);
  await vi.advanceTimersByTimeAsync(2000);
  const giving = await openApp();
  latency = 0;
  expect([await give(giving), paid.length]).toEqual([doneEarlier, 1]);
  await vi.advanceTimersByTimeAsync(30_000);
  expect([await give(giving), paid.length]).toEqual([done, 2]);
});

test('the same gift from two windows at the same moment, both answers lost: each is paid once', async () => {
  const windows = [await openApp(), await openApp()];
  isListed = false;
  answer = null;
  latency = 1000;
  const before = { ...localStorage };
  const given = [];
  const written: object[] = [];
  for (const giving of windows) {
    given.push(giving.give(gift));
    await vi.advanceTimersByTimeAsync(1);
    // The other one doesn't see it yet.
    written.push({ ...localStorage });
    localStorage.clear();
    Object.assign(localStorage, before);
  }
  Object.assign(localStorage, ...written);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await Promise.all(given)).toMatchObject([unknown, unknown]);
  latency = 0;
  isListed = true;
  answer = 'ok';
  const again = [await give(windows[0]), await give(windows[1])];
  expect([again, paid.length]).toEqual([[doneEarlier, doneEarlier], 2]);
});

test('a gift whose answer was lost before the app was updated isn’t paid again', async () => {
  pay();
  const sentAt = Date.now();
  const kept = {
    id: 'lost',
    name: '1 × 5 in room',
    mark: '1 × 5 in room',
    sentAt,
    openUntil: sentAt + 25_000,
  };
  localStorage.setItem('sp:gifts ann', JSON.stringify([kept]));
  const giving = await openApp();
  expect([await give(giving), paid.length]).toEqual([doneEarlier, 1]);
  expect([await give(giving), paid.length]).toEqual([done, 2]);
});

test('where records don’t name the room, a lost gift is found soon after one to another', async () => {
  room = undefined;
  keepsToRange = true;
  const giving = await openApp();
  latency = 3000;
  void giving.give({ ...gift, roomId: 'other' });
  await vi.advanceTimersByTimeAsync(6000);
  latency = 0;
  answer = null;
  expect([await give(giving), paid.length]).toEqual([done, 2]);
});

test('where records don’t name the room, a gift to one doesn’t pass for that to another', async () => {
  room = undefined;
  const giving = await openApp();
  await give(giving);
  isNowhere = true;
  const given = giving.give({ ...gift, roomId: 'other' });
  await vi.advanceTimersByTimeAsync(60_000);
  expect([await given, paid.length]).toMatchObject([{ ok: false }, 1]);
});

test('where records name the room, a lost gift to one doesn’t pass for a lost one to another', async () => {
  const giving = await openApp();
  isListed = false;
  isNowhere = true;
  const never = giving.give({ ...gift, roomId: 'other' });
  await vi.advanceTimersByTimeAsync(100);
  isNowhere = false;
  answer = null;
  const lost = giving.give(gift);
  await vi.advanceTimersByTimeAsync(1000);
  isListed = true;
  await vi.advanceTimersByTimeAsync(60_000);
  expect([await never, await lost, paid.length]).toMatchObject([{ ok: false }, done, 1]);
});

test.each(['before', 'after'])(
  'one from another phone a minute %s doesn’t pass for one that never arrived',
  async (moment) => {
    const giving = await openApp();
    await give(giving);
    if (moment === 'before') pay();
    await vi.advanceTimersByTimeAsync(60_000);
    isNowhere = true;
    expect(await give(giving)).toMatchObject({ ok: false });
    isNowhere = false;
    await vi.advanceTimersByTimeAsync(60_000);
    if (moment === 'after') pay();
    expect([await give(giving), paid.length]).toEqual([done, 3]);
  },
);

test('while the records can’t be had, the second try says so, and the third isn’t held up', async () => {
  const giving = await openApp();
  answer = null;
  isListed = false;
  expect(await give(giving)).toMatchObject(unknown);
  answer = 'ok';
  expect([await give(giving), paid.length]).toMatchObject([unknown, 1]);
  expect([await give(giving), paid.length]).toEqual([done, 2]);
  // The first one is still remembered.
  isListed = true;
  expect([await give(giving), paid.length]).toEqual([doneEarlier, 2]);
});

test('what is on its way is taken from the balance once, also after the backend has taken it', async () => {
  const giving = await openApp();
  const { UserInfoUtil } = await import('../../../utils/user_info_util');
  const refreshed = async () => {
    await vi.advanceTimersByTimeAsync(10);
    await UserInfoUtil.refreshUser();
    return giving.balance('gold');
  };
  await give(giving);
  isNowhere = true;
  void giving.give(gift);
  expect([giving.balance('gold'), await refreshed()]).toEqual([980, 980]);
  isNowhere = false;
  latency = 5000;
  void giving.give(gift);
  expect([giving.balance('gold'), await refreshed()]).toEqual([970, 970]);
  await vi.advanceTimersByTimeAsync(60_000);
  expect([paid.length, giving.balance('gold')]).toEqual([2, 980]);
});

test.each([
  ['that books it two seconds later', { late: 2000, slow: 0 }],
  ['whose record of the user was asked for before it, and comes after it', { late: 0, slow: 500 }],
])('a gift stays paid at a backend %s', async (_, { late, slow }) => {
  const giving = await openApp();
  const { UserInfoUtil } = await import('../../../utils/user_info_util');
  booking = late;
  recordLatency = slow;
  void UserInfoUtil.refreshUser();
  recordLatency *= 4;
  await give(giving);
  const seen = new Set<number>();
  for (let time = 0; time < 10_000; time += 100) {
    seen.add(giving.balance('gold'));
    await vi.advanceTimersByTimeAsync(100);
  }
  expect([...seen]).toEqual([990]);
});

test('who tries a gift again that has taken the last diamonds isn’t sent to buy more', async () => {
  const giving = await openApp();
  const dear = { ...gift, cost: 2000 };
  expect(giving.canPay(dear)).toBe(false);
  isListed = false;
  answer = null;
  await give(giving);
  expect([giving.canPay(dear), giving.canPay({ ...dear, giftId: 6 })]).toEqual([true, false]);
});
