// The running app for benchmarks: a phone with the built app, and switches to turn behind it.
import type { CDPSession, Page } from 'playwright-core';
import { framesSeen, openBrowser, phone } from './phone';
import type { Room } from './room';
import { startServers } from './servers';

export interface RunningApp {
  page: Page;
  /** For what only the browser's own tools can do or tell. */
  tools: CDPSession;
  turn: (name: string) => Promise<unknown>;
  backendPort: number;
  /** Those on the air, as home lists them. */
  liveRooms: () => Promise<Room[]>;
}

export async function withServers<T>(work: (address: string, backendPort: number) => Promise<T>): Promise<T> {
  const { port, backend, host } = await startServers();
  try {
    return await work(`http://localhost:${port}`, port + 1);
  } finally {
    await Promise.all([backend.stop(), host.stop()]);
  }
}

export function withApp<T>(work: (app: RunningApp) => Promise<T>): Promise<T> {
  return withServers((address, backendPort) => withPhone(address, backendPort, work));
}

async function withPhone<T>(address: string, backendPort: number, work: (app: RunningApp) => Promise<T>) {
  const browser = await openBrowser();
  const ask = async (path: string) => (await fetch(`http://127.0.0.1:${backendPort}/${path}`)).json();
  try {
    const context = await browser.newContext({ ...phone, baseURL: address });
    // The compiler that runs this names functions by a helper, which those that are sent to the page miss there.
    await context.addInitScript('globalThis.__name = (named) => named');
    const page = await context.newPage();
    return await work({
      page,
      tools: await context.newCDPSession(page),
      backendPort,
      turn: (name) => ask(`switch/${name}`),
      liveRooms: async () => {
        const rooms: Room[] = await ask('live/list?page=1');
        return rooms.filter(({ playState }) => playState);
      },
    });
  } finally {
    await browser.close();
  }
}

export async function waitForPicture(page: Page): Promise<void> {
  while ((await framesSeen(page)) < 3) await page.waitForTimeout(50);
}

/** How many the page draws in that time. */
export function framesIn(page: Page, seconds: number): Promise<number> {
  return page.evaluate(
    (duration) =>
      new Promise<number>((resolve) => {
        const start = performance.now();
        let frames = 0;
        const count = (now: number) => {
          if (now - start >= duration) resolve(frames);
          else requestAnimationFrame(count);
          frames += 1;
        };
        requestAnimationFrame(count);
      }),
    seconds * 1000,
  );
}
