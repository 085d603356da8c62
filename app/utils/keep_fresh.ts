// What the user sees of something that moves by itself is never older than ten seconds; what nobody sees is left alone.
import { reaction } from 'mobx';

const INTERVAL = 10_000;

/** From a first load on, which is the caller's. Returns what ends it. */
export function keepFresh(isInSight: () => boolean, load: () => Promise<unknown>): () => void {
  let askedAt = Date.now();
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isLoading = false;

  function wait(): void {
    clearTimeout(timer);
    timer = undefined;
    if (!isLoading && isInSight()) timer = setTimeout(run, Math.max(0, askedAt + INTERVAL - Date.now()));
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
