// A chat that has gone on for years: it opens as quickly as a young one, and scrolls back to its first message.
import type { Page } from 'playwright-core';
import { signIn } from '../people';
import { withApp } from '../with_app';

export const name = 'A chat of 10,000 messages, opened and scrolled back to its beginning';

const SHORT = 100;
const LONG = 10_000;
const SLOWER_AT_MOST = 200;
const TRIES = 7;

export function run(): Promise<{ isGood: boolean; text: string }> {
  return withApp(async ({ page, turn }) => {
    await page.goto('/');
    await page.getByRole('navigation').waitFor();
    const id = await signIn(page, new URL(page.url()).origin, '13711110003');
    await page.getByRole('navigation').getByRole('button', { name: '消息' }).tap();
    await turn('crowd?talks=false');
    const send = (from: string, count: number) =>
      turn(`message?from=${from}&userId=${id}&body=${encodeURIComponent('第#条')}&count=${count}`);
    await send('110001', SHORT);
    await send('110002', LONG);
    await page.getByText(`第${LONG}条`).waitFor();
    // What has come is stored behind what is seen.
    await page.waitForTimeout(3000);

    const short = await openingTime(page, `第${SHORT}条`);
    const long = await openingTime(page, `第${LONG}条`);
    await page.getByText(`第${LONG}条`).first().tap();
    await page.getByRole('log').getByText(`第${LONG}条`).waitFor();
    // The page slides in first.
    await page.waitForTimeout(700);
    const jumps = await page.getByRole('log').evaluate(scrollBack);
    return {
      isGood: long - short <= SLOWER_AT_MOST && jumps === 0,
      text: `opened in ${long} ms, one of ${SHORT} in ${short} ms; ${jumps} jumps on the way back`,
    };
  });
}

/** The median, from the tap to the newest message in sight. */
async function openingTime(page: Page, newest: string): Promise<number> {
  const times: number[] = [];
  while (times.length < TRIES) {
    const row = page.getByRole('button').filter({ hasText: newest });
    times.push(
      await row.evaluate(async (element: HTMLElement, text) => {
        const start = performance.now();
        element.click();
        do await new Promise(requestAnimationFrame);
        while (!document.querySelector('[role=log]')?.textContent?.includes(text));
        return Math.round(performance.now() - start);
      }, newest),
    );
    await page.getByRole('button', { name: '返回' }).last().tap();
    await page.getByRole('log').waitFor({ state: 'detached' });
    await page.waitForTimeout(400);
  }
  return times.toSorted((one, other) => one - other)[TRIES >> 1]!;
}

/** Counts how often a message in sight moved by anything else than the reader's finger did. */
async function scrollBack(log: Element): Promise<number> {
  const top = log.getBoundingClientRect().top;
  const inSight = () =>
    Array.from(log.querySelectorAll('.whitespace-pre-wrap')).find(
      (text) => text.getBoundingClientRect().top > top,
    )!;
  let jumps = 0;
  for (;;) {
    const message = inSight();
    const text = message.textContent;
    if (text === '第1条' && log.scrollTop === 0) return jumps;
    const before = message.getBoundingClientRect().top;
    const step = Math.min(300, log.scrollTop);
    log.scrollBy(0, -step);
    for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
    const moved = message.getBoundingClientRect().top - before;
    if (message.textContent !== text || Math.abs(moved - step) > 2) jumps += 1;
  }
}
