// Pages side by side, or one below the other, that are swiped.
import useEmblaCarousel, { type UseEmblaCarouselType } from 'embla-carousel-react';
import { useCallback, useEffect } from 'react';
import { flushSync } from 'react-dom';
import { afterLayout } from '../after_layout';

type Options = Parameters<typeof useEmblaCarousel>[0];
type Carousel = NonNullable<UseEmblaCarouselType[1]>;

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
    return carousel && followFinger(carousel);
  }, [carousel]);
  return [viewport, carousel] as const;
}

/** Milliseconds over which a finger's speed is measured when it leaves, */
const MOMENT = 80;
/** and for which the pages would go on with it. */
const IMPETUS = 400;

/**
 * Decides to which page a finger leads, in Embla's place. That measures its speed anew every 170 ms: to one that leaves
 * right then it gives the page back, as if it had rested, and to one that has come back the page on the other side.
 */
function followFinger(carousel: Carousel): () => void {
  let moves: { place: number; time: number }[] = [];
  const move = (event: TouchEvent | MouseEvent) => {
    if (event.type === 'touchstart' || event.type === 'mousedown') moves = [];
    const { axis, dragHandler } = carousel.internalEngine();
    // A mouse moves without a button held, too.
    if (event.type === 'mousemove' && !dragHandler.pointerDown()) return;
    const { clientX, clientY } = 'touches' in event ? event.touches[0] : event;
    moves.push({ place: axis.scroll === 'x' ? clientX : clientY, time: event.timeStamp });
  };
  const leave = ({ timeStamp: now }: Event) => {
    const { dragHandler, index, percentOfView, scrollTo } = carousel.internalEngine();
    const last = moves.at(-1);
    if (!last || !dragHandler.pointerDown()) return;
    const [first] = moves;
    const before = moves.findLast(({ time }) => now - time >= MOMENT) ?? first;
    const latest = last.place - before.place;
    const further = (latest / Math.max(1, now - before.time)) * IMPETUS;
    const hasComeBack = (last.place - first.place) / latest < 0.5;
    // Embla asks for it once, when it hears of the same touch.
    const { distance } = scrollTo;
    scrollTo.distance = () => {
      scrollTo.distance = distance;
      if (Math.abs(further) < percentOfView.measure(20)) distance(further, true);
      else scrollTo.index(index.get() - (hasComeBack ? 0 : Math.sign(further)), 0);
    };
  };

  const life = new AbortController();
  const early = { capture: true, passive: true, signal: life.signal };
  const root = carousel.rootNode();
  root.addEventListener('touchstart', move, early);
  root.addEventListener('touchmove', move, early);
  root.addEventListener('touchend', leave, early);
  root.addEventListener('mousedown', move, early);
  document.addEventListener('mousemove', move, early);
  document.addEventListener('mouseup', leave, early);
  return () => life.abort();
}

/** After a phone was turned, WebKit would cut what lay aside to its size of before. */
function drawAnew(carousel: Carousel): void {
  const { style } = carousel.rootNode();
  style.visibility = 'hidden';
  void carousel.rootNode().offsetWidth;
  style.visibility = '';
}
