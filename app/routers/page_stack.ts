// Pages, popups, sheets and dialogs lie on one stack. Whoever opened an entry closes it by its handle,
// never "whatever is on top". Pages below stay alive.
import { makeAutoObservable, observable } from 'mobx';
import { type ComponentType, type ReactElement, createElement } from 'react';
import { signedIn } from '../http/signed_in';
import { closeWithOwners } from './page_owners';

export const TRANSITION = 300;

export type Transition = 'right' | 'up' | 'grow' | 'none' | 'sheet' | 'dialog';

export interface Route {
  element: ReactElement;
  transition: Transition;
  /** Covers all below, which then needn't be drawn. */
  isOpaque: boolean;
  /** Colour over what lies below. */
  barrier: string;
  /** A tap beside the content closes it. */
  isDismissible: boolean;
  /** It stays when its user has gone, see `page_owners.ts`. */
  isPublic: boolean;
}

let serial = 0;

export class PageEntry {
  readonly id = ++serial;
  /** When its content was drawn, or bared by a popup over it, by the clock of events. */
  cameAt = performance.now();
  isClosing = false;
  /** The entering animation is over. */
  isSettled = false;
  /** What lies below is drawn already, to be there at once. */
  givesWay = false;
  /** Takes a press of Back; false lets it close the entry. */
  onBack: (() => boolean) | null = null;
  /** What leaving would cost, as a question; empty when nothing would be lost. */
  loss = () => '';
  readonly closed: Promise<void>;
  /** Called by the stack alone. */
  markClosed = () => {};
  readonly #stack: PageStack;

  constructor(
    readonly route: Route,
    stack: PageStack,
    /** The user whose it is; empty while it is nobody's. */
    public owner = '',
  ) {
    this.#stack = stack;
    this.closed = new Promise((resolve) => (this.markClosed = resolve));
    makeAutoObservable(this, {
      id: false,
      cameAt: false,
      route: false,
      closed: false,
      markClosed: false,
      loss: false,
      owner: false,
    });
  }

  /** Closes this entry wherever it lies; again or later, nothing happens. */
  close = (): void => {
    this.#stack.close(this);
  };

  /** For a tap beside its content. A double tap on what opens it would close it again. */
  dismiss = (): void => {
    if (this.isSettled) this.close();
  };

  /** Those that lie on it, up to the next page. */
  closeSheets(): void {
    if (this.isClosing) return;
    for (const entry of this.above) {
      if (entry.route.isOpaque) break;
      entry.close();
    }
  }

  /** What lies on it, lowest first. */
  get above(): PageEntry[] {
    return this.#stack.entries.slice(this.#stack.entries.indexOf(this) + 1);
  }

  get isTop(): boolean {
    return this.#stack.top === this;
  }

  /** A sheet or dialog stands before it. A page needs no such care: soon nothing below it can be reached. */
  get isBehindPopup(): boolean {
    const next = this.above.find((entry) => !entry.isClosing);
    return next !== undefined && next.isSettled && !next.route.isOpaque;
  }

  /** A page lies over it: nothing of it can be seen, so it should neither play nor poll. */
  get isCovered(): boolean {
    return this.above.some((entry) => entry.route.isOpaque && !entry.isClosing);
  }

  /** As `isCovered`, once the covering page has finished its entrance. */
  get isHidden(): boolean {
    return this.above.some(
      (entry) => entry.route.isOpaque && entry.isSettled && !entry.givesWay && !entry.isClosing,
    );
  }
}

export class PageStack {
  readonly entries = observable.array<PageEntry>([], { deep: false });
  /** Closed a moment ago, some without an animation. */
  private leaving = 0;
  /** When the latest of them closed, by the clock of events. */
  private leftAt = -Infinity;

  constructor() {
    makeAutoObservable(this, { entries: false }, { autoBind: true });
  }

  /** Those that aren't on their way out. */
  get open(): PageEntry[] {
    return this.entries.filter((entry) => !entry.isClosing);
  }

  get top(): PageEntry | undefined {
    return this.open.at(-1);
  }

  /** The page in sight, whatever sheets and dialogs lie on it. */
  get topPage(): PageEntry | undefined {
    return this.open.findLast(({ route }) => route.isOpaque);
  }

  /** Something was closed so recently that a further tap is still meant for it. */
  get isLeaving(): boolean {
    return this.leaving > 0;
  }

  /** As `isLeaving`, for a tap of that time, however late it is heard of. */
  wasLeavingAt(time: number): boolean {
    return time < this.leftAt + TRANSITION;
  }

  push(route: Route): PageEntry {
    return this.insert(route, this.entries.length);
  }

  /** Gets ready unseen, until what covers it closes. */
  pushBelow(cover: PageEntry, route: Route): PageEntry {
    cover.givesWay = true;
    return this.insert(route, this.entries.indexOf(cover));
  }

  /** The new entry comes in place of the old one, which goes at once. */
  replace(old: PageEntry, route: Route): PageEntry {
    const entry = this.push(route);
    this.drop(old);
    return entry;
  }

  close(entry: PageEntry): void {
    if (entry.isClosing || !this.entries.includes(entry)) return;
    entry.isClosing = true;
    // Something under a page leaves unseen; only what is in sight takes its leave.
    if (entry.isCovered) {
      this.drop(entry);
      return;
    }
    this.leaving += 1;
    this.leftAt = performance.now();
    setTimeout(this.endLeaving, TRANSITION);
    setTimeout(() => this.drop(entry), entry.route.transition === 'none' ? 0 : TRANSITION);
  }

  /** Back to the main screen, whatever lies on it. */
  popToMain(): void {
    const above = this.entries.slice(1);
    for (const entry of above.slice(0, -1)) this.drop(entry);
    above.at(-1)?.close();
  }

  /** A press of Back. False when nobody took it: the app may be left. */
  back(): boolean {
    const top = this.top;
    if (!top) return false;
    if (top.onBack?.()) return true;
    if (this.open.length <= 1) return false;
    top.close();
    return true;
  }

  private endLeaving(): void {
    this.leaving -= 1;
  }

  private insert(route: Route, index: number): PageEntry {
    // While its user is only asked to sign in again, what is opened over a page belongs to that user, too.
    const owner = signedIn.id || this.entries[index - 1]?.owner || '';
    const entry = new PageEntry(route, this, route.isPublic ? '' : owner);
    this.entries.splice(index, 0, entry);
    setTimeout(() => this.settle(entry), TRANSITION);
    return entry;
  }

  private settle(entry: PageEntry): void {
    entry.isSettled = true;
  }

  private drop(entry: PageEntry): void {
    // Also where nobody sees it leave: its late answers ask.
    entry.isClosing = true;
    if (this.entries.remove(entry)) entry.markClosed();
  }
}

export const pageStack = new PageStack();
closeWithOwners(pageStack);

const PAGE = { isOpaque: true, barrier: '', isDismissible: false };

type Content<P> = ComponentType<P> & { isPublic?: boolean };

function contentOf<P extends object>(content: Content<P>, props: P) {
  return { element: createElement(content, props), isPublic: content.isPublic ?? false };
}

/** Slides in from the right: the usual way to open a page. */
export function CustomRoute<P extends object>(page: ComponentType<P>, props: P): Route {
  return { ...PAGE, ...contentOf(page, props), transition: 'right' };
}

/** Grows from the centre: galleries and full-screen videos. */
export function CustomScaleRoute<P extends object>(page: ComponentType<P>, props: P): Route {
  return { ...PAGE, ...contentOf(page, props), transition: 'grow' };
}

export function CustomDownToTopRoute<P extends object>(page: ComponentType<P>, props: P): Route {
  return { ...PAGE, ...contentOf(page, props), transition: 'up' };
}

/** A transparent popup over the page below; its content closes it. */
export function PopRoute<P extends object>(popup: ComponentType<P>, props: P): Route {
  return {
    ...contentOf(popup, props),
    transition: 'none',
    isOpaque: false,
    barrier: 'transparent',
    isDismissible: true,
  };
}

const BARRIER = 'rgb(0 0 0 / 54%)';
const LIGHT_BARRIER = 'rgb(0 0 0 / 19%)';

/** Opens a sheet from the bottom edge; a tap beside it closes it. */
export function showSheet<P extends object>(sheet: ComponentType<P>, props: P, barrier = BARRIER): PageEntry {
  return pageStack.push({ ...PopRoute(sheet, props), transition: 'sheet', barrier });
}

/** A sheet over something that one goes on watching, which stays bright. */
export function showLightSheet<P extends object>(sheet: ComponentType<P>, props: P): PageEntry {
  return showSheet(sheet, props, LIGHT_BARRIER);
}

/** Opens a drawer from the right edge, as wide as its content; a tap beside it closes it. */
export function showDrawer<P extends object>(drawer: ComponentType<P>, props: P): PageEntry {
  return pageStack.push({ ...PopRoute(drawer, props), transition: 'right' });
}

/** Opens a dialog in the middle of the screen; a tap beside it closes it. */
export function showDialog<P extends object>(dialog: ComponentType<P>, props: P): PageEntry {
  return pageStack.push(DialogRoute(dialog, props, BARRIER));
}

function DialogRoute<P extends object>(dialog: ComponentType<P>, props: P, barrier: string): Route {
  return { ...PopRoute(dialog, props), transition: 'dialog', barrier };
}

/** Dialogs that a tap beside them doesn't close. */
export const FunctionUtil = {
  popDialog<P extends object>(dialog: ComponentType<P>, props: P): PageEntry {
    return pageStack.push({ ...DialogRoute(dialog, props, BARRIER), isDismissible: false });
  },
  popDialog2<P extends object>(dialog: ComponentType<P>, props: P): PageEntry {
    return pageStack.push({ ...DialogRoute(dialog, props, LIGHT_BARRIER), isDismissible: false });
  },
};
