// A slow phone handles a tap long after the finger was there, and the world goes on meanwhile. A tap must not reach what
// lies below something that has closed since, nor, as the second one of a double tap, into what the first one opened,
// nor what has moved under the finger: it is meant for the control on which the finger came down.
import { TRANSITION, pageStack } from './page_stack';

/** So far apart are the taps of a double tap at most. */
const NEAR = 30;

type Stack = Pick<typeof pageStack, 'top' | 'wasLeavingAt'>;

export function refuseLateTaps(stack: Stack = pageStack): void {
  let latest: MouseEvent | undefined;
  let meant: Stack['top'];
  let touched: HTMLElement | null = null;
  const touch = ({ target, pointerType }: PointerEvent) => {
    // A mouse that is moved away before it lets go means to press nothing.
    touched = pointerType === 'touch' ? controlAt(target) : null;
  };
  const weigh = (event: MouseEvent) => {
    if (!event.isTrusted) return;
    if (!latest || !isDoubleTap(latest, event)) meant = stack.top;
    latest = event;
    const isLate = meant !== stack.top || stack.wasLeavingAt(event.timeStamp);
    const hasMoved = touched && hasPlace(event) && controlAt(event.target) !== touched;
    if (!isLate && !hasMoved) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (!isLate && touched?.closest('[data-top]')) touched.click();
  };
  window.addEventListener('pointerdown', touch, { capture: true, passive: true });
  window.addEventListener('click', weigh, { capture: true });
}

function controlAt(target: EventTarget | null): HTMLElement | null {
  return target instanceof Element ? target.closest<HTMLElement>('button, a, [role=button]') : null;
}

/** Keys click too, but nowhere. */
const hasPlace = (event: MouseEvent) => event.detail > 0;

function isDoubleTap(first: MouseEvent, second: MouseEvent): boolean {
  return (
    hasPlace(second) &&
    second.timeStamp - first.timeStamp < TRANSITION &&
    Math.hypot(second.clientX - first.clientX, second.clientY - first.clientY) < NEAR
  );
}
