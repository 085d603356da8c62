// What somebody waits for who opens the app on a slow phone, at the first visit and at the next.
import { setTimeout as pass } from 'node:timers/promises';
import { type BarePage, withBareBrowser } from '../bare_browser';
import { SLOWDOWN, middle } from '../slow_phone';
import { withServers } from '../with_app';

export const name = `From the address to home, at 1.6 Mbit/s, 150 ms and 1/${SLOWDOWN} of the processor’s speed`;

const LINE = { offline: false, latency: 150, downloadThroughput: 200_000, uploadThroughput: 100_000 };
const LIMITS = [
  { rooms: 3000, covers: 3000 },
  { rooms: 800, covers: 800 },
];

/** New phones. The same visit takes one of them a tenth longer than another. */
const PHONES = 5;

interface Visit {
  rooms: number;
  covers: number;
}

export async function run(): Promise<{ isGood: boolean; text: string }> {
  return withServers(async (address) => {
    const pairs: Visit[][] = [];
    for (let phone = 0; phone < PHONES; phone++)
      pairs.push(
        await withBareBrowser(async (open) => [
          await visit(await open(), address),
          await visit(await open(), address),
        ]),
      );
    const share = await withBareBrowser(async (open) => processorShare(await open()));
    const visits = LIMITS.map((limit, index) => {
      const waits = (what: keyof Visit) => pairs.map((pair) => pair[index]?.[what] ?? Infinity);
      const [rooms, covers] = [middle(waits('rooms')), middle(waits('covers'))];
      return {
        isGood: rooms <= limit.rooms && covers <= limit.covers,
        text: `${['first', 'second'][index]} visit: rooms ${rooms} ms (${limit.rooms}), covers in sight ${covers} ms (${limit.covers})`,
      };
    });
    return {
      isGood: visits.every(({ isGood }) => isGood),
      text: `${visits.map(({ text }) => text).join('; ')}. The middle ones of ${PHONES} new phones; a bare page beside them had ${share} % of a processor`,
    };
  });
}

async function visit(page: BarePage, address: string): Promise<Visit> {
  const size = { width: 375, height: 667, deviceScaleFactor: 2, mobile: true };
  await page.send('Emulation.setDeviceMetricsOverride', size);
  await page.send('Network.enable');
  await page.send('Network.emulateNetworkConditions', LINE);
  await page.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
  await page.send('Page.navigate', { url: address });
  // The compiler that runs this names functions by a helper, which the page lacks.
  const seen = await page.evaluate(`globalThis.__name = (named) => named; (${watch})()`);
  // Until the worker has kept the app.
  await pass(10_000);
  await page.close();
  return seen as Visit;
}

/** How much of the time that a page wants to work in it gets, which tells how busy the machine is. */
async function processorShare(page: BarePage): Promise<number> {
  await page.send('Performance.enable', { timeDomain: 'threadTicks' });
  const worked = async () => {
    const { metrics } = await page.send('Performance.getMetrics');
    const found = (metrics as { name: string; value: number }[]).find(({ name }) => name === 'TaskDuration');
    return found?.value ?? 0;
  };
  const before = await worked();
  await page.evaluate('for (const end = performance.now() + 1000; performance.now() < end; );');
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
