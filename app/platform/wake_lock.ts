// Keeps the screen on while anybody wants it: a page that gives up its wish doesn't end another's.
import { reaction } from 'mobx';

let wishes = 0;
let lock: Promise<WakeLockSentinel | null> | null = null;

/** Returns what ends this wish, once. */
export function keepAwake(): () => void {
  wishes += 1;
  if (wishes === 1) {
    document.addEventListener('visibilitychange', takeAgain);
    take();
  }
  let isOver = false;
  return () => {
    if (isOver) return;
    isOver = true;
    wishes -= 1;
    if (wishes > 0) return;
    document.removeEventListener('visibilitychange', takeAgain);
    void lock?.then((held) => held?.release());
    lock = null;
  };
}

/** Only while there is something to watch. Returns what ends it. */
export function keepAwakeWhile(isWatched: () => boolean): () => void {
  let end = () => {};
  const change = (isOn: boolean) => {
    end();
    if (isOn) end = keepAwake();
  };
  const stop = reaction(isWatched, change, { fireImmediately: true });
  return () => {
    stop();
    end();
  };
}

/** The browser drops the lock whenever the app goes out of sight. */
function takeAgain(): void {
  if (document.visibilityState === 'visible') take();
}

function take(): void {
  // Refused with a low battery, and missing on plain http: the screen then sleeps as usual.
  lock = 'wakeLock' in navigator ? navigator.wakeLock.request('screen').catch(() => null) : null;
}
