// A slow phone handles a tap long after the finger was there. What it was meant for may have closed since, and then
// it must not reach what lies below. Nor must the second tap of a double tap reach into what the first one opened.
import { TRANSITION, pageStack } from './page_stack';

/** So far apart are the taps of a double tap at most. */
const NEAR = 30;

type Stack = Pick<typeof pageStack, 'top' | 'wasLeavingAt'>;

export function refuseLateTaps(stack: Stack = pageStack): void {
  let latest: MouseEvent | undefined;
  let meant: Stack['top'];
  const weigh = (event: MouseEvent) => {
    if (!event.isTrusted) return;
    if (!latest || !isDoubleTap(latest, event)) meant = stack.top;
    latest = event;
    if (meant === stack.top && !stack.wasLeavingAt(event.timeStamp)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  window.addEventListener('click', weigh, { capture: true });
}

/** Keys click too, but nowhere. */
function isDoubleTap(first: MouseEvent, second: MouseEvent): boolean {
  return (
    second.detail > 0 &&
    second.timeStamp - first.timeStamp < TRANSITION &&
    Math.hypot(second.clientX - first.clientX, second.clientY - first.clientY) < NEAR
  );
}
