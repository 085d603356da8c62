// The phone's Back button. The browser's history only feeds it: there are as many entries as pages, sheets and
// dialogs lie on each other, each press takes one away, and the page stack acts.
//
// Browsers distrust entries that a page adds without being touched since the last Back: the next press would skip
// all of them and leave the app. So they are added in the tap that opens a page, and what is left over when a page is
// closed by other means stays for the next one.
import { reaction, when } from 'mobx';
import { hideKeyboard, isComposing, isTextField } from '../platform/keyboard';
import { pageStack } from './page_stack';

/** A second press within this time leaves the app. */
const BACK_AGAIN_WITHIN = 2000;

/** Presses that still reach the app. A page that was loaded again finds those of before. */
let presses = pressesIn(history.state);
let isTouched = false;
let isGoingDown = false;
let endWaiting = () => {};
let isWaiting = false;

export function listenForBack(): void {
  window.addEventListener('popstate', ({ state }) => {
    const before = presses;
    presses = pressesIn(state);
    isTouched = false;
    if (isGoingDown) {
      isGoingDown = false;
      // The user may have decided to stay in the meantime.
      supply();
    } else if (presses < before) {
      goBack();
    }
  });
  for (const touch of ['click', 'keydown']) {
    window.addEventListener(touch, takeTouch, { capture: true });
  }
  window.addEventListener('keydown', (event) => {
    if (event.key === 'Escape' && !isComposing(event)) escape();
  });
  reaction(() => pageStack.open.length, supply, { fireImmediately: true });
}

function escape(): void {
  const { top, open } = pageStack;
  if (isTextField(document.activeElement) && top?.route.isOpaque) {
    // Who writes on a page first ends that, unless the page has something of its own to close.
    if (!top.onBack?.()) hideKeyboard();
  } else if (open.length > 1) {
    pageStack.back();
  }
}

function pressesIn(state: unknown): number {
  return typeof state === 'number' ? state : 0;
}

function takeTouch(event: Event): void {
  if (event instanceof KeyboardEvent && event.key === 'Escape') return;
  isTouched = true;
  endWaiting();
  supply();
}

function supply(): void {
  // With none left there is nothing to lose.
  if (isWaiting || (!isTouched && presses > 0)) return;
  while (presses < pageStack.open.length) history.pushState(++presses, '');
}

function goBack(): void {
  if (pageStack.back()) supply();
  else letNextThrough();
}

/**
 * Without an entry the next press is the browser's own. Only so it leaves an installed app, whose history
 * begins here. The entry comes back when the user stays.
 */
function letNextThrough(): void {
  if (presses > 0) {
    isGoingDown = true;
    history.go(-presses);
  }
  isWaiting = true;
  const { top } = pageStack;
  const stay = () => {
    endWaiting();
    supply();
  };
  const timer = setTimeout(stay, BACK_AGAIN_WITHIN);
  const stopWatching = when(() => pageStack.top !== top, stay);
  endWaiting = () => {
    isWaiting = false;
    clearTimeout(timer);
    stopWatching();
  };
}
