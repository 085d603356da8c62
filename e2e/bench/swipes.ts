// Short videos in full screen: from a swipe to the next moving picture, and how a slow phone gets through many.
import type { Page } from 'playwright-core';
import { drag } from '../finger';
import { SLOWDOWN, middle } from '../slow_phone';
import { withApp } from '../with_app';

export const name = 'From a swipe to the moving picture of the next short video';

const LIMIT = 300;
const SWIPES = 11;
const SLOW_SWIPES = 30;
/** As long as one looks at each. */
const LOOK = 1500;
/** Of a screen with neither cover nor video. */
const LONGEST_DARK = 200;

export async function run(): Promise<{ isGood: boolean; text: string }> {
  return withApp(async ({ page, tools }) => {
    await page.addInitScript(watch);
    await page.goto('/');
    await page.getByText('好看', { exact: true }).tap();
    await page.getByRole('tab', { name: '视频' }).tap();
    await page.locator('article header [aria-label=全屏]').first().tap();
    await page.locator('video').waitFor({ state: 'attached' });
    await page.waitForTimeout(2 * LOOK);

    const waits = await swipe(page, SWIPES);
    await tools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
    const slowWaits = await swipe(page, SLOW_SWIPES);
    await tools.send('Emulation.setCPUThrottlingRate', { rate: 1 });
    const dark = await page.evaluate(() => window.longestDark);
    await page.goBack();
    await page.locator('video').waitFor({ state: 'detached' });
    const left = await page.evaluate(() => [...window.players].filter(({ src }) => src).length);

    return {
      isGood: middle(waits) < LIMIT && dark < LONGEST_DARK && left === 0 && slowWaits.every(Number.isFinite),
      text:
        `${middle(waits)} ms for the middle one of ${waits} (under ${LIMIT} wanted); at 1/${SLOWDOWN} of the speed ` +
        `${middle(slowWaits)} ms, at most ${Math.max(...slowWaits)}, and the screen dark for ${Math.round(dark)} ms ` +
        `at the longest; ${left} players left over`,
    };
  });
}

async function swipe(page: Page, times: number): Promise<number[]> {
  const waits: number[] = [];
  for (let i = 0; i < times; i++) {
    await drag(page, [180, 600], [0, -420]);
    await page.waitForTimeout(LOOK);
    waits.push(await page.evaluate(() => Math.round(window.movedAt - window.liftedAt)));
  }
  return waits;
}

declare global {
  interface Window {
    liftedAt: number;
    /** When the video that followed was seen to move. */
    movedAt: number;
    longestDark: number;
    players: Set<HTMLMediaElement>;
  }
}

function watch() {
  const { play } = HTMLMediaElement.prototype;
  window.players = new Set();
  HTMLMediaElement.prototype.play = function () {
    window.players.add(this);
    return play.call(this);
  };

  let left: string | undefined;
  addEventListener(
    'touchend',
    ({ timeStamp }) => {
      left = document.querySelector('video')?.currentSrc;
      window.liftedAt = timeStamp;
      window.movedAt = Infinity;
    },
    true,
  );

  let litAt = Infinity;
  window.longestDark = 0;
  const look = (now: number) => {
    requestAnimationFrame(look);
    const video = document.querySelector('video');
    if (!video) return;
    const frames = video.getVideoPlaybackQuality().totalVideoFrames;
    const isMoving = video.currentSrc !== left && frames > 1 && video.currentTime > 0;
    if (isMoving && window.movedAt === Infinity) window.movedAt = now;
    const cover = video.closest('[style*=aspect-ratio]')?.querySelector('img');
    if (frames > 0 || (cover?.complete && cover.naturalWidth > 0)) litAt = now;
    window.longestDark = Math.max(window.longestDark, now - litAt);
  };
  requestAnimationFrame(look);
}
