// Tabs: a bar of titles, and pages under it that are swiped. A page is made when it first comes into
// sight, and stays alive from then on. Whoever shows them keeps the index.
import { clsx } from 'clsx';
import {
  Children,
  type KeyboardEvent,
  type PointerEvent,
  type ReactNode,
  useEffect,
  useRef,
  useState,
} from 'react';
import { afterLayout } from '../after_layout';
import { useCarousel } from './carousel';
import { MyUnderlineTabIndicator } from './my_underline_tab_indicator';
import { isOwnSwipe } from './swipe';

interface TabBarProps {
  titles: readonly ReactNode[];
  index: number;
  onSelect: (index: number) => void;
  /** The titles take the width that they need, and scroll; otherwise they share the bar's. */
  isScrollable?: boolean;
  hasUnderline?: boolean;
  className?: string;
  /** In place of the usual looks of a title. */
  tabClassName?: (isSelected: boolean) => string;
}

/** Rounded to whole pixels, the small titles would stand higher than the large one. */
const usualTab = (isSelected: boolean) =>
  isSelected ? 'text-16 font-semibold text-ink' : 'pt-2 text-14 text-slate';

export function TabBar({
  titles,
  index,
  onSelect,
  isScrollable = false,
  hasUnderline = true,
  className = 'h-40',
  tabClassName = usualTab,
}: TabBarProps) {
  const bar = useRef<HTMLDivElement>(null);
  const tabs = useRef<(HTMLButtonElement | null)[]>([]);

  useEffect(() => {
    const { current } = bar;
    const tab = tabs.current[index];
    if (!isScrollable || !current || !tab) return;
    return afterLayout(current, () => {
      const middle = tab.offsetLeft + tab.offsetWidth / 2 - current.clientWidth / 2;
      current.scrollTo({ left: middle, behavior: 'smooth' });
    });
  }, [index, isScrollable]);

  function pressKey(event: KeyboardEvent) {
    const step = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    if (!step) return;
    event.preventDefault();
    const next = Math.max(0, Math.min(titles.length - 1, index + step));
    onSelect(next);
    tabs.current[next]?.focus();
  }

  return (
    <div
      ref={bar}
      role="tablist"
      className={clsx('no-scrollbar relative flex shrink-0', isScrollable && 'overflow-x-auto', className)}
      onKeyDown={pressKey}
    >
      {titles.map((title, each) => (
        <button
          key={each}
          ref={(button) => {
            tabs.current[each] = button;
          }}
          role="tab"
          aria-selected={each === index}
          tabIndex={each === index ? 0 : -1}
          className={clsx(
            'pressable flex items-center justify-center whitespace-nowrap',
            isScrollable ? 'shrink-0 px-16' : 'min-w-0 flex-1',
            tabClassName(each === index),
          )}
          onClick={() => onSelect(each)}
        >
          {title}
        </button>
      ))}
      {hasUnderline && <MyUnderlineTabIndicator index={index} />}
    </div>
  );
}

function afterPaint(act: () => void): () => void {
  let timer: ReturnType<typeof setTimeout>;
  const frame = requestAnimationFrame(() => (timer = setTimeout(act)));
  return () => {
    cancelAnimationFrame(frame);
    clearTimeout(timer);
  };
}

interface TabPagerProps {
  index: number;
  /** A swipe has decided for another page. Pages on the way are not told of. */
  onSettle: (index: number) => void;
  /** The first page was swiped back, or the last one on: what lies beside these tabs may follow. */
  onPastStart?: () => void;
  onPastEnd?: () => void;
  /** One page each. */
  children: ReactNode;
  className?: string;
}

/** So far a finger moves on the outermost page to mean what lies beyond. */
const BEYOND = 60;

export function TabPager(props: TabPagerProps) {
  const { index, onSettle, onPastStart, onPastEnd, children, className = 'min-h-0 grow' } = props;
  const [options] = useState({
    startIndex: index,
    duration: 20,
    inViewThreshold: 0.01,
    watchDrag: isOwnSwipe,
  });
  const [viewport, carousel] = useCarousel(options);
  const [visited, setVisited] = useState<ReadonlySet<number>>(new Set([index]));
  if (!visited.has(index)) setVisited(new Set([...visited, index]));
  // The bar answers a tap before a new page is made and the old one put to rest, for which the browser styles all of
  // both anew. React's own deferring would wait as long as chat lines come in.
  const [painted, setPainted] = useState({ visited, index });
  useEffect(() => afterPaint(() => setPainted({ visited, index })), [visited, index]);
  const latest = useRef({ index, onSettle });
  useEffect(() => {
    latest.current = { index, onSettle };
  });

  useEffect(() => {
    if (!carousel) return;
    const settle = () => {
      const selected = carousel.selectedScrollSnap();
      if (selected !== latest.current.index) latest.current.onSettle(selected);
    };
    const visit = () => {
      const inView = carousel.slidesInView();
      setVisited((before) =>
        inView.every((each) => before.has(each)) ? before : new Set([...before, ...inView]),
      );
    };
    // While it isn't laid out the carousel has no pages, and forgets where it was.
    const stay = () => carousel.scrollTo(latest.current.index, true);
    carousel.on('select', settle).on('slidesInView', visit).on('reInit', stay);
    return () => void carousel.off('select', settle).off('slidesInView', visit).off('reInit', stay);
  }, [carousel]);

  useEffect(() => {
    if (!carousel) return;
    const distance = Math.abs(carousel.selectedScrollSnap() - index);
    if (distance > 0) carousel.scrollTo(index, distance > 1);
  }, [carousel, index]);

  const drag = useRef<{ x: number; y: number; page: number } | null>(null);
  const last = Children.count(children) - 1;
  function release({ clientX, clientY }: PointerEvent) {
    if (!drag.current) return;
    const { x, y, page } = drag.current;
    const across = clientX - x;
    // A list is often pulled at a slant.
    if (Math.abs(across) < Math.max(BEYOND, Math.abs(clientY - y))) return;
    if (page === last && across < 0) onPastEnd?.();
    if (page === 0 && across > 0) onPastStart?.();
  }
  return (
    <div
      ref={viewport}
      data-swiped
      className={clsx('held touch-pan-y', className)}
      onPointerDown={({ clientX: x, clientY: y }) => (drag.current = { x, y, page: index })}
      onPointerCancel={() => (drag.current = null)}
      onPointerUp={release}
    >
      <div className="flex h-full">
        {Children.toArray(children).map((page, each) => (
          <div
            key={each}
            role="tabpanel"
            data-selected={each === index || undefined}
            inert={each !== painted.index}
            className="h-full min-w-0 flex-[0_0_100%]"
          >
            {painted.visited.has(each) && page}
          </div>
        ))}
      </div>
    </div>
  );
}

interface TabsProps extends TabBarProps {
  children: ReactNode;
}

/** Bar and pages in one, filling what room there is. */
export function Tabs({ children, ...bar }: TabsProps) {
  return (
    <div className="flex h-full flex-col">
      <TabBar {...bar} />
      <TabPager index={bar.index} onSettle={bar.onSelect}>
        {children}
      </TabPager>
    </div>
  );
}
