// The phone's Back button. The browser's history only feeds it: one spare entry lies on top,
// Back takes it away, the page stack acts, and the spare entry is laid again.
import { pageStack } from './page_stack';

const SPARE = 'spare';

export function listenForBack(): void {
  if (history.state !== SPARE) history.pushState(SPARE, '');
  window.addEventListener('popstate', () => {
    if (pageStack.back()) history.pushState(SPARE, '');
    else history.back();
  });
  window.addEventListener('keydown', (event) => {
    if (event.key === 'Escape' && pageStack.entries.length > 1) pageStack.back();
  });
}
