// A header that gives way while one reads down the page below it, and comes back as soon as one reads up.
// Each tab scrolls by itself, under the header: its list begins with an empty stretch of the header's height.

/** Rest after which a scroll is over. */
const REST = 120;
const GLIDE = 'transform 200ms cubic-bezier(0.2, 0.8, 0.2, 1)';

interface Options {
  /** Learns by `--gone` how much of it has, from 0 to 1. */
  header: HTMLElement;
  /** Holds the tabs, one `tabpanel` each. */
  pages: HTMLElement;
  /** How far the header can go. */
  range: () => number;
}

export class CollapsingHeader {
  private hidden = 0;
  private isTouched = false;
  private timer: ReturnType<typeof setTimeout> | undefined;
  /** Where each tab was last seen, and how high it was then. */
  private readonly positions = new WeakMap<Element, { top: number; height: number }>();
  private readonly ending = new AbortController();

  constructor(private readonly options: Options) {
    const { signal } = this.ending;
    const { pages } = options;
    const touch = (isTouched: boolean) => () => {
      this.isTouched = isTouched;
      this.rest();
    };
    // Scrolls don't bubble.
    pages.addEventListener('scroll', (event) => this.follow(event.target), {
      capture: true,
      passive: true,
      signal,
    });
    pages.addEventListener('touchstart', touch(true), { passive: true, signal });
    for (const end of ['touchend', 'touchcancel'])
      pages.addEventListener(end, touch(false), { passive: true, signal });
    pages.addEventListener('click', (event) => this.shield(event), { capture: true, signal });
  }

  dispose(): void {
    this.ending.abort();
    clearTimeout(this.timer);
  }

  /** Another tab has come into sight. */
  adapt(): void {
    // One that isn't made yet will begin at its top.
    const top = this.inSight?.scrollTop ?? 0;
    if (this.hidden > top) this.move(top, true);
  }

  /** A finger reaches through the header to scroll, but what lies hidden under it takes no taps. */
  private shield(event: MouseEvent): void {
    const isByFinger = event.detail > 0;
    if (isByFinger && event.clientY < this.options.header.getBoundingClientRect().bottom)
      event.stopPropagation();
  }

  private get inSight(): Element | null {
    return this.options.pages.querySelector('[role=tabpanel][data-selected] > *');
  }

  private follow(target: EventTarget | null): void {
    const scroller = this.inSight;
    if (!scroller || target !== scroller) return;
    const top = Math.max(0, scroller.scrollTop);
    const before = this.positions.get(scroller);
    // A tab that has become too short for its position moves by itself: nobody has scrolled back.
    const isShorter = before !== undefined && scroller.scrollHeight < before.height;
    const isAtEnd = top + scroller.clientHeight >= scroller.scrollHeight - 1;
    const step = isShorter && isAtEnd ? 0 : top - (before?.top ?? 0);
    this.remember(scroller, top);
    this.move(Math.max(0, Math.min(this.hidden + step, top, this.options.range())));
    this.rest();
  }

  private remember(scroller: Element, top: number): void {
    this.positions.set(scroller, { top, height: scroller.scrollHeight });
  }

  private move(hidden: number, glides = false): void {
    this.hidden = hidden;
    const { style } = this.options.header;
    style.transition = glides ? GLIDE : '';
    style.transform = `translateY(${-hidden}px)`;
    style.setProperty('--gone', String(hidden / this.options.range()));
  }

  private rest(): void {
    clearTimeout(this.timer);
    if (this.isTouched) return;
    this.timer = setTimeout(() => {
      this.snap();
      this.alignOthers();
    }, REST);
  }

  /** No half of a header stays. */
  private snap(): void {
    const scroller = this.inSight;
    const range = this.options.range();
    if (!scroller || this.hidden === 0 || this.hidden === range) return;
    if (scroller.scrollTop >= range) return this.move(0, true);
    // Near the top the page has to go along. One that ends before stays where it is.
    if (scroller.scrollHeight - scroller.clientHeight < range) return;
    scroller.scrollTo({ top: this.hidden < range / 2 ? 0 : range, behavior: 'smooth' });
  }

  /** Tabs at their top begin right under the header when one swipes to them. */
  private alignOthers(): void {
    const range = this.options.range();
    for (const scroller of this.options.pages.querySelectorAll('[role=tabpanel]:not([data-selected]) > *')) {
      if (scroller.scrollTop > range) continue;
      scroller.scrollTop = this.hidden;
      this.remember(scroller, scroller.scrollTop);
    }
  }
}
