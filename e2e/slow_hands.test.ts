// Somebody is in the middle of something, and the world goes on.
import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';
import { drag, hold, swipe, tapInTurn, touchInTurn } from './finger';
import { signIn } from './people';
import { depth } from './phone';
import { enter, liveRoom } from './room';

test('a lively chat that is pulled back stays there; who only touches it still sees the newest line', async ({
  page,
  servers,
}) => {
  const { turn } = servers;
  await turn('crowd?talks=false');
  const room = await liveRoom(servers.backendAddress, 'tabbed');
  await page.goto('/');
  await enter(page, room);
  const chat = page.getByRole('log');
  const place = () => chat.evaluate(({ scrollTop, scrollHeight }) => ({ scrollTop, scrollHeight }));
  /** Until some more lines have come. */
  const listen = async () => {
    const { scrollHeight } = await place();
    await expect.poll(async () => (await place()).scrollHeight).toBeGreaterThan(scrollHeight + 60);
  };
  await turn(`room/flood?roomId=${room.id}&perSecond=50&seconds=1`);
  await chat.getByText('第50条').waitFor();
  await turn(`room/flood?roomId=${room.id}&perSecond=2&seconds=300`);

  await chat.tap({ position: { x: 300, y: 100 } });
  const { scrollTop: touchedAt } = await place();
  await expect.poll(async () => (await place()).scrollTop).toBeGreaterThan(touchedAt + 60);

  const places: number[] = [];
  const listenOn = async () => {
    await listen();
    places.push((await place()).scrollTop);
  };
  const { x, y } = await boxOf(chat);
  await drag(page, [x + 100, y + 20], [0, 250], async () => {
    await listenOn();
    await listenOn();
  });
  await listenOn();
  expect(places).toEqual(Array(3).fill(places[0]));
});

test("a message's menu stays with it while others come, which are seen after it", async ({
  page,
  servers,
}) => {
  await servers.turn('crowd?talks=false');
  await page.goto('/');
  await page.getByRole('navigation').waitFor();
  const id = await signIn(page, servers.address, '13900000081');
  const hear = (body: string, count = 1) =>
    servers.turn(`message?from=110001&userId=${id}&body=${encodeURIComponent(body)}&count=${count}`);
  await hear('第#句', 30);
  await page.getByRole('navigation').getByRole('button', { name: '消息' }).tap();
  await page.getByText('第30句').tap();
  const chat = page.getByLabel('聊天记录');
  const held = chat.getByText('第28句');
  const menu = page.getByRole('menu');
  await hold(held, menu);
  const distance = async () => (await boxOf(held)).y - (await boxOf(menu)).y;
  const before = await distance();
  for (const news of ['新一', '新二', '新三']) {
    await hear(news);
    await chat.getByText(news).waitFor({ state: 'attached' });
  }
  expect(await distance()).toBe(before);

  const isNewestInSight = async () => {
    const [newest, whole] = [await boxOf(chat.getByText('新三')), await boxOf(chat)];
    return newest.y + newest.height <= whole.y + whole.height;
  };
  expect(await isNewestInSight()).toBe(false);
  await page.touchscreen.tap(300, 500);
  await expect.poll(isNewestInSight).toBe(true);
});

test('a chat of the list is touched while another one moves up, and opens', async ({ page, servers }) => {
  await page.goto('/');
  await page.getByRole('navigation').waitFor();
  const me = await signIn(page, servers.address, '13900000061');
  const write = (from: string, body: string) =>
    servers.turn(`message?from=${from}&userId=${me}&body=${encodeURIComponent(body)}&count=1`);
  await page.getByRole('navigation').getByText('消息').tap();
  await write('110001', '开球了吗');
  await write('110002', '马上');
  const top = page
    .getByRole('button')
    .filter({ has: page.locator('time') })
    .first();
  const touched = top.filter({ hasText: '马上' });
  await touched.waitFor();
  await hold(touched, top.filter({ hasText: '快来' }), () => write('110001', '快来'));
  const log = page.getByRole('log');
  await log.getByText('马上').waitFor();
  expect(await log.getByText('快来').count()).toBe(0);
});

test('20 swipes of 0.2 s turn 20 pages; a finger that comes back turns none', async ({ page }) => {
  await page.goto('/');
  await page.getByRole('tab').nth(1).tap();
  const pages = page.locator('[role=tabpanel]');
  await pages.nth(1).getByRole('button').first().waitFor();
  const isAtRest = (index: number) =>
    expect.poll(async () => (await pages.nth(index).boundingBox())?.x).toBeCloseTo(0, -1);

  await swipe(page, (time) => [100 + Math.abs(200 - time), 500], 400);
  for (let nth = 0; nth < 20; nth++) {
    const [from, pace, next] = nth % 2 === 0 ? [260, -0.7, 2] : [120, 0.7, 1];
    await swipe(page, (time) => [from + pace * time, 500], 200, 2 * nth);
    await isAtRest(next);
  }
});

test('a slow double tap on "礼物" gives none; on a busy phone, a gift and "赠送" at once give that gift once', async ({
  page,
  servers,
}) => {
  const given = giftsGiven(page);
  const room = await liveRoom(servers.backendAddress, 'tabbed');
  // A phone with a bar at its lower edge.
  const tools = await page.context().newCDPSession(page);
  await tools.send('Emulation.setSafeAreaInsetsOverride', { insets: { bottom: 34 } });
  await page.goto('/');
  const id = await signIn(page, servers.address, '13900000062');
  await servers.turn(`balance?userId=${id}&gold=1000&silver=1000`);
  await enter(page, room);
  const open = page.getByRole('button', { name: '礼物', exact: true });
  await tapInTurn([open, open], 500, 30);
  const panel = page.getByRole('region', { name: '礼物', exact: true });
  const gifts = panel.locator('button[aria-pressed]');
  await gifts.first().waitFor();
  await page.waitForTimeout(1000);
  expect(given).toEqual([]);

  const give = panel.getByRole('button', { name: '赠送' });
  for (const nth of [1, 0, 1]) {
    await page.evaluate(() => {
      const work = () => {
        const end = performance.now() + 600;
        while (performance.now() < end);
      };
      window.addEventListener('pointerdown', work, { once: true });
    });
    const before = given.length;
    await tapInTurn([gifts.nth(nth), give], 200);
    await expect.poll(() => given.length).toBeGreaterThan(before);
  }
  await page.waitForTimeout(1000);
  expect(given).toEqual(['2', '1', '2']);

  // Another gift lies below the amounts.
  await panel.getByRole('button', { name: /^数量/ }).tap();
  const five = panel.getByRole('button', { name: '5', exact: true });
  await tapInTurn([five, five], 300, 30);
  await give.tap();
  await expect.poll(() => given).toEqual(['2', '1', '2', '2']);
  // Who chooses that one at once means it.
  await panel.getByRole('button', { name: /^数量/ }).tap();
  await five.tap();
  await gifts.nth(3).tap();
  await give.tap();
  await expect.poll(() => given).toEqual(['2', '1', '2', '2', '4']);

  // The keypad comes up where the menu was, and each under the finger.
  for (const name of [/^数量/, '自定义']) {
    const opener = panel.getByRole('button', { name });
    await tapInTurn([opener, opener], 300, 30);
  }
  for (const digit of '13') await panel.getByRole('button', { name: digit, exact: true }).tap();
  await panel.getByRole('button', { name: '数量 13', exact: true }).waitFor();

  // Who types at once loses no digit, not even by touching the keys near their upper edge.
  const keys = await Promise.all(
    [...'314'].map((digit) => boxOf(panel.getByRole('button', { name: digit, exact: true }))),
  );
  await panel.getByRole('button', { name: '确认' }).tap();
  await panel.getByRole('button', { name: /^数量/ }).tap();
  const own = await boxOf(panel.getByRole('button', { name: '自定义' }));
  const touches: [number, number][] = [
    [own.x + own.width / 2, own.y + own.height / 2],
    ...keys.map(({ x, y, width }): [number, number] => [x + width / 2, y + 10]),
  ];
  await page.waitForTimeout(1000);
  await touchInTurn(page, touches, 250);
  await panel.getByRole('button', { name: '数量 314', exact: true }).waitFor();

  // A finger just above the menu closes that, and not the panel.
  await panel.getByRole('button', { name: '确认' }).tap();
  await panel.getByRole('button', { name: /^数量/ }).tap();
  await page.touchscreen.tap(own.x + own.width / 2, own.y - 8);
  await panel.getByRole('button', { name: '自定义' }).waitFor({ state: 'detached' });
  expect(await panel.getByRole('button', { name: '数量 314', exact: true }).isVisible()).toBe(true);
});

test('a slow double tap on "礼物" gives none after a swipe there, also where clicks tell no finger', async ({
  page,
  servers,
}) => {
  await page.addInitScript(() => {
    const { get } = Object.getOwnPropertyDescriptor(PointerEvent.prototype, 'pointerId') ?? {};
    Object.defineProperty(PointerEvent.prototype, 'pointerId', {
      get(this: PointerEvent) {
        return this.type === 'click' ? undefined : get?.call(this);
      },
    });
  });
  const given = giftsGiven(page);
  const room = await liveRoom(servers.backendAddress, 'tabbed');
  await page.goto('/');
  const id = await signIn(page, servers.address, '13900000065');
  await servers.turn(`balance?userId=${id}&gold=1000&silver=1000`);
  await enter(page, room);
  const open = page.getByRole('button', { name: '礼物', exact: true });
  const panel = page.getByRole('region', { name: '礼物', exact: true });
  // The second time it comes at once.
  await open.tap();
  await panel.waitFor();
  await page.goBack();
  await panel.waitFor({ state: 'detached' });
  const { x, y, width, height } = await boxOf(open);
  const middle: [number, number] = [x + width / 2, y + height / 2];
  await drag(page, middle, [-30, 0]);
  await page.waitForTimeout(200);
  await touchInTurn(page, [middle, middle], 600);
  await page.waitForTimeout(1000);
  expect(given).toEqual([]);
});

test('who taps "返回" twice goes back twice', async ({ page, servers }) => {
  await page.goto('/');
  await signIn(page, servers.address, '13900000063');
  await page.getByRole('navigation').getByText('我的').tap();
  for (const name of ['设置', '黑名单']) await page.getByRole('button', { name, exact: true }).tap();
  await expect.poll(() => depth(page)).toBe(3);
  const back = page.locator('[data-top]').getByRole('button', { name: '返回' });
  await tapInTurn([back, back], 500);
  await expect.poll(() => depth(page)).toBe(1);
});

test('a begun line goes on at its end, and only emoji take it past its limit', async ({ page, servers }) => {
  const room = await liveRoom(servers.backendAddress, 'tabbed');
  await page.goto('/');
  await signIn(page, servers.address, '13900000064');
  await enter(page, room);
  const field = page.getByRole('textbox', { name: '发一个弹幕' });
  const write = async (more: string) => {
    await page.getByText('发一个弹幕~').tap();
    await expect.poll(() => field.evaluate((each) => each === document.activeElement)).toBe(true);
    await page.keyboard.type(more);
  };
  await write('我觉得');
  await page.goBack();
  await field.waitFor({ state: 'detached' });
  await write('稳了');
  expect(await field.inputValue()).toBe('我觉得稳了');

  const tools = await page.context().newCDPSession(page);
  /** With an input method, in place of what stood there. */
  const compose = async (letters: string, word: string, replaced = {}) => {
    const end = { selectionStart: letters.length, selectionEnd: letters.length };
    await tools.send('Input.imeSetComposition', { text: letters, ...end, ...replaced });
    await tools.send('Input.insertText', { text: word });
  };
  for (let n = 0; n < 12; n++) await compose('hahahaha', '哈哈哈哈哈');
  expect((await field.inputValue()).length).toBe(50);

  // An emoji may take the text past it, where words can still be corrected.
  await field.fill(`${'赢'.repeat(41)}hallo`);
  await page.getByRole('button', { name: '表情' }).last().tap();
  await page.getByRole('button', { name: '[cool]' }).tap();
  await field.tap();
  await compose('hello', 'hello', { replacementStart: 41, replacementEnd: 46 });
  expect(await field.inputValue()).toBe(`${'赢'.repeat(41)}hello[cool]`);
  await page.getByRole('button', { name: '发送' }).last().tap();
  await page.getByRole('log').getByText('赢hello').waitFor();
});

/** Which ones, from now on. */
function giftsGiven(page: Page): string[] {
  const given: string[] = [];
  page.on('request', (request) => {
    if (request.url().includes('/user/reward') && request.method() === 'POST') {
      given.push(request.postDataJSON().giftId);
    }
  });
  return given;
}

async function boxOf(target: Locator) {
  const box = await target.boundingBox();
  if (!box) throw new Error('nothing in sight');
  return box;
}
