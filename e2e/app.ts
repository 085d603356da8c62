// The running app for browser tests: each test file has servers of its own, each test a phone of its own.
// oxlint-disable no-empty-pattern -- Vitest reads from the pattern what a fixture needs.
import { createServer } from 'node:net';
import { chromium, type BrowserContextOptions, type Page } from 'playwright-core';
import { expect, test as base } from 'vitest';
import { startBackend, startHost } from '../scripts/servers';

export const phone: BrowserContextOptions = {
  viewport: { width: 375, height: 667 },
  deviceScaleFactor: 2,
  isMobile: true,
  hasTouch: true,
  locale: 'zh-CN',
  timezoneId: 'Asia/Shanghai',
};

export const test = base
  .extend('servers', { scope: 'file' }, async ({}, { onCleanup }) => {
    const port = await freePorts(4);
    const start = (env = {}) => startHost({ port, env });
    let [backend, host] = await Promise.all([startBackend({ port }), start()]);
    onCleanup(async () => {
      await Promise.all([backend.stop(), host.stop()]);
    });
    return {
      address: `http://localhost:${port}`,
      backendAddress: `http://127.0.0.1:${port + 1}`,
      stopBackend: backend.stop,
      /** With other settings. */
      restartHost: async (env: Record<string, string>) => {
        await host.stop();
        host = await start(env);
      },
    };
  })
  .extend('browser', { scope: 'file' }, async ({}, { onCleanup }) => {
    const browser = await chromium.launch({
      executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium',
      args: ['--autoplay-policy=no-user-gesture-required', '--use-fake-device-for-media-stream'],
    });
    onCleanup(() => browser.close());
    return browser;
  })
  /** What the page complained about; a test that provokes faults says that they are expected. */
  .extend('complaints', () => ({ lines: [] as string[], areExpected: false }))
  /** A phone that hasn't opened the app yet: `await page.goto('/')`. */
  .extend('page', async ({ servers, browser, complaints }, { onCleanup }): Promise<Page> => {
    const context = await browser.newContext({ ...phone, baseURL: servers.address });
    const page = await context.newPage();
    page.on('pageerror', (error) => complaints.lines.push(String(error.stack ?? error)));
    page.on('console', (line) => {
      if (line.type() === 'error') complaints.lines.push(`${line.text()} ${line.location().url}`);
    });
    onCleanup(async () => {
      await context.close();
      if (!complaints.areExpected) expect(complaints.lines).toEqual([]);
    });
    return page;
  });

/** The first of some ports in a row that nobody uses. */
async function freePorts(count: number): Promise<number> {
  const first = 20_000 + Math.floor(Math.random() * 4_000) * 10;
  const free = await Promise.all(Array.from({ length: count }, (_, index) => isFree(first + index)));
  return free.every(Boolean) ? first : freePorts(count);
}

function isFree(port: number) {
  return new Promise<boolean>((resolve) => {
    const server = createServer();
    server.once('error', () => resolve(false));
    server.listen(port, () => server.close(() => resolve(true)));
  });
}
