// How soon the screen answers a finger, on a cheap phone’s processor.
import type { BrowserContext, Locator, Page } from 'playwright-core';
import { openBrowser, phone } from '../phone';
import { startServers } from '../servers';
import { SLOWDOWN } from '../slow_phone';

export const name = `40 taps around home at 1/${SLOWDOWN} of the processor’s speed`;

const TAPS = 40;
const LIMIT = 200;
const WANTED = 39;

/** What is tapped, over and over in this order. */
const ROUND: readonly ((page: Page) => Locator)[] = [
  (page) => page.getByRole('tab', { name: '足球' }),
  (page) => page.getByRole('tab', { name: '篮球' }),
  (page) => page.getByRole('tab', { name: '推荐' }),
  (page) => page.getByRole('button', { name: '更多>>' }).first(),
  (page) => page.getByRole('button', { name: '返回' }),
  (page) => page.getByRole('button', { name: '搜索' }),
  (page) => page.getByRole('button', { name: '足球', exact: true }).first(),
  (page) => page.getByRole('tab', { name: /^视频/ }),
  (page) => page.getByRole('tab', { name: /^用户/ }),
  (page) => page.getByRole('button', { name: '取消' }),
];

/** The same taps on a page with a single button tell how busy the machine is. */
const BARE = '<button onclick="this.textContent += 1" style="width: 100%; height: 90vh">0</button>';

export async function run(): Promise<{ isGood: boolean; text: string }> {
  const { port, backend, host } = await startServers();
  const browser = await openBrowser();
  try {
    const context = await browser.newContext({ ...phone, baseURL: `http://localhost:${port}` });
    const bare = await openWatched(context, `data:text/html,${encodeURIComponent(BARE)}`);
    const reference = await tapAround(bare, [(page) => page.locator('button')]);
    await bare.close();

    const app = await openWatched(context, '/');
    await app.getByRole('img', { name: '直播中' }).first().waitFor();
    await app.locator('[data-covered]').waitFor({ state: 'detached' });
    const waits = await tapAround(app, ROUND);
    const late = waits.flatMap((wait, tap) =>
      wait > LIMIT ? `${ROUND[tap % ROUND.length](app)} ${wait} ms` : [],
    );
    return {
      isGood: quick(waits) >= WANTED,
      text: `${summary(waits)}; ${WANTED} are wanted. A bare button beside it: ${summary(reference)}${late.map((each) => `\n  late: ${each}`).join('')}`,
    };
  } finally {
    await browser.close();
    await Promise.all([backend.stop(), host.stop()]);
  }
}

const quick = (waits: number[]) => waits.filter((wait) => wait <= LIMIT).length;
const summary = (waits: number[]) =>
  `${quick(waits)} of ${waits.length} within ${LIMIT} ms, the slowest ${Math.max(...waits)} ms`;

declare global {
  interface Window {
    /** Milliseconds from a touch to the picture after it; those within one picture's time are left out. */
    waits: number[];
  }
}

async function openWatched(context: BrowserContext, address: string): Promise<Page> {
  const page = await context.newPage();
  await page.addInitScript(() => {
    window.waits = [];
    new PerformanceObserver((list) => {
      window.waits.push(...list.getEntries().map(({ duration }) => duration));
    }).observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit);
  });
  await page.goto(address);
  return page;
}

async function tapAround(page: Page, round: typeof ROUND): Promise<number[]> {
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
  const waits: number[] = [];
  for (let tap = 0; tap < TAPS; tap++) {
    const target = round[tap % round.length](page);
    await target.waitFor();
    // One looks before the next tap.
    await page.waitForTimeout(700);
    await page.evaluate(() => (window.waits = []));
    await target.tap();
    await page.waitForTimeout(500);
    waits.push(await page.evaluate(() => Math.max(0, ...window.waits)));
  }
  return waits;
}
