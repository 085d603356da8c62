// @vitest-environment jsdom
// What gifts have cost at the backend, whatever became of their answers.
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

vi.mock('../../../platform/transport');
vi.mock('../../../platform/debug_log');

const gift = { giftId: 5, count: '1', roomId: 'room', cost: 10, currency: 'gold' } as const;

/** What the user has paid for, newest first. */
let paid: object[] = [];
let isCut = false;
/** The next one is done, and then nothing passes any more. */
let isLast = false;

/** The app, or its next run. */
async function openApp() {
  vi.resetModules();
  const { backendAnswers } = await import('../../../http/backend_for_test');
  const { signInAnn } = await import('../../phone_for_test');
  const { SpUtil } = await import('../../../platform/sp_util');
  await SpUtil.getInstance();
  signInAnn({ gold: 1000 });
  backendAnswers({
    'GET user': null,
    'GET reward/list': () => (isCut ? null : paid.slice(0, 10)),
    'POST user/reward': () => {
      if (isCut) return null;
      paid.unshift({ id: `record ${paid.length}`, giftId: 5, giftCount: 1, roomId: 'room' });
      isCut = isLast;
      return isCut ? null : 'ok';
    },
  });
  return (await import('./giving')).giving;
}
type Giving = Awaited<ReturnType<typeof openApp>>;

async function give(giving: Giving) {
  const given = giving.give(gift);
  await vi.advanceTimersByTimeAsync(isCut || isLast ? 30_000 : 10);
  return given;
}

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  paid = [];
  isCut = isLast = false;
});
afterEach(() => void vi.useRealTimers());

test.each(['panel', 'app'])(
  'a gift whose answer was lost isn’t paid again from the next %s',
  async (next) => {
    let giving = await openApp();
    giving.prepare();
    await give(giving);
    isLast = true;
    expect(await give(giving)).toMatchObject({ ok: false, isLost: true });
    isCut = isLast = false;
    if (next === 'app') giving = await openApp();
    giving.prepare();
    expect([await give(giving), paid.length]).toEqual([{ ok: true, value: true, isEarlier: true }, 2]);
    // And then another one is meant.
    expect([await give(giving), paid.length]).toEqual([{ ok: true, value: true }, 3]);
  },
);

test('a panel that opens without a network gives as soon as there is one', async () => {
  const giving = await openApp();
  isCut = true;
  giving.prepare();
  expect(await give(giving)).toMatchObject({ ok: false });
  isCut = false;
  expect([await give(giving), paid.length]).toEqual([{ ok: true, value: true }, 1]);
});

test('of many gifts, the last is found as well', async () => {
  const giving = await openApp();
  giving.prepare();
  for (let gifts = 0; gifts < 20; gifts++) await give(giving);
  isLast = true;
  const last = giving.give(gift);
  await vi.advanceTimersByTimeAsync(1000);
  isCut = isLast = false;
  await vi.advanceTimersByTimeAsync(20_000);
  expect([await last, paid.length]).toEqual([{ ok: true, value: true }, 21]);
});
