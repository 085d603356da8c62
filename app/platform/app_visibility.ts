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
