// What somebody waits for who opens the app on a slow phone, at the first visit and at the next.
import type { BrowserContext } from 'playwright-core';
import { withApp } from '../with_app';

export const name = 'From the address to home, at 1.6 Mbit/s, 150 ms and a quarter of the processor’s speed';

const LINE = { offline: false, latency: 150, downloadThroughput: 200_000, uploadThroughput: 100_000 };
const SLOWDOWN = 4;
const LIMITS = [
  { rooms: 3000, covers: 4500 },
  { rooms: 1200, covers: 1200 },
];

interface Visit {
  rooms: number;
  covers: number;
}

export async function run(): Promise<{ isGood: boolean; text: string }> {
  const { visits, share } = await withApp(async ({ page }) => {
    const context = page.context();
    await page.close();
    const first = await visit(context);
    return { visits: [first, await visit(context)], share: await processorShare(context) };
  });
  return {
    isGood: visits.every(
      ({ rooms, covers }, index) => rooms <= LIMITS[index].rooms && covers <= LIMITS[index].covers,
    ),
    text: `${visits
      .map(({ rooms, covers }, index) => {
        const limit = LIMITS[index];
        return `${['first', 'second'][index]} visit: rooms ${rooms} ms (${limit.rooms}), covers in sight ${covers} ms (${limit.covers})`;
      })
      .join('; ')}. A bare page beside it had ${share} % of a processor`,
  };
}

async function visit(context: BrowserContext): Promise<Visit> {
  const page = await context.newPage();
  const tools = await context.newCDPSession(page);
  await tools.send('Network.emulateNetworkConditions', LINE);
  await tools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
  await page.goto('/', { waitUntil: 'commit' });
  const seen = await page.evaluate(watch);
  // Until the worker has kept the app.
  await page.waitForTimeout(10_000);
  await page.close();
  return seen;
}

/** How much of the time that a page wants to work in it gets, which tells how busy the machine is. */
async function processorShare(context: BrowserContext): Promise<number> {
  const page = await context.newPage();
  const tools = await context.newCDPSession(page);
  await tools.send('Performance.enable', { timeDomain: 'threadTicks' });
  const worked = async () => {
    const { metrics } = await tools.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'TaskDuration')?.value ?? 0;
  };
  const before = await worked();
  await page.evaluate(() => {
    const end = performance.now() + 1000;
    while (performance.now() < end);
  });
  const share = Math.round(((await worked()) - before) * 100);
  await page.close();
  return share;
}

function watch(): Promise<Visit> {
  const isInSight = (element: Element) => {
    const { top, bottom, left, right } = element.getBoundingClientRect();
    const isInside = top < innerHeight && bottom > 0 && left < innerWidth && right > 0;
    const isCovered = element.closest('[data-covered]') !== null;
    return isInside && !isCovered && element.checkVisibility({ visibilityProperty: true });
  };
  return new Promise((resolve) => {
    let rooms = 0;
    const look = () => {
      if ([...document.querySelectorAll('img[alt=直播中]')].some(isInSight)) {
        rooms ||= Math.round(performance.now());
        const pictures = [...document.images].filter(isInSight);
        if (pictures.every(({ complete, naturalWidth }) => complete && naturalWidth > 0)) {
          resolve({ rooms, covers: Math.round(performance.now()) });
          return;
        }
      }
      setTimeout(look, 20);
    };
    look();
  });
}
