// Pages side by side that are swiped.
import useEmblaCarousel, { type UseEmblaCarouselType } from 'embla-carousel-react';
import { useCallback, useEffect } from 'react';
import { flushSync } from 'react-dom';
import { afterLayout } from '../after_layout';

type Options = Parameters<typeof useEmblaCarousel>[0];

/** For those who want no motion, pages change at once. */
const breakpoints = { '(prefers-reduced-motion: reduce)': { duration: 0 } };

/** Gives the `ref` for the element around the row of pages, and the carousel once it stands. */
export function useCarousel(options?: Options) {
  const [setViewport, carousel] = useEmblaCarousel({ ...options, breakpoints });
  // It measures its pages.
  const viewport = useCallback(
    (element: HTMLElement | null) => {
      if (!element) return;
      const giveUp = afterLayout(element, () => flushSync(() => setViewport(element)));
      return () => {
        giveUp();
        setViewport(null);
      };
    },
    [setViewport],
  );
  useEffect(() => {
    carousel?.on('resize', drawAnew);
  }, [carousel]);
  return [viewport, carousel] as const;
}

/** After a phone was turned, WebKit would cut what lay aside to its size of before. */
function drawAnew(carousel: NonNullable<UseEmblaCarouselType[1]>): void {
  const { style } = carousel.rootNode();
  style.visibility = 'hidden';
  void carousel.rootNode().offsetWidth;
  style.visibility = '';
}
