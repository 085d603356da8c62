// A slow phone handles a tap long after the finger was there, and the world goes on meanwhile. A tap must not reach what
// lies below something that has closed since, nor, as the second one of a double tap, into what the first one opened,
// nor what has moved under the finger: it is meant for the control on which its finger came down.
import { pageStack } from './page_stack';

/** So far from each other are the taps of a double tap at most, and a click from its touch. */
const NEAR = 30;
/** So long (ms) after the first finger of a double tap comes the second, where the fingers are slow. */
const SLOW = 700;
/** More fingers aren't on their way at once, however busy the phone is. */
const TOUCHES = 5;

type Stack = Pick<typeof pageStack, 'top' | 'wasLeavingAt'>;

export function refuseLateTaps(stack: Stack = pageStack): void {
  /** The newest first. A busy phone may hear of the next finger before it hears of this one's click. */
  let touches: PointerEvent[] = [];
  let latest: PointerEvent | undefined;
  let meant: Stack['top'];
  const note = (touch: PointerEvent) => {
    touches = [touch, ...touches].slice(0, TOUCHES);
  };
  const weigh = (click: MouseEvent) => {
    if (!click.isTrusted) return;
    const touch = touchOf(click, touches);
    const isSecond = touch && latest && meant !== stack.top && isDoubleTap(latest, touch, stack.top);
    if (!isSecond) meant = stack.top;
    latest = touch;
    const isLate = isSecond || stack.wasLeavingAt((touch ?? click).timeStamp);
    // A mouse that is moved away before it lets go means to press nothing.
    const touched = touch?.pointerType === 'touch' ? controlAt(touch.target) : null;
    const hasMoved = touched && controlAt(click.target) !== touched;
    if (!isLate && !hasMoved) return;
    click.preventDefault();
    click.stopImmediatePropagation();
    if (!isLate && touched?.closest('[data-top]')) touched.click();
  };
  window.addEventListener('pointerdown', note, { capture: true, passive: true });
  window.addEventListener('click', weigh, { capture: true });
}

function controlAt(target: EventTarget | null): HTMLElement | null {
  return target instanceof Element ? target.closest<HTMLElement>('button, a, [role=button]') : null;
}

/** Not every browser tells which finger has clicked. Keys click too, without one. */
function touchOf(click: MouseEvent, touches: readonly PointerEvent[]): PointerEvent | undefined {
  if (click.detail === 0) return undefined;
  const id = click instanceof PointerEvent ? click.pointerId : undefined;
  const near = touches.filter((touch) => isNear(touch, click));
  return (
    near.find(({ pointerId }) => pointerId === id) ??
    near.find(({ target }) => controlAt(target) === controlAt(click.target)) ??
    near[0]
  );
}

/** Who goes on tapping for longer than that means what has come up there. */
function isDoubleTap(first: PointerEvent, second: PointerEvent, opened: Stack['top']): boolean {
  const start = Math.min(first.timeStamp, opened?.cameAt ?? 0);
  return second.timeStamp < start + SLOW && isNear(first, second);
}

const isNear = (one: MouseEvent, other: MouseEvent) =>
  Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY) < NEAR;
