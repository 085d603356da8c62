// The gesture behind every pull-to-refresh: by finger or mouse, a list at its top is drawn down and let go.
// At the end of the list a draw upwards asks for what didn't come.
import { device } from '../../platform/device';
import { swallowClick } from '../buttons/taps';

/** How far the list has to move, and how tall the header is while refreshing. */
const HEADER_EXTENT = 70;
/** However long the finger's way, the list stays nearer than this. */
const FARTHEST = 600;
const SETTLE = 'transform 250ms cubic-bezier(0.2, 0.8, 0.2, 1)';
/** Movement that tells a drag from a tap. */
const SLOP = 6;

interface Options {
  /** Moved by the gesture; lies in the scroller. */
  body: HTMLElement;
  /** Drawn above the body; shown only while there is something to see of it. */
  header: HTMLElement;
  refresh: () => Promise<unknown>;
  pullEnd: () => void;
}

interface Point {
  clientX: number;
  clientY: number;
}

/** The further a list is drawn, the less it follows, as lists on phones do. */
function follow(drawn: number): number {
  return drawn <= 0 ? 0 : FARTHEST * (1 - 1 / ((drawn * 0.55) / FARTHEST + 1));
}

export function attachPull(scroller: HTMLElement, options: Options): () => void {
  const { body, header } = options;
  const ending = new AbortController();
  const { signal } = ending;
  let start: Point | null = null;
  let isPulling = false;
  let isRefreshing = false;
  let extent = 0;

  const isAtTop = () => scroller.scrollTop <= 0;
  const isAtEnd = () => scroller.scrollTop + scroller.clientHeight >= scroller.scrollHeight - 2;

  function moveTo(distance: number, isAnimated: boolean) {
    extent = distance;
    header.style.display = 'flex';
    body.style.transition = isAnimated ? SETTLE : 'none';
    body.style.transform = `translateY(${distance}px)`;
  }

  function rest() {
    // Fixed and sticky things inside don't like a transform, not even one that does nothing.
    if (extent > 0 || isPulling) return;
    body.style.transition = '';
    body.style.transform = '';
    header.style.display = '';
  }

  function begin(point: Point) {
    start = isRefreshing ? null : { clientX: point.clientX, clientY: point.clientY };
    isPulling = false;
  }

  /** True when the gesture is a pull, which nobody else should act on. */
  function move(point: Point): boolean {
    if (!start) return false;
    const down = point.clientY - start.clientY;
    if (!isPulling) {
      const across = Math.abs(point.clientX - start.clientX);
      if (Math.max(across, Math.abs(down)) < SLOP) return false;
      if (across > Math.abs(down) || down < 0 || !isAtTop()) {
        // Upwards it may still become a draw at the end.
        if (across > Math.abs(down) || down > 0 || !isAtEnd()) start = null;
        return false;
      }
      isPulling = true;
      start = { clientX: point.clientX, clientY: point.clientY };
    }
    const distance = follow(point.clientY - start.clientY);
    if (extent < HEADER_EXTENT && distance >= HEADER_EXTENT) device.vibrate();
    moveTo(distance, false);
    return true;
  }

  function end(point: Point | null) {
    if (isPulling) {
      isPulling = false;
      if (point && extent >= HEADER_EXTENT) void refresh();
      else moveTo(0, true);
    } else if (start && point && start.clientY - point.clientY >= HEADER_EXTENT && isAtEnd()) {
      options.pullEnd();
    }
    start = null;
  }

  async function refresh() {
    isRefreshing = true;
    moveTo(HEADER_EXTENT, true);
    try {
      await options.refresh();
    } finally {
      isRefreshing = false;
      if (extent > 0) moveTo(0, true);
    }
  }

  const touchMove = (event: TouchEvent) => {
    const [touch] = event.touches;
    if (touch && event.touches.length === 1 && move(touch) && event.cancelable) event.preventDefault();
  };
  // A listener that may stop the scrolling slows it down, so it is there only where a pull can begin.
  const heedMoves = () => scroller.addEventListener('touchmove', touchMove, { passive: false, signal });
  const watchTop = () => {
    if (isAtTop()) heedMoves();
    else scroller.removeEventListener('touchmove', touchMove);
    if (!isRefreshing) return;
    // Were the list still drawn down when the answer comes, it would go up under whoever has read on. Nobody has who only
    // scrolled the header away: a short list that went up then would be at its top again, and come down.
    if (isAtTop() && extent === 0) moveTo(HEADER_EXTENT, true);
    else if (scroller.scrollTop > HEADER_EXTENT && extent > 0) moveTo(0, true);
  };

  const onBody = { passive: true, signal };
  // Before the list draws new rows: afterwards it would have to be laid out only to tell.
  scroller.addEventListener('scroll', watchTop, { ...onBody, capture: true });
  scroller.addEventListener(
    'touchstart',
    (event) => begin(event.touches[0] ?? event.changedTouches[0]),
    onBody,
  );
  scroller.addEventListener('touchend', (event) => end(event.changedTouches[0] ?? null), onBody);
  scroller.addEventListener('touchcancel', () => end(null), onBody);
  body.addEventListener('transitionend', (event) => event.target === body && rest(), onBody);

  scroller.addEventListener(
    'pointerdown',
    (event) => {
      if (event.pointerType !== 'mouse' || event.button !== 0) return;
      const drag = new AbortController();
      const whileDragged = { signal: drag.signal };
      begin(event);
      window.addEventListener('pointermove', move, whileDragged);
      window.addEventListener(
        'pointerup',
        (release) => {
          drag.abort();
          if (isPulling) swallowClick();
          end(release);
        },
        whileDragged,
      );
    },
    { signal },
  );

  // A new list is at its top; to ask for it would have the browser lay out everything twice.
  heedMoves();
  rest();
  return () => ending.abort();
}
