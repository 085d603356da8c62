// Short videos: whatever one does, at most one is heard, and it is the one that is seen; the watch history keeps it.
import type { Page, Request } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';
import { filmWithoutPicture } from './film';
import { drag } from './finger';
import { signIn } from './people';
import { asPhone, show } from './phone';

test('cards, refresh, another tab, the video’s page, its side and full screen: never two sounds', async ({
  takePhone,
}) => {
  // So tall that five cards are in sight.
  const page = await takePhone({ viewport: { width: 375, height: 3000 } });
  await page.addInitScript(watchPlayers);
  await page.goto('/');
  await page.getByText('好看', { exact: true }).tap();
  await page.getByRole('tab', { name: '视频' }).tap();
  const cards = page.locator('article:has([aria-label=全屏])');
  const play = (card: number) => cards.nth(card).getByLabel(/^播放/).tap();
  const playing = cards.filter({ has: page.locator('video') });
  await cards.nth(4).waitFor();

  await play(2);
  await play(4);
  await expect.poll(() => heard(page)).toHaveLength(1);
  expect(await playing.getByRole('heading').textContent()).toBe(
    await cards.nth(4).getByRole('heading').textContent(),
  );

  // On its side it goes on, and so it does back in its card.
  const playedFor = async () => (await heard(page))[0]?.time ?? 0;
  await expect.poll(playedFor).toBeGreaterThan(0);
  const [before] = await heard(page);
  await playing.locator('video').tap({ force: true });
  await playing.locator(':not(header) > [aria-label=全屏]').tap();
  await expect.poll(() => page.locator('[data-landscape] video').count()).toBe(1);
  await expect.poll(playedFor).toBeGreaterThan(before!.time);
  await page.goBack();
  await playing.waitFor();
  expect(await heard(page)).toEqual([
    { source: before!.source, time: expect.toSatisfy((time) => time > before!.time) },
  ]);

  // Its page plays it from the start; what lies below is silent, and stays so.
  await playing.getByLabel('评论').tap();
  await page.getByRole('tab', { name: /^评论 \d/ }).waitFor();
  await expect.poll(() => heard(page)).toHaveLength(1);
  await page.goBack();
  await expect.poll(() => heard(page)).toEqual([]);

  await play(0);
  await expect.poll(() => heard(page)).toHaveLength(1);
  await cards.first().evaluate((card) => card.closest('[tabindex]')?.scrollTo(0, 0));
  await drag(page, [180, 800], [0, 400]);
  await expect.poll(() => heard(page)).toEqual([]);
  await page.getByRole('status').filter({ visible: true }).waitFor({ state: 'hidden' });

  await play(0);
  await expect.poll(() => heard(page)).toHaveLength(1);
  await page.evaluate(show, 'hidden');
  expect(await heard(page)).toEqual([]);
  await page.evaluate(show, 'visible');
  await expect.poll(() => heard(page)).toHaveLength(1);
  await page.getByText('首页', { exact: true }).tap();
  await expect.poll(() => heard(page)).toEqual([]);

  // In full screen the next one plays after a swipe; leaving ends them all.
  await page.getByText('好看', { exact: true }).tap();
  await cards.nth(1).getByLabel('全屏').tap();
  await expect.poll(() => heard(page)).toHaveLength(1);
  const [first] = await heard(page);
  await drag(page, [180, 2700], [0, -2000]);
  await expect
    .poll(async () => (await heard(page)).filter(({ source }) => source !== first?.source))
    .toHaveLength(1);
  expect(await heard(page)).toHaveLength(1);
  await page.goBack();
  await expect.poll(() => page.evaluate(() => [...window.players].filter(({ src }) => src).length)).toBe(0);
});

test('what plays in its card or is swiped to stands in "观看历史"; a slow backend hears of one at a time', async ({
  takePhone,
  servers,
}) => {
  // So tall that nothing has to be scrolled.
  const page = await takePhone({ viewport: { width: 375, height: 3000 } });
  const isTelling = (request: Request) => request.url().includes('/story?id=');
  let [waiting, most] = [0, 0];
  page.on('request', (request) => isTelling(request) && (most = Math.max(most, ++waiting)));
  page.on('requestfinished', (request) => isTelling(request) && waiting--);
  await signIn(page, servers.address, '13900000094');
  await page.goto('/');
  await servers.turn('spoil?path=story&next=3&delay=1500');
  await page.getByText('好看', { exact: true }).tap();
  await page.getByRole('tab', { name: '视频' }).tap();
  const cards = page.locator('article:has([aria-label=全屏])');
  const titleOf = (card: number) => cards.nth(card).getByRole('heading').innerText();
  const [played, swipedTo] = [await titleOf(2), await titleOf(1)];
  const list = await fetch(`${servers.backendAddress}/video/recommend?type=2`, { headers: asPhone });
  const stories: { id: string; title: string }[] = await list.json();
  const { id } = stories.find(({ title }) => title === swipedTo)!;
  const isTold = page.waitForResponse((response) => response.url().endsWith(`/story?id=${id}`));
  await cards.nth(2).getByLabel(/^播放/).tap();
  await cards.first().getByLabel('全屏').tap();
  await page.locator('video').waitFor();
  await drag(page, [180, 2700], [0, -2000]);
  await isTold;
  expect(most).toBe(1);

  await page.goBack();
  await page.getByText('我的', { exact: true }).tap();
  await page.getByText('观看历史', { exact: true }).tap();
  await page.locator('[data-top]').getByRole('tab', { name: '视频' }).tap();
  const rows = page.locator('[data-top] .line-clamp-2');
  await rows.first().waitFor();
  expect([await rows.first().innerText(), await rows.last().innerText()]).toEqual([swipedTo, played]);
});

test('a finger on the bar of a video in the list seeks there, and leaves the page where it is', async ({
  page,
}) => {
  await page.goto('/');
  await page.getByText('好看', { exact: true }).tap();
  await page.getByRole('tab', { name: '视频' }).tap();
  await page.getByLabel(/^播放/).first().tap();
  const video = page.locator('video');
  const bar = page.getByRole('slider');
  await expect
    .poll(async () => {
      await video.tap({ force: true });
      await bar.waitFor({ timeout: 2000 }).catch(() => {});
      return bar.isVisible();
    })
    .toBe(true);
  const { x, y, width, height } = (await bar.boundingBox())!;
  await drag(page, [x + 0.2 * width, y + height / 2], [0.4 * width, 0]);
  const part = () => video.evaluate(({ currentTime, duration }: HTMLVideoElement) => currentTime / duration);
  await expect.poll(part, { timeout: 5000 }).toBeGreaterThan(0.55);
});

test('a video whose picture the browser can’t decode says so, and is not heard', async ({ takePhone }) => {
  const page = await takePhone({ serviceWorkers: 'block' });
  await page.addInitScript(watchPlayers);
  const body = await filmWithoutPicture();
  await page.route(/\.mp4/, (route) => route.fulfill({ body, contentType: 'video/mp4' }));
  await page.goto('/');
  await page.getByText('好看', { exact: true }).tap();
  await page.getByRole('tab', { name: '视频' }).tap();
  await page.getByLabel(/^播放/).first().tap();
  const again = page.getByRole('button', { name: '视频无法播放，点击重试' });
  await again.waitFor();
  expect(await heard(page)).toEqual([]);
  await again.tap();
  await again.waitFor();
  await expect.poll(() => heard(page)).toEqual([]);
});

const heard = (page: Page) =>
  page.evaluate(() =>
    [...window.players]
      .filter(({ paused, muted }) => !paused && !muted)
      .map(({ currentSrc, currentTime }) => ({ source: currentSrc, time: currentTime })),
  );

declare global {
  interface Window {
    players: Set<HTMLMediaElement>;
  }
}

/** Also one that is no longer on the page can be heard. */
function watchPlayers() {
  const { play } = HTMLMediaElement.prototype;
  window.players = new Set();
  HTMLMediaElement.prototype.play = function () {
    window.players.add(this);
    return play.call(this);
  };
}
