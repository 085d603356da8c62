// Whether anybody can see the app: in the background it should neither play nor poll.
export function isAppHidden(): boolean {
  return typeof document !== 'undefined' && document.visibilityState === 'hidden';
}
