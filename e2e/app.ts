// The running app for browser tests: each test file has servers of its own, each test a phone of its own.
// oxlint-disable no-empty-pattern -- Vitest reads from the pattern what a fixture needs.
import type { BrowserContext, BrowserContextOptions, Page } from 'playwright-core';
import { expect, test as base } from 'vitest';
import { startHost } from '../scripts/servers';
import { openBrowser, phone } from './phone';
import { startServers } from './servers';

export { phone };

export const test = base
  .extend('servers', { scope: 'file' }, async ({}, { onCleanup }) => {
    let running = await startServers();
    const stop = () => Promise.all([running.backend.stop(), running.host.stop()]);
    onCleanup(async () => void (await stop()));
    return {
      get address() {
        return `http://localhost:${running.port}`;
      },
      get backendAddress() {
        return `http://127.0.0.1:${running.port + 1}`;
      },
      /** Turns one of the backend's switches. */
      turn: (name: string) => fetch(`http://127.0.0.1:${running.port + 1}/switch/${name}`),
      stopBackend: () => running.backend.stop(),
      /** With other settings. */
      restartHost: async (settings: Record<string, string>) => {
        await running.host.stop();
        running.host = await startHost({ port: running.port, settings });
      },
      /** Nothing is left of what was done until now. */
      startAnew: async () => {
        await stop();
        running = await startServers();
      },
    };
  })
  /** What a test had done when it failed would fail its second try, too. */
  .extend('secondChance', { auto: true }, async ({ servers, task }, { onCleanup }) => {
    onCleanup(async () => {
      if (task.result?.state === 'fail') await servers.startAnew();
    });
  })
  .extend('browser', { scope: 'file' }, async ({}, { onCleanup }) => {
    const browser = await openBrowser();
    onCleanup(() => browser.close());
    return browser;
  })
  /** What the page complained about; a test that provokes faults says that they are expected. */
  .extend('complaints', () => ({ lines: [] as string[], areExpected: false }))
  /** Takes another phone that hasn't opened the app yet: `await page.goto('/')`. */
  .extend('takePhone', async ({ servers, browser, complaints, task }, { onCleanup }) => {
    const contexts: BrowserContext[] = [];
    onCleanup(async () => {
      if (task.result?.state === 'fail') await photograph(task.name, contexts);
      await Promise.all(contexts.map((context) => context.close()));
      if (!complaints.areExpected) expect(complaints.lines).toEqual([]);
    });
    return async (options: BrowserContextOptions = {}, its = browser): Promise<Page> => {
      const context = await its.newContext({
        ...phone,
        baseURL: servers.address,
        // On a busy machine a tap lands where a page was one picture ago.
        reducedMotion: 'reduce',
        ...options,
      });
      contexts.push(context);
      const page = await context.newPage();
      page.on('pageerror', (error) => complaints.lines.push(String(error.stack ?? error)));
      page.on('console', (line) => {
        if (line.type() === 'error') complaints.lines.push(`${line.text()} ${line.location().url}`);
      });
      return page;
    };
  })
  .extend('page', ({ takePhone }): Promise<Page> => takePhone());

/** What the phones of a failed test show. */
async function photograph(test: string, contexts: BrowserContext[]) {
  const name = test.replace(/[^\w\u4e00-\u9fff]+/g, '_').slice(0, 60);
  for (const [index, page] of contexts.flatMap((context) => context.pages()).entries()) {
    const path = `node_modules/.cache/failed/${name}_${index + 1}.png`;
    await page.screenshot({ path, timeout: 10_000 }).then(
      () => console.error(`What the phone showed: ${path}`),
      () => {},
    );
  }
}
