// Phones keep their browsers for years, and apps that open pages in themselves bring old ones of their own.
import { createReadStream, createWriteStream, existsSync } from 'node:fs';
import { rename } from 'node:fs/promises';
import { pipeline } from 'node:stream/promises';
import { createBrotliDecompress } from 'node:zlib';
import { chromium, type Page } from 'playwright-core';
import { expect, onTestFinished } from 'vitest';
import { test } from './app';
import { framesSeen } from './phone';

/** Chromium 111, the oldest for which the styles are made. */
async function openOldBrowser() {
  const executablePath = 'node_modules/.cache/chromium-111';
  if (!existsSync(executablePath)) {
    const packed = createReadStream('node_modules/@sparticuz/chromium/bin/chromium.br');
    const part = `${executablePath}.part`;
    await pipeline(packed, createBrotliDecompress(), createWriteStream(part, { mode: 0o755 }));
    await rename(part, executablePath);
  }
  return chromium.launch({
    executablePath,
    args: ['--no-zygote', '--autoplay-policy=no-user-gesture-required'],
  });
}

/** The sizes of all buttons in sight and of their parts. */
const sizes = (page: Page) =>
  page
    .locator('[data-top]')
    .evaluate((top) =>
      [...top.querySelectorAll('button, button *')]
        .filter((each) => each.clientWidth > 0 && !each.closest('svg'))
        .map(
          (each) => `${each.className} ${Math.round(each.clientWidth)} × ${Math.round(each.clientHeight)}`,
        ),
    );

// The package has no browser for other processors.
test.skipIf(process.arch !== 'x64')(
  'a browser of 2023 shows everything as large as a new one, and plays',
  async ({ page, servers, takePhone }) => {
    const oldBrowser = await openOldBrowser();
    onTestFinished(() => oldBrowser.close());
    const phones = [page, await takePhone({}, oldBrowser)];
    const differences = async () => {
      const [now, old] = await Promise.all(phones.map(sizes));
      return old!.filter((size) => !now!.includes(size));
    };
    await servers.turn('crowd?talks=false');
    for (const each of phones) {
      await each.goto('/');
      await each.locator('[data-top]').getByRole('img', { name: '直播中' }).first().waitFor();
    }
    await expect.poll(differences).toEqual([]);
    for (const each of phones) {
      await each.getByRole('img', { name: '直播中' }).first().tap();
      await expect.poll(() => framesSeen(each)).toBeGreaterThan(10);
    }
    await expect.poll(differences).toEqual([]);
  },
);
