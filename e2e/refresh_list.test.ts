// The list that every tab scrolls, by finger and by keyboard, on the developers' gallery page.
// oxlint-disable no-empty-pattern -- Vitest reads from the pattern what a fixture needs.
import type { Page } from 'playwright-core';
import { createServer } from 'vite';
import { expect } from 'vitest';
import { phone, test as base } from './app';
import { drag } from './finger';

const test = base
  .extend('gallery', { scope: 'file' }, async ({}, { onCleanup }) => {
    const vite = await createServer({ logLevel: 'error', server: { port: 0, hmr: false } });
    await vite.listen();
    onCleanup(() => vite.close());
    return `${vite.resolvedUrls?.local[0]}gallery/#refresh_list`;
  })
  .extend('gallery_page', async ({ gallery, browser }, { onCleanup }) => {
    const context = await browser.newContext(phone);
    onCleanup(() => context.close());
    // Vite would answer with a page: the app takes that for the network's return, and loads by itself what has failed.
    await context.route(
      ({ pathname }) => pathname.startsWith('/api/'),
      (route) => route.abort(),
    );
    const page = await context.newPage();
    await page.goto(gallery);
    return page;
  });

const state = (page: Page, name: string) =>
  page.locator('section', { has: page.getByRole('heading', { name }) });

/** From the middle of the list. */
async function drawDown(page: Page, list: ReturnType<typeof state>, distance: number) {
  const box = await list.getByText('Row 1', { exact: true }).boundingBox();
  if (!box) throw new Error('no row to draw');
  await drag(page, [150, box.y + 10], [0, distance]);
}

test('10,000 rows hold about as many elements as 100, down to the last one', async ({
  gallery_page: page,
}) => {
  const long = state(page, '10,000 rows');
  const short = state(page, '100 rows');
  await long.getByText('Row 5', { exact: true }).waitFor();
  await short.getByText('Row 5', { exact: true }).waitFor();
  expect(await long.locator('*').count()).toBeLessThanOrEqual(1.2 * (await short.locator('*').count()));
  await long.getByText('Row 1', { exact: true }).click();
  await expect
    .poll(async () => {
      await page.keyboard.press('End');
      return long.getByText('Row 10000', { exact: true }).count();
    })
    .toBe(1);
});

test('whoever waits at the end finds the next rows there, and stays', async ({ gallery_page: page }) => {
  const list = state(page, 'Pages of 20');
  await list.getByText('Row 1', { exact: true }).click();
  await page.keyboard.press('End');
  const last = list.getByText('Row 20', { exact: true });
  const place = async () => (await last.boundingBox())?.y;
  await last.waitFor();
  // The key's scrolling takes a moment.
  let before: number | undefined;
  await expect.poll(async () => before === (before = await place())).toBe(true);
  await list.getByText('Row 21', { exact: true }).waitFor();
  await page.waitForTimeout(1000);
  expect(await place()).toBe(before);
});

test('a pull refreshes, a short one does not', async ({ gallery_page: page }) => {
  const list = state(page, '10,000 rows');
  await list.getByText('Row 1', { exact: true }).waitFor();
  await drawDown(page, list, 60);
  await page.waitForTimeout(1000);
  expect(await list.getByText('Refreshed 0 times').count()).toBe(1);
  await drawDown(page, list, 200);
  await list.getByText('Refreshed 1 times').waitFor();
});

test('the keyboard refreshes, and a failed page comes at another try', async ({ gallery_page: page }) => {
  const list = state(page, '10,000 rows');
  await list.getByText('Row 1', { exact: true }).waitFor();
  await list.getByRole('button', { name: '刷新' }).focus();
  await page.keyboard.press('Enter');
  await list.getByText('Refreshed 1 times').waitFor();

  const failing = state(page, 'Fails two times of three');
  const retry = failing.getByRole('button', { name: '重试' });
  await retry.click();
  await retry.click();
  await failing.getByText('Row 1', { exact: true }).waitFor();
});

test('a row that has just been scrolled into sight can be tapped', async ({ gallery_page: page }) => {
  const list = state(page, '10,000 rows');
  const row = list.getByText('Row 1', { exact: true });
  await row.waitFor();
  const touched = await row.evaluate(async (first) => {
    const scroller = first.closest('.overflow-y-auto')!;
    const { left, top } = scroller.getBoundingClientRect();
    scroller.scrollBy(0, 2000);
    for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
    return document.elementFromPoint(left + 20, top + 100)!.textContent;
  });
  expect(touched).toMatch(/^Row \d+$/);
});
