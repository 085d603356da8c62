// The running app for browser tests: each test file has servers of its own, each test a phone of its own.
// oxlint-disable no-empty-pattern -- Vitest reads from the pattern what a fixture needs.
import type { Page } from 'playwright-core';
import { expect, test as base } from 'vitest';
import { startBackend, startHost } from '../scripts/servers';
import { freePorts, openBrowser, phone } from './phone';

export { phone };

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
      /** Turns one of the backend's switches. */
      turn: (name: string) => fetch(`http://127.0.0.1:${port + 1}/switch/${name}`),
      stopBackend: backend.stop,
      /** With other settings. */
      restartHost: async (env: Record<string, string>) => {
        await host.stop();
        host = await start(env);
      },
    };
  })
  .extend('browser', { scope: 'file' }, async ({}, { onCleanup }) => {
    const browser = await openBrowser();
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
