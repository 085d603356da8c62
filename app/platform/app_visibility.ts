// Whether anybody can see the app: in the background it should neither play nor poll.
import { createAtom } from 'mobx';

const visibility = createAtom(
  'visibility',
  () => document.addEventListener('visibilitychange', change),
  () => document.removeEventListener('visibilitychange', change),
);
const change = () => visibility.reportChanged();

export function isAppHidden(): boolean {
  if (typeof document === 'undefined') return false;
  visibility.reportObserved();
  return document.visibilityState === 'hidden';
}

let isFrozen = false;
globalThis.document?.addEventListener('freeze', () => (isFrozen = true));
globalThis.document?.addEventListener('resume', () => (isFrozen = false));

/** The browser has stopped this window and its workers: it still hears what others ask, and its workers nothing more. */
export const isAppFrozen = () => isFrozen;
