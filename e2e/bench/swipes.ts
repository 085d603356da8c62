// From a swipe to the next short video to its moving picture.
import type { Page } from 'playwright-core';
import { drag } from '../finger';
import { withApp } from '../with_app';

export const name = 'From a swipe to the moving picture of the next short video';

const LIMIT = 300;
const SWIPES = 9;
/** As long as one looks at each. */
const LOOK = 2000;

export async function run(): Promise<{ isGood: boolean; text: string }> {
  const waits = await withApp(async ({ page }) => {
    await page.addInitScript(watchSwipes);
    await page.goto('/');
    await page.getByText('好看', { exact: true }).tap();
    await page.getByRole('tab', { name: '即刻' }).tap();
    await page.locator('button:visible:has([alt=收藏])').first().tap();
    await page.locator('video').waitFor({ state: 'attached' });
    await page.waitForTimeout(2 * LOOK);
    const seen: number[] = [];
    for (let swipe = 0; swipe < SWIPES; swipe++) {
      await drag(page, [180, 600], [0, -420]);
      await page.waitForTimeout(LOOK);
      seen.push(await waited(page));
    }
    return seen;
  });
  const middle = waits.toSorted((a, b) => a - b)[(SWIPES - 1) / 2] ?? Infinity;
  return {
    isGood: middle < LIMIT,
    text: `${Math.round(middle)} ms for the middle one of ${waits.map(Math.round).join(', ')} (under ${LIMIT} wanted)`,
  };
}

const waited = (page: Page) => page.evaluate(() => window.movedAt - window.liftedAt);

declare global {
  interface Window {
    liftedAt: number;
    /** When the second picture of the video that followed was seen. */
    movedAt: number;
  }
}

function watchSwipes() {
  addEventListener(
    'touchend',
    ({ timeStamp }) => {
      window.liftedAt = timeStamp;
      window.movedAt = Infinity;
      const left = document.querySelector('video')?.currentSrc;
      const look = () => {
        const video = document.querySelector('video');
        const isNext = video && video.currentSrc !== left;
        // Two pictures are the first that move.
        if (isNext && video.getVideoPlaybackQuality().totalVideoFrames > 1)
          window.movedAt = performance.now();
        else requestAnimationFrame(look);
      };
      look();
    },
    true,
  );
}
