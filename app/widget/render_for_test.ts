// Draws a component in a test, and takes it away at the test's end.
import { type ReactNode, act } from 'react';
import { createRoot } from 'react-dom/client';
import { onTestFinished, vi } from 'vitest';

/** Lists ask for these, which jsdom lacks. */
class Watch {
  observe() {}
  unobserve() {}
  disconnect() {}
}

export function renderForTest(element: ReactNode) {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  vi.stubGlobal('ResizeObserver', Watch);
  vi.stubGlobal('IntersectionObserver', Watch);
  const place = document.createElement('div');
  document.body.replaceChildren(place);
  const root = createRoot(place);
  const draw = (shown: ReactNode) => act(() => root.render(shown));
  draw(element);
  onTestFinished(() => act(() => root.unmount()));

  return {
    draw,
    find(selector: string): HTMLElement {
      const found = place.querySelector<HTMLElement>(selector);
      if (!found) throw new Error(`no ${selector}`);
      return found;
    },
    place,
  };
}
