// Full screen on its side. Where the browser can neither fill the screen nor turn it, as on an iPhone, the whole
// app is drawn turned by a quarter (theme.css), and measures of the screen need the helpers below.

const root = document.documentElement;

/** The phone stands upright, and the app is drawn on its side. */
export function isTurned(): boolean {
  return root.dataset.landscape !== undefined && matchMedia('(orientation: portrait)').matches;
}

/** How far right a finger is, as the user sees the app. */
export function acrossOf({ clientX, clientY }: { clientX: number; clientY: number }): number {
  return isTurned() ? clientY : clientX;
}

/** Where in the width of an element a finger is: 0 at its left edge, 1 at its right. */
export function fractionOf(element: Element, finger: { clientX: number; clientY: number }): number {
  const { left, top, width, height } = element.getBoundingClientRect();
  return isTurned() ? (finger.clientY - top) / height : (finger.clientX - left) / width;
}

/** Until the answer is called. `onLeft`: the user has left full screen by the phone's own means. */
export function lieDown(onLeft: () => void): () => void {
  const ending = new AbortController();
  const { signal } = ending;
  root.dataset.landscape = '';
  const fill = async () => {
    await root.requestFullscreen({ navigationUI: 'hide' });
    if (signal.aborted) {
      await leaveFullScreen();
      return;
    }
    watchForExit(onLeft, signal);
    await turn();
  };
  // What the browser refuses, the turned drawing makes up for.
  fill().catch(() => {});
  return () => {
    if (signal.aborted) return;
    ending.abort();
    delete root.dataset.landscape;
    void leaveFullScreen();
  };
}

/** By then, what a tap has opened has the focus, also on a slow phone. */
const OPENS_WITHIN = 1500;

/**
 * Other windows and the browser's questions end full screen as well, but not what its user does there. They follow a
 * tap, and take the focus: some before full screen ends, others a moment later.
 */
function watchForExit(onLeft: () => void, signal: AbortSignal): void {
  let tappedAt = performance.now();
  let isAway = !document.hasFocus();
  addEventListener('click', () => (tappedAt = performance.now()), { signal, capture: true });
  addEventListener('blur', () => (isAway = true), { signal });
  const comeBack = () => {
    if (document.fullscreenElement) isAway = false;
  };
  addEventListener('focus', comeBack, { signal });
  const leave = () => {
    if (!isAway && !signal.aborted) onLeft();
  };
  const watch = () => {
    if (!document.fullscreenElement) setTimeout(leave, tappedAt + OPENS_WITHIN - performance.now());
  };
  document.addEventListener('fullscreenchange', watch, { signal });
}

/** TypeScript doesn't know it, since not every browser has it. */
type Turnable = ScreenOrientation & { lock(orientation: 'landscape'): Promise<void> };

async function turn(): Promise<void> {
  if ('lock' in screen.orientation) await (screen.orientation as Turnable).lock('landscape');
}

async function leaveFullScreen(): Promise<void> {
  if (document.fullscreenElement) await document.exitFullscreen().catch(() => {});
}

/** Of the app while the phone stands upright, however it is held now. */
export function uprightScreen(): { width: number; height: number } {
  const { innerWidth, innerHeight } = window;
  if (root.dataset.landscape === undefined) return { width: Math.min(innerWidth, 480), height: innerHeight };
  const [short, long] = [innerWidth, innerHeight].toSorted((a, b) => a - b) as [number, number];
  return { width: Math.min(short, 480), height: long };
}
