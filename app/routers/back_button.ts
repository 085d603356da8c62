// The phone's Back button. The browser's history only feeds it: one spare entry lies on top,
// Back takes it away, the page stack acts, and the spare entry is laid again.
import { when } from 'mobx';
import { pageStack } from './page_stack';

const SPARE = 'spare';
/** A second press within this time leaves the app. */
const BACK_AGAIN_WITHIN = 2000;

let endWaiting = () => {};

export function listenForBack(): void {
  if (history.state !== SPARE) laySpare();
  window.addEventListener('popstate', ({ state }) => {
    endWaiting();
    // The browser's Forward, to the entry that was just left.
    if (state === SPARE) return;
    if (pageStack.back()) laySpare();
    else letNextThrough();
  });
  window.addEventListener('keydown', (event) => {
    // While Chinese is typed, Escape only takes back the letters of a word.
    if (event.key === 'Escape' && !event.isComposing && pageStack.entries.length > 1) pageStack.back();
  });
}

function laySpare(): void {
  history.pushState(SPARE, '');
}

/**
 * Without a spare entry the next press is the browser's own. Only so it leaves an installed app, whose history
 * begins here. The entry comes back when the user stays.
 */
function letNextThrough(): void {
  const { top } = pageStack;
  const stay = () => {
    endWaiting();
    laySpare();
  };
  const timer = setTimeout(stay, BACK_AGAIN_WITHIN);
  const stopWatching = when(() => pageStack.top !== top, stay);
  endWaiting = () => {
    clearTimeout(timer);
    stopWatching();
  };
}
