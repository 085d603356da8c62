// Reading a long conversation under an article, on a processor four times slower than this one.
import { framesIn, withApp } from '../with_app';

export const name = 'Scrolling through 300 comments at a quarter of the processor’s speed';

const SLOWDOWN = 4;
const SECONDS = 6;
/** Pixels a second: a thumb in a hurry. */
const SPEED = 3000;
const WANTED = 0.85;

export function run(): Promise<{ isGood: boolean; text: string }> {
  return withApp(async ({ page, tools }) => {
    await page.goto('/');
    await page.getByRole('button', { name: '好看' }).tap();
    const articles = page.getByRole('button').filter({ has: page.getByAltText('阅读') });
    await articles.nth(1).tap();
    const heading = page.getByText('文章评论 300');
    await heading.waitFor({ state: 'attached' });
    const list = page.locator('[tabindex]').filter({ has: heading }).last();
    // They come in pages, as one reads.
    while (!(await page.getByText('没有更多的内容了').last().isVisible())) {
      await list.evaluate((element) => element.scrollTo(0, element.scrollHeight));
      await page.waitForTimeout(100);
    }
    await heading.scrollIntoViewIfNeeded();
    await page.waitForTimeout(3000);

    await tools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
    const idle = await framesIn(page, SECONDS);
    const from = await list.evaluate(({ scrollTop }) => scrollTop);
    await list.evaluate(startScrolling, SPEED);
    const scrolled = await framesIn(page, SECONDS);
    const way = Math.round((await list.evaluate(({ scrollTop }) => scrollTop)) - from);
    return {
      isGood: scrolled >= WANTED * idle && way > (SPEED * SECONDS) / 2,
      text: `${Math.round((scrolled / idle) * 100)}% of the idle frames (${scrolled} of ${idle}, ${WANTED * 100}% wanted) over ${way} pixels`,
    };
  });
}

function startScrolling(list: Element, speed: number) {
  let before = performance.now();
  requestAnimationFrame(function move(now) {
    list.scrollTop += (speed * (now - before)) / 1000;
    before = now;
    requestAnimationFrame(move);
  });
}
