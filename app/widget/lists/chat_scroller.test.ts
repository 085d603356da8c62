import { expect, test, vi } from 'vitest';
import type { VListHandle } from 'virtua';
import { ChatScroller } from './chat_scroller';

test.each(['follow', 'resized'] as const)(
  'a list at its end stays there when its view grows and shrinks: %s',
  (tell) => {
    vi.stubGlobal('requestAnimationFrame', () => 1);
    vi.stubGlobal('cancelAnimationFrame', () => {});
    const view = { scrollSize: 1000, viewportSize: 400, scrollOffset: 600 };
    const scroller = new ChatScroller();
    const scrollBy = vi.fn();
    // Only what the scroller reads.
    scroller.list = Object.assign(view, { scrollBy }) as unknown as VListHandle;

    view.scrollOffset = 300;
    scroller.scrolled();
    view.viewportSize = 700;
    scroller[tell]();
    expect(scrollBy).not.toHaveBeenCalled();

    view.viewportSize = 600;
    scroller[tell]();
    expect(scrollBy).toHaveBeenCalled();
    scroller.stop();
  },
);
