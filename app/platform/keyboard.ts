// The phone's keyboard lies over the page, which keeps its height.

import { device } from './device';

export interface Keyboard {
  height: number;
  /** So much of the page's lower edge, which is less where the phone pushes the page up. */
  covers: number;
}

export const NO_KEYBOARD: Keyboard = { height: 0, covers: 0 };

/** Tells of the keyboard, now and at each change. */
export function watchKeyboard(tell: (keyboard: Keyboard) => void): () => void {
  const { visualViewport: sight } = window;
  if (!sight) return () => {};
  const measure = () => {
    const height = keyboardHeight();
    // An iPhone's `innerHeight` shrinks as one zooms in.
    const page = window.innerHeight * (device.isIOS ? sight.scale : 1);
    const covers = Math.max(0, Math.round(page - sight.height - sight.offsetTop));
    tell(height > 0 ? { height, covers } : NO_KEYBOARD);
  };
  measure();
  sight.addEventListener('resize', measure);
  sight.addEventListener('scroll', measure);
  return () => {
    sight.removeEventListener('resize', measure);
    sight.removeEventListener('scroll', measure);
  };
}

/**
 * How far a row that keeps clear of the home bar has to rise: less than the keyboard, which lies over that bar. Where the
 * phone has pushed the page up, the row even goes down, so that no gap is left.
 */
export const riseOver = ({ height, covers }: Keyboard, edge = 'bottom') =>
  `calc(${covers}px - min(${height}px, var(--safe-${edge})))`;

/** Sizes that are rounded differ by that much (px). */
const ROUNDED = 5;

/** Zooming changes width and height alike; a keyboard takes of the height alone. */
function keyboardHeight(): number {
  const { innerWidth, innerHeight, visualViewport: sight } = window;
  const height = sight ? Math.round(innerHeight - sight.height * (innerWidth / sight.width)) : 0;
  return height > ROUNDED ? height : 0;
}

export const isKeyboardOpen = () => keyboardHeight() > 0;

/** On some phones a field keeps the cursor after its keyboard was put away. Here both leave; returns what ends that. */
export function leaveFieldsWithKeyboard(): () => void {
  let wasOpen = false;
  return watchKeyboard(({ height }) => {
    const isOpen = height > 0;
    if (wasOpen && !isOpen) leaveField();
    wasOpen = isOpen;
  });
}

interface KeyPress {
  key: string;
  nativeEvent: KeyboardEvent;
}

interface Typing {
  currentTarget: HTMLInputElement;
  nativeEvent: Event;
}

/** While Chinese is typed, Enter only ends a word, and Escape takes its letters back. WebKit tells that by the code alone. */
export function isComposing(press: KeyboardEvent): boolean {
  return press.isComposing || press.keyCode === 229;
}

export function isEnter({ key, nativeEvent }: KeyPress): boolean {
  return key === 'Enter' && !isComposing(nativeEvent);
}

/** For fields whose Enter has nothing else to do. */
export function hideKeyboardOnEnter(press: KeyPress): void {
  if (isEnter(press)) hideKeyboard();
}

/** What brings up the keyboard when it has the focus. */
export function isTextField(target: EventTarget | null): boolean {
  return target instanceof Element && target.matches('input, textarea, [contenteditable]');
}

/** A laptop: Enter sends. What can be touched as well may be a tablet, but where Windows tells of a mouse. */
export const hasOwnKeys = () =>
  (navigator.maxTouchPoints === 0 || navigator.userAgent.includes('Windows')) &&
  (window.matchMedia?.('(hover: hover) and (pointer: fine)').matches ?? false);

/** Puts the phone's keyboard away; on a laptop one types on. */
export function leaveField(): void {
  if (!hasOwnKeys()) hideKeyboard();
}

/** For what stands around a text field: on a laptop, a click on it leaves the cursor there. */
export function keepCursor(press: Pick<MouseEvent, 'target' | 'preventDefault'>): void {
  if (hasOwnKeys() && !isTextField(press.target)) press.preventDefault();
}

export function hideKeyboard(): void {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}

/** For fields that are left once they are empty, unless one types on at once. On a laptop the cursor stays. */
export function hideKeyboardWhenEmpty({ currentTarget: field, nativeEvent }: Typing): void {
  if (hasOwnKeys()) return;
  const isEmpty = () => field.value.trim() === '';
  // WebKit takes a composed word's draft out before it writes the word, on a busy phone long before.
  const isDraft = nativeEvent instanceof InputEvent && nativeEvent.inputType === 'deleteCompositionText';
  if (isEmpty() && !isDraft) setTimeout(() => isEmpty() && field.blur(), 300);
}
