// What fingers do by themselves, done by a laptop's mouse, wheel and keys: rows that lie side by side follow the mouse,
// and wheel and keys scroll what one looks at, wherever the pointer is and whatever was clicked last.
import { isTextField } from '../../platform/keyboard';
import { swallowClick } from '../buttons/taps';
import { scrolls } from './swipe';
import { WheelPushes } from './wheel_pushes';

export function listenToLaptop(): void {
  window.addEventListener('pointerdown', pullRow);
  window.addEventListener('wheel', turnWheel, { passive: true });
  window.addEventListener('keydown', pressKey);
}

function scrollerAround(target: EventTarget | null, axis: 'x' | 'y'): Element | null {
  let element = target instanceof Element ? target : null;
  while (element && !scrolls(element, axis)) element = element.parentElement;
  return element;
}

/** A mouse that moved less has clicked. */
const SLOP = 5;
/** A page of gifts isn't turned by a hand that only shakes. */
const SLOP_ON_PAGES = 30;

function pullRow({ pointerType, button, target, clientX: from }: PointerEvent): void {
  const row = pointerType === 'mouse' && button === 0 ? scrollerAround(target, 'x') : null;
  if (!row || isTextField(row)) return;
  const start = row.scrollLeft;
  let isPulled = false;
  const life = new AbortController();
  const move = ({ clientX, buttons }: PointerEvent) => {
    const way = from - clientX;
    // It may have been let go outside the window.
    if (buttons === 0) return life.abort();
    if (!isPulled && Math.abs(way) < (hasPages(row) ? SLOP_ON_PAGES : SLOP)) return;
    if (!hasPages(row)) row.scrollLeft = start + way;
    else if (!isPulled) turnPage(row, Math.sign(way));
    isPulled = true;
  };
  const leave = () => {
    life.abort();
    if (isPulled) swallowClick();
  };
  window.addEventListener('pointermove', move, { signal: life.signal });
  window.addEventListener('pointerup', leave, { signal: life.signal });
  // Firefox would carry the picture away instead.
  window.addEventListener('dragstart', (event) => event.preventDefault(), { signal: life.signal });
}

const hasPages = (row: Element) => getComputedStyle(row).scrollSnapType !== 'none';

function turnPage(row: Element, by: number): void {
  const page = Math.round(row.scrollLeft / row.clientWidth) + by;
  row.scrollTo({ left: page * row.clientWidth, behavior: 'smooth' });
}

function turnWheel(event: WheelEvent): void {
  const { target, deltaY, isTrusted } = event;
  if (!isUpright(event)) return;
  if (target === document.body || target === document.documentElement) {
    // Beside the app it does what it does over its middle.
    inMiddle(event.clientY)?.dispatchEvent(new WheelEvent('wheel', event));
    return;
  }
  const list = scrollerAround(target, 'y');
  if (list) {
    // The browser itself scrolls only for its own events.
    if (!isTrusted) list.scrollTop += deltaY;
    return;
  }
  const row = scrollerAround(target, 'x');
  if (!row) return;
  if (!hasPages(row)) row.scrollLeft += deltaY;
  else if (isNewPush(event)) turnPage(row, Math.sign(deltaY));
}

/** Neither sideways, nor to zoom. */
const isUpright = ({ deltaX, deltaY, ctrlKey, shiftKey }: WheelEvent) =>
  !ctrlKey && !shiftKey && Math.abs(deltaY) > Math.abs(deltaX);

const pushes = new WheelPushes();

/** Turns a page once by each push. */
export const isNewPush = (event: WheelEvent) =>
  isUpright(event) && pushes.isNew(event.deltaY, event.timeStamp);

const inMiddle = (y: number) => document.elementFromPoint(window.innerWidth / 2, y);
const listAt = (part: number) => scrollerAround(inMiddle(window.innerHeight * part), 'y');

const SCROLL_KEYS = ['ArrowUp', 'ArrowDown', 'PageUp', 'PageDown', 'Home', 'End', ' '];

/** Browsers scroll what was clicked last, which is the page below the one that the click has opened. */
function pressKey(event: KeyboardEvent): void {
  const { activeElement: focused } = document;
  if (event.defaultPrevented || !SCROLL_KEYS.includes(event.key) || isTextField(focused)) return;
  if (event.key === ' ' && focused?.matches('button, a, [role]')) return;
  const own = scrollerAround(focused, 'y');
  if (own?.closest('[data-top]')) return;
  // Sheets may begin below the middle.
  const list = listAt(0.5) ?? listAt(0.75);
  if (!(list instanceof HTMLElement)) return event.preventDefault();
  if (!list.hasAttribute('tabindex')) list.tabIndex = -1;
  list.focus({ preventScroll: true, focusVisible: false });
}
