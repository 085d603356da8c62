// What a finger does with a bubble: a tap, and two taps or a long press for its menu.
import { type MouseEvent, type PointerEvent, useEffect, useRef, useState } from 'react';
import { Taps } from '../../../widget/taps';

const LONG_PRESS = 450;
/** A finger that moved further scrolls. */
const DRAG = 10;

interface Presses {
  onTap?: () => void;
  /** Gets the bubble. */
  onMenu: (bubble: Element) => void;
}

export function usePresses(presses: Presses) {
  const latest = useRef({ ...presses, bubble: null as Element | null });
  useEffect(() => {
    Object.assign(latest.current, presses);
  });
  const press = useRef({ timer: 0, x: 0, y: 0, wasLong: false });
  const openMenu = () => {
    const { bubble, onMenu } = latest.current;
    if (bubble) onMenu(bubble);
  };
  const [taps] = useState(() => new Taps(() => latest.current.onTap?.(), openMenu));
  const stop = () => clearTimeout(press.current.timer);
  useEffect(
    () => () => {
      stop();
      taps.dispose();
    },
    [taps],
  );
  return {
    onPointerDown(event: PointerEvent) {
      const bubble = event.currentTarget;
      latest.current.bubble = bubble;
      stop();
      const timer = window.setTimeout(() => {
        press.current.wasLong = true;
        liftUnnoticed(bubble);
        openMenu();
      }, LONG_PRESS);
      press.current = { timer, x: event.clientX, y: event.clientY, wasLong: false };
    },
    onPointerMove(event: PointerEvent) {
      const { x, y } = press.current;
      if (Math.hypot(event.clientX - x, event.clientY - y) > DRAG) stop();
    },
    onPointerUp: stop,
    onPointerCancel: stop,
    /** Phones open a menu of their own after a long press; a mouse asks for it with its other button. */
    onContextMenu(event: MouseEvent) {
      event.preventDefault();
      stop();
      if (press.current.wasLong) return;
      press.current.wasLong = true;
      latest.current.bubble = event.currentTarget;
      openMenu();
    },
    onClick() {
      if (!press.current.wasLong) taps.tap();
    },
  };
}

/** The finger that lies on the element will tap on nothing when it leaves, whatever has come under it. */
export function liftUnnoticed(element: Element): void {
  const swallow = (event: Event) => event.cancelable && event.preventDefault();
  element.addEventListener('touchend', swallow, { once: true });
}
