// A phone that sleeps while others talk: its connections still stand when it wakes up, and hold what came meanwhile.
// oxlint-disable no-empty-pattern -- Vitest reads from the pattern what a fixture needs.
import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test as base } from './app';
import { signIn } from './people';
import { openBrowserThatSleeps } from './phone';
import { enter, liveRoom } from './room';

/**
 * The private lines are spread evenly over the sleep: 30 seconds for 5 lines makes one every 6
 * seconds.
 */
const SECONDS = 30;
const LINES = 5;

/**
 * Replacing `browser` is enough to make `page` sleep, because `takePhone` opens its contexts in
 * that fixture.
 */
const test = base
  .extend('phoneThatSleeps', { scope: 'file' }, async ({}, { onCleanup }) => {
    const phone = await openBrowserThatSleeps();
    onCleanup(phone.close);
    return phone;
  })
  .extend('browser', { scope: 'file' }, ({ phoneThatSleeps }) => phoneThatSleeps.browser);

/**
 * Matches a single digit, so `LINES` can't go beyond 9. "条" marks the room's lines, "句" the
 * private ones.
 */
const lines = (page: Page, log: string) =>
  page.getByLabel(log, { exact: true }).evaluate((list) => (list.textContent ?? '').match(/第\d[条句]/g));

test('hears all that was said while it slept, once and in order, from services that say it once', async ({
  page,
  servers,
  phoneThatSleeps,
}) => {
  await servers.turn('liberties?take=delivery');
  await servers.turn('crowd?talks=false');
  const room = await liveRoom(servers.backendAddress, 'tabbed');
  await page.goto('/');
  const id = await signIn(page, servers.address, '13900000061');
  const write = (body: string) =>
    servers.turn(`message?from=110001&userId=${id}&body=${encodeURIComponent(body)}`);
  await enter(page, room);
  // Arrives while the phone is still awake, so that the conversation has a line from before the
  // sleep.
  await write('第0句');
  await phoneThatSleeps.sleepDuring(async () => {
    // One line a second for 5 seconds: the room has finished talking before the first private line
    // is sent at 6 seconds.
    await servers.turn(`room/flood?roomId=${room.id}&perSecond=1&seconds=${LINES}`);
    for (let line = 1; line <= LINES; line++) {
      await wait((SECONDS * 1000) / LINES);
      await write(`第${line}句`);
    }
  });
  // From 0 this gives 6 texts, from 1 it gives 5. Comparing whole lists finds gaps, repeats and
  // wrong order alike.
  const numbered = (from: number, ending: string) =>
    Array.from({ length: LINES + 1 - from }, (_, index) => `第${index + from}${ending}`);
  await expect.poll(() => lines(page, '聊天')).toEqual(numbered(1, '条'));
  await page.goBack();
  await page.getByRole('navigation').getByRole('button', { name: '消息' }).tap();
  const row = page.getByRole('button').filter({ hasText: `第${LINES}句` });
  await expect.poll(() => row.innerText()).toMatch(RegExp(`^${LINES + 1}\\n`));
  await row.tap();
  await expect.poll(() => lines(page, '聊天记录')).toEqual(numbered(0, '句'));
});
