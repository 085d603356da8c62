// An anchor's connections die without a word, as when a router forgets them or a host loses power: the broadcast goes on
// over new ones, and viewers never read of an end that the anchor hasn't asked for.
import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { expect, onTestFinished } from 'vitest';
import { test } from './app';
import { clockOn, openBrowserWithClock, secondsBehind } from './camera_clock';
import { setUpBroadcast, signIn } from './people';
import { openLine } from './phone_line';

const UPLOAD = 'GET /publish';
const END = '直播已结束';

// Milliseconds from when a new connection would work.
const BACK_WITHIN = 25_000;
const END_KNOWN_WITHIN = 5_000;
const DEAD_SPOT = 10_000;

/** Whether the page has shown that text at any time from now on, however short. */
async function watchFor(page: Page, text: string) {
  await page.evaluate((awaited) => {
    const look = () => {
      if (document.body.innerText.includes(awaited)) document.documentElement.dataset.hasRead = awaited;
    };
    new MutationObserver(look).observe(document.body, {
      subtree: true,
      childList: true,
      characterData: true,
    });
  }, text);
  return () => page.evaluate((awaited) => document.documentElement.dataset.hasRead === awaited, text);
}

test('a broadcast outlives every connection that dies in silence, and ends when its anchor says so', async ({
  takePhone,
  servers,
  complaints,
}) => {
  complaints.areExpected = true;
  await servers.turn('crowd?talks=false');
  const line = await openLine(servers.address);
  onTestFinished(line.close);
  const { browser, close } = await openBrowserWithClock();
  onTestFinished(close);
  const anchor = await takePhone({ baseURL: line.address, permissions: ['camera', 'microphone'] }, browser);
  await anchor.goto('/');
  const roomId = await signIn(anchor, line.address, '13800000004');
  await setUpBroadcast(anchor);
  await anchor.getByText('立即开播').tap();
  const room = async () => (await fetch(`${servers.backendAddress}/live?roomId=${roomId}`)).json();
  await expect.poll(async () => (await room()).playState).toBe(true);

  const viewer = await takePhone();
  await viewer.goto('/');
  await viewer.getByText((await room()).name).tap();
  const streams = new Set<string | undefined>();
  viewer.on('request', (request) => void streams.add(/\/(\w+)\.flv/.exec(request.url())?.[1]));
  const isBack = async () => {
    const now = await clockOn(anchor);
    const options = { timeout: BACK_WITHIN, message: 'seconds behind the moment of the death' };
    await expect.poll(() => secondsBehind(viewer, now), options).toBeLessThan(0);
  };
  await isBack();
  const hasReadOfEnd = await watchFor(viewer, END);

  line.die(UPLOAD);
  await isBack();

  const diesAgain = line.dieUnanswered(UPLOAD);
  line.die(UPLOAD);
  await diesAgain;
  await isBack();

  line.die();
  await isBack();
  expect(await hasReadOfEnd()).toBe(false);

  line.isDeadSpot = true;
  line.die();
  await wait(DEAD_SPOT / 2);
  await anchor.getByLabel('关闭直播').tap();
  await anchor.getByRole('button', { name: '确认' }).tap();
  await wait(DEAD_SPOT / 2);
  expect(await hasReadOfEnd()).toBe(false);
  line.isDeadSpot = false;
  await expect.poll(hasReadOfEnd, { timeout: END_KNOWN_WITHIN }).toBe(true);
  expect([...streams].filter(Boolean)).toEqual([roomId]);
});
