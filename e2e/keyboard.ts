// A phone's keyboard, which browsers in tests don't have: it leaves a smaller part of the page in sight.
import type { Page } from 'playwright-core';

/** Before the page is opened. The answer sets its height, and how far the phone pushes the page up for it. */
export async function giveKeyboard(page: Page) {
  await page.addInitScript(() => {
    const sight = Object.assign(new EventTarget(), {
      width: innerWidth,
      height: innerHeight,
      offsetTop: 0,
      scale: 1,
    });
    Object.defineProperty(window, 'visualViewport', { value: sight });
  });
  return (height: number, offsetTop = 0) =>
    page.evaluate(
      ([height, offsetTop]) => {
        // Before the page's own script its window is still wider.
        const sight = { width: innerWidth, height: innerHeight - height, offsetTop };
        Object.assign(visualViewport!, sight).dispatchEvent(new Event('resize'));
      },
      [height, offsetTop] as const,
    );
}
