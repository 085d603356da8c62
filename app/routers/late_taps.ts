// A slow phone handles a tap long after the finger was there, and the world goes on meanwhile. A tap must not reach what
// lies below something that has closed since, what has moved under the finger, or, as the second one of a double tap,
// what the first one has opened: it is meant for the control on which its finger came down.
import { TRANSITION, pageStack } from './page_stack';

/** So far (px) the two taps of a double tap are from each other at most, and a click is from its touch. */
const NEAR = 20;
/** As `NEAR`, for two taps on the same button. */
const NEAR_ON_BUTTON = 40;
/** So long (ms) after the first finger of a double tap comes the second, where the fingers are slow. */
const SLOW_DOUBLE_TAP = 700;
/** More fingers aren't on their way at once, however busy the phone is. */
const TOUCHES = 5;

type Stack = Pick<typeof pageStack, 'top' | 'wasLeavingAt'>;

interface Tap {
  touch: PointerEvent;
  /** Where the button was, which may be gone when the second tap comes. */
  button: DOMRect | undefined;
}

export function refuseLateTaps(stack: Stack = pageStack): void {
  /** Those that may still click, the newest first: a busy phone may hear of the next finger before that. */
  let touches: PointerEvent[] = [];
  let first: Tap | undefined;
  const note = (touch: PointerEvent) => {
    touches = [touch, ...touches].slice(0, TOUCHES);
  };
  /** Of a double tap whose first one has brought up or closed something there. */
  const isSecond = (touch: PointerEvent, click: MouseEvent) => {
    const before = first && isAgain(first, touch) ? first.touch : undefined;
    if (before && wasUnseen(stack.top, before, touch)) return true;
    first = { touch, button: controlAt(touch.target)?.getBoundingClientRect() };
    // Who goes back twice means both.
    return before !== undefined && !isSameAgain(before, click) && stack.wasLeavingAt(touch.timeStamp);
  };
  const weigh = (click: MouseEvent) => {
    if (!click.isTrusted) return;
    const touch = touchOf(click, touches);
    if (touch) touches = touches.slice(0, touches.indexOf(touch));
    const isLate = (touch && isSecond(touch, click)) || stack.wasLeavingAt(click.timeStamp);
    // A mouse that is moved away before it lets go means to press nothing.
    const touched = touch?.pointerType === 'touch' ? controlAt(touch.target) : null;
    const hasMoved = touched && controlAt(click.target) !== touched;
    if (!isLate && !hasMoved) return;
    click.preventDefault();
    click.stopImmediatePropagation();
    if (!isLate && touched?.closest('[data-top]')) touched.click();
  };
  /** A finger that scrolls or swipes won't click. */
  const forgetSwipe = (end: PointerEvent) => {
    const mayClick = (touch: PointerEvent) => end.type === 'pointerup' && isNear(touch, end);
    touches = touches.filter((touch) => touch.pointerId !== end.pointerId || mayClick(touch));
  };
  window.addEventListener('pointerdown', note, { capture: true, passive: true });
  for (const end of ['pointerup', 'pointercancel'] as const)
    window.addEventListener(end, forgetSwipe, { capture: true, passive: true });
  window.addEventListener('click', weigh, { capture: true });
  // Who has typed since knows what came up.
  window.addEventListener('input', () => (first = undefined), { capture: true });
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
    near.findLast(({ target }) => controlAt(target) === controlAt(click.target)) ??
    near[0]
  );
}

function isAgain({ touch, button }: Tap, second: PointerEvent): boolean {
  if (isNear(touch, second)) return true;
  if (!button || !isNear(touch, second, NEAR_ON_BUTTON)) return false;
  const { clientX: x, clientY: y } = second;
  return x > button.left && x < button.right && y > button.top && y < button.bottom;
}

function isSameAgain(...taps: [MouseEvent, MouseEvent]): boolean {
  const [first, second] = taps.map(({ target }) => controlAt(target)?.getAttribute('aria-label'));
  return Boolean(first) && first === second;
}

/** It came up between the two taps of a double tap, or so short before the second that nobody could mean it. */
function wasUnseen(opened: Stack['top'], first: PointerEvent, second: PointerEvent): boolean {
  const cameAt = opened?.cameAt ?? 0;
  const seenAt = Math.max(first.timeStamp + SLOW_DOUBLE_TAP, cameAt + TRANSITION);
  return first.timeStamp < cameAt && second.timeStamp < seenAt;
}

const isNear = (one: MouseEvent, other: MouseEvent, most = NEAR) =>
  Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY) < most;
