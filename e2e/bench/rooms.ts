// What is left after many rooms have been opened and left.
import type { Page } from 'playwright-core';
import { type RunningApp, waitForPicture, withApp } from '../with_app';

export const name = '50 rooms opened and left';

const ROOMS = 50;
/** The first rooms fetch code and fill caches. */
const WARM = 5;
const GROWTH = 1.1;

export async function run(): Promise<{ isGood: boolean; text: string }> {
  return withApp(async (app) => {
    const { page, turn, liveRooms } = app;
    await page.addInitScript(watchTimers);
    await page.goto('/');
    const rooms = (await liveRooms()).slice(0, 4);
    let early = await count(app);
    for (let visit = 1; visit <= ROOMS; visit++) {
      await page
        .getByText(rooms[visit % rooms.length].name)
        .first()
        .tap();
      await waitForPicture(page);
      await page.goBack();
      while (await page.locator('video').count()) await page.waitForTimeout(50);
      if (visit === WARM) early = await count(app);
    }
    const late = await count(app);
    const { rooms: sockets } = (await turn('state')) as { rooms: object };
    const left = {
      sockets: Object.keys(sockets).length,
      players: await page.locator('video').count(),
      workers: late.workers - early.workers,
      timers: late.timers - early.timers,
    };
    const growth = late.heap / early.heap;
    const megabytes = (bytes: number) => (bytes / 2 ** 20).toFixed(1);
    return {
      isGood: Object.values(left).every((each) => each <= 0) && growth <= GROWTH,
      text:
        `left over: ${Object.entries(left).map(([what, number]) => `${number} ${what}`)}; ` +
        `heap ${megabytes(late.heap)} MB, ${growth.toFixed(2)} × that after ${WARM} rooms (${GROWTH} allowed)`,
    };
  });
}

async function count({ page, tools }: RunningApp) {
  // Transitions and the last words of sockets take their time.
  await page.waitForTimeout(3000);
  await tools.send('HeapProfiler.collectGarbage');
  const { usedSize: heap } = await tools.send('Runtime.getHeapUsage');
  return { heap, workers: page.workers().length, timers: await timersOf(page) };
}

const timersOf = (page: Page) => page.evaluate(() => window.intervals.size);

declare global {
  interface Window {
    intervals: Set<number>;
  }
}

/** Intervals are what would go on for ever. */
function watchTimers() {
  const { setInterval: start, clearInterval: end } = window;
  window.intervals = new Set();
  window.setInterval = ((...given: Parameters<typeof start>) => {
    const timer = start(...given);
    window.intervals.add(timer);
    return timer;
  }) as typeof start;
  window.clearInterval = (timer) => {
    window.intervals.delete(Number(timer));
    end(timer);
  };
}
