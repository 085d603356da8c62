// Reading a long conversation under an article, on a cheap phone’s processor.
import type { Locator, Page } from 'playwright-core';
import { SLOWDOWN } from '../slow_phone';
import { framesIn, withApp } from '../with_app';

export const name = `Scrolling through 300 comments at 1/${SLOWDOWN} of the processor’s speed`;

const SECONDS = 6;
/** Pixels a second: a thumb in a hurry. */
const SPEED = 3000;
const WANTED = 0.85;

/** A list with nothing but a text in each row, made as it comes into sight, tells how much the machine can do. */
const BARE = `<body style="margin: 0"><main style="height: 100vh; overflow: auto"><div style="position: relative; height: 50000px"></div></main><script>
  const [list, rows] = document.querySelectorAll('main, div');
  list.onscroll = () => {
    const first = Math.floor(list.scrollTop / 100);
    for (const row of [...rows.children]) if (row.id < first || row.id > first + 10) row.remove();
    for (let id = first; id <= first + 10; id++) {
      if (document.getElementById(id)) continue;
      const row = Object.assign(document.createElement('p'), { id, textContent: '第' + id + '条评论' });
      row.style = 'position: absolute; top: ' + id * 100 + 'px';
      rows.append(row);
    }
  };
</script>`;

export function run(): Promise<{ isGood: boolean; text: string }> {
  return withApp(async ({ page, tools }) => {
    await page.goto(`data:text/html;charset=utf-8,${encodeURIComponent(BARE)}`);
    await tools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
    const bare = await scroll(page, page.locator('main'));
    await tools.send('Emulation.setCPUThrottlingRate', { rate: 1 });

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
    const comments = await scroll(page, list);
    return {
      isGood: comments.share >= WANTED && comments.way > (SPEED * SECONDS) / 2,
      text: `${summary(comments)}; ${WANTED * 100}% are wanted. A bare list beside it: ${summary(bare)}`,
    };
  });
}

interface Scrolled {
  /** Frames drawn, of those that the page draws while nothing moves. */
  share: number;
  /** In pixels. */
  way: number;
}

const summary = ({ share, way }: Scrolled) =>
  `${Math.round(share * 100)}% of the idle frames over ${way} pixels`;

async function scroll(page: Page, list: Locator): Promise<Scrolled> {
  const idle = await framesIn(page, SECONDS);
  const from = await list.evaluate(({ scrollTop }) => scrollTop);
  await list.evaluate(startScrolling, SPEED);
  const scrolled = await framesIn(page, SECONDS);
  const way = Math.round((await list.evaluate(({ scrollTop }) => scrollTop)) - from);
  return { share: scrolled / idle, way };
}

function startScrolling(list: Element, speed: number) {
  let before = performance.now();
  requestAnimationFrame(function move(now) {
    list.scrollTop += (speed * (now - before)) / 1000;
    before = now;
    requestAnimationFrame(move);
  });
}
