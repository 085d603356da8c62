// From the tap on a room to its moving picture.
import type { Page } from 'playwright-core';
import { withApp } from '../with_app';

export const name = 'From a tap on a room to its moving picture';

const LIMIT = 2000;
const VISITS = 6;

export async function run(): Promise<{ isGood: boolean; text: string }> {
  const waits = await withApp(async ({ page, liveRooms }) => {
    await page.addInitScript(watchPicture);
    await page.goto('/');
    const rooms = (await liveRooms()).slice(0, 3);
    const seen: number[] = [];
    for (let visit = 0; visit < VISITS; visit++) {
      const card = page.getByText(rooms[visit % rooms.length].name).first();
      await card.waitFor();
      // A user looks before the tap.
      await page.waitForTimeout(1000);
      await card.tap();
      seen.push(await pictureAfter(page));
      await page.goBack();
      while (await page.locator('video').count()) await page.waitForTimeout(50);
    }
    return seen;
  });
  return {
    isGood: waits.every((wait) => wait < LIMIT),
    text: `${waits.map(Math.round).join(', ')} ms (under ${LIMIT} wanted; the first fetches the player)`,
  };
}

async function pictureAfter(page: Page): Promise<number> {
  await page.locator('video').waitFor({ state: 'attached' });
  return page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const look = () => {
          const frames = document.querySelector('video')?.getVideoPlaybackQuality().totalVideoFrames ?? 0;
          // Two pictures are the first that move.
          if (frames > 1) resolve(performance.now() - window.tappedAt);
          else requestAnimationFrame(look);
        };
        look();
      }),
  );
}

declare global {
  interface Window {
    tappedAt: number;
  }
}

function watchPicture() {
  addEventListener('click', ({ timeStamp }) => (window.tappedAt = timeStamp), true);
}
