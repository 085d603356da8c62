// What the user sees of something that moves by itself is never older than ten seconds, or than its caller says; what
// nobody sees is left alone.
import { reaction } from 'mobx';

const INTERVAL = 10_000;

/** From a first load on, which is the caller's. Returns what ends it. */
export function keepFresh(
  isInSight: () => boolean,
  load: () => Promise<unknown>,
  interval = INTERVAL,
): () => void {
  let askedAt = Date.now();
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isLoading = false;

  function wait(): void {
    clearTimeout(timer);
    timer = undefined;
    if (isLoading || !isInSight()) return;
    // Who corrects a clock that is ahead may find `askedAt` still to come.
    const left = Math.min(askedAt + interval - Date.now(), interval);
    timer = setTimeout(run, Math.max(0, left));
  }

  async function run(): Promise<void> {
    askedAt = Date.now();
    isLoading = true;
    await load();
    isLoading = false;
    if (!hasEnded) wait();
  }

  let hasEnded = false;
  const stopWatching = reaction(isInSight, wait, { fireImmediately: true });
  return () => {
    hasEnded = true;
    stopWatching();
    clearTimeout(timer);
  };
}
