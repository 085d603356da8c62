// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Answer } from '../platform/transport';
import type { Truth } from './write';

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
});
afterEach(() => vi.restoreAllMocks());

const lost = { ok: false as const, message: '', isLost: true };
const exchange = { method: 'POST', url: '/api/shop/exchange', fields: { id: 1 } };

/** Another window of the app, or its next run. */
async function openWindow() {
  vi.resetModules();
  const { SpUtil } = await import('../platform/sp_util');
  await SpUtil.getInstance();
  return (await import('./write')).write;
}

test('what costs something is awaited by the next window too, however slow the backend is', async () => {
  const bought: string[] = [];
  const send = vi.fn(async (): Promise<Answer<string>> => {
    await new Promise((resolve) => setTimeout(resolve, 20_000));
    bought.push(`${bought.length + 1}`);
    return { ok: true, value: bought[bought.length - 1] };
  });
  const ifLost: Truth<string> = {
    before: async () => ({ ok: true, value: [...bought] }),
    find: async (before) => ({ ok: true, value: bought.find((each) => !before.includes(each)) }),
  };
  void (await openWindow())(exchange, send, { ifLost });
  await vi.advanceTimersByTimeAsync(3000);
  const next = (await openWindow())(exchange, send, { ifLost });
  await vi.advanceTimersByTimeAsync(30_000);
  expect([await next, send.mock.calls.length]).toEqual([{ ok: true, value: '1', isEarlier: true }, 1]);
  // And then another one is meant.
  const third = (await openWindow())(exchange, send, { ifLost });
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await third).toEqual({ ok: true, value: '2' });
});

test('gifts tapped one after the other are each sent, while the lost answers of the first are still looked up', async () => {
  const write = await openWindow();
  const gift = { method: 'POST', url: '/api/user/reward', fields: { giftId: '5' } };
  let records = 0;
  let told = 0;
  const send = async () => {
    records += 1;
    return lost;
  };
  const find = async () => {
    await new Promise((resolve) => setTimeout(resolve, 800));
    return { ok: true as const, value: records > told ? ++told : undefined };
  };
  const gifts: Promise<Answer<number>>[] = [];
  for (let taps = 0; taps < 5; taps++) {
    gifts.push(write(gift, send, { isSeparate: true, ifLost: { find } }));
    await vi.advanceTimersByTimeAsync(150);
  }
  await vi.advanceTimersByTimeAsync(15_000);
  expect(records).toBe(5);
  expect(await Promise.all(gifts)).toEqual([1, 2, 3, 4, 5].map((value) => ({ ok: true, value })));
});

test('a backend that has too much to do is asked once more, and later', async () => {
  const write = await openWindow();
  const busy = async () => ({ ...lost, status: 503 });
  const [put, buy, find] = [vi.fn(busy), vi.fn(busy), vi.fn(busy)];
  const setting = { method: 'PUT', url: '/api/user/chat', fields: { isChat: 0 } };
  const ends = Promise.all([write(setting, put, {}), write(exchange, buy, { ifLost: { find } })]);
  await vi.advanceTimersByTimeAsync(9000);
  expect([put, buy, find].map(({ mock }) => mock.calls.length)).toEqual([1, 1, 0]);
  await vi.advanceTimersByTimeAsync(60_000);
  expect([put, buy, find].map(({ mock }) => mock.calls.length)).toEqual([2, 1, 1]);
  expect(await ends).toMatchObject([{ isLost: true }, { isLost: true }]);
});

test('what was deleted while the backend went down is found deleted once it is back', async () => {
  const write = await openWindow();
  const video = { method: 'DELETE', url: '/api/story', fields: { id: '7' } };
  const answers = [lost, { ok: false as const, message: '', status: 503 }];
  const send = async () => answers.shift() ?? { ok: false as const, message: '', status: 404 };
  const whenRefusedAgain = () => 'gone';
  expect(await write(video, send, { whenRefusedAgain })).toMatchObject({ isLost: true });
  expect(await write(video, send, { whenRefusedAgain })).toEqual({ ok: true, value: 'gone' });
});

test('a network that goes in the middle leaves it open whether a setting was changed', async () => {
  const onLine = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(true);
  const write = await openWindow();
  const setting = { method: 'PUT', url: '/api/user/chat', fields: { isChat: 0 } };
  const send = async () => {
    onLine.mockReturnValue(false);
    return lost;
  };
  const changed = write(setting, send, {});
  await vi.advanceTimersByTimeAsync(15_000);
  expect(await changed).toMatchObject({ ok: false, isLost: true });
  // Without one from the start, nothing has left the phone.
  expect(await write(setting, send, {})).not.toHaveProperty('isLost');
});

test('what one user was about to buy isn’t bought by the next', async () => {
  const write = await openWindow();
  const { signedIn } = await import('./signed_in');
  const { UserInfo } = await import('../model/user_info');
  signedIn.save(UserInfo.create({ id: 'ann', token: 'token-ann' }));
  const send = vi.fn(async () => ({ ok: true as const, value: '1' }));
  const before = async () => {
    signedIn.save(UserInfo.create({ id: 'bob', token: 'token-bob' }));
    return { ok: true as const, value: [] };
  };
  const bought = await write(exchange, send, { ifLost: { before, find: send } });
  expect([bought.ok, send.mock.calls.length]).toEqual([false, 0]);
});

test('the next user neither waits for an answer nor gets it; what the phone keeps for the first one learns of it', async () => {
  const write = await openWindow();
  const { signedIn } = await import('./signed_in');
  const { UserInfo } = await import('../model/user_info');
  signedIn.save(UserInfo.create({ id: 'ann', token: 'token-ann' }));
  const send = vi.fn(async () => {
    await new Promise((resolve) => setTimeout(resolve, 5000));
    return { ok: true as const, value: '1' };
  });
  const onDone = vi.fn();
  const block = { method: 'POST', url: '/api/blacklist', fields: { selectId: '7' } };
  const blocked = write(block, send, { ifLost: 'repeat', onDone });
  signedIn.forget();
  signedIn.save(UserInfo.create({ id: 'bob', token: 'token-bob' }));
  expect(await blocked).toEqual({ ok: false, message: '', isLost: true });
  const next = write(block, send, { ifLost: 'repeat' });
  expect(onDone).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(5000);
  expect([await next, send.mock.calls.length, onDone.mock.calls.length]).toEqual([
    { ok: true, value: '1' },
    2,
    1,
  ]);
});

test('a clock that is set back in the middle doesn’t hold up the answer', async () => {
  const write = await openWindow();
  const { serviceTime } = await import('../platform/service_time');
  const HOUR = 3600_000;
  let isSetBack = false;
  const find = async () => {
    serviceTime.hear(new Date(Date.now() + (isSetBack ? HOUR : 0)).toUTCString());
    return { ok: true as const, value: undefined };
  };
  const bought = write(exchange, async () => lost, { ifLost: { find } });
  await vi.advanceTimersByTimeAsync(1000);
  isSetBack = true;
  vi.setSystemTime(Date.now() - HOUR);
  const isTold = vi.fn();
  void bought.then(isTold);
  await vi.advanceTimersByTimeAsync(15_000);
  expect(isTold).toHaveBeenCalled();
});

test('a clock that was hours ahead as the answer was lost doesn’t hold up the next try', async () => {
  const write = await openWindow();
  const { serviceTime } = await import('../platform/service_time');
  const first = write(exchange, async () => lost, { ifLost: { find: async () => lost } });
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await first).toMatchObject({ ok: false });
  const send = vi.fn(async () => ({ ok: true as const, value: 1 }));
  const find = async () => {
    serviceTime.hear(new Date(Date.now() - 3 * 3600_000).toUTCString());
    return { ok: true as const, value: undefined };
  };
  void write(exchange, send, { ifLost: { find } });
  await vi.advanceTimersByTimeAsync(30_000);
  expect(send).toHaveBeenCalledOnce();
});

test('what wasn’t sent, since nobody could tell it from what was there, is in no doubt', async () => {
  const write = await openWindow();
  const send = vi.fn(async () => lost);
  const bought = await write(exchange, send, {
    ifLost: { before: async () => lost, find: async () => lost },
  });
  expect([bought, send.mock.calls.length]).toEqual([{ ok: false, message: '' }, 0]);
});
