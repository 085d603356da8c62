// Whether anybody can see the app: in the background it should neither play nor poll.
export function isAppHidden(): boolean {
  return typeof document !== 'undefined' && document.visibilityState === 'hidden';
}

/** The user has come back to the app. */
export function onAppReturn(handler: () => void): () => void {
  if (typeof document === 'undefined') return () => {};
  const tell = () => {
    if (!isAppHidden()) handler();
  };
  document.addEventListener('visibilitychange', tell);
  return () => document.removeEventListener('visibilitychange', tell);
}
