// What a finger does with a bubble: a tap, and two taps or a long press for its menu.
import { type MouseEvent, type PointerEvent, useEffect, useState } from 'react';
import { Lifetime } from '../../../eventbus/lifetime';
import { Taps } from '../../../widget/buttons/taps';

export const LONG_PRESS = 450;
/** A finger that moved further scrolls. */
const DRAG = 10;

interface Reactions {
  onTap?: () => void;
  /** Gets the bubble. */
  onMenu: (bubble: Element) => void;
}

export function usePresses(reactions: Reactions) {
  const [presses] = useState(() => new Presses(reactions));
  useEffect(() => {
    presses.reactions = reactions;
  });
  useEffect(() => () => presses.dispose(), [presses]);
  return presses.handlers;
}

class Presses {
  readonly #wait = new Lifetime();
  readonly #taps = new Taps(
    () => this.reactions.onTap?.(),
    () => this.#openMenu(),
  );
  #bubble: Element | null = null;
  #from = { x: 0, y: 0 };
  #wasLong = false;

  constructor(public reactions: Reactions) {}

  readonly handlers = {
    onPointerDown: ({ currentTarget, clientX, clientY }: PointerEvent) => {
      this.#bubble = currentTarget;
      this.#from = { x: clientX, y: clientY };
      this.#wasLong = false;
      this.#wait.end();
      this.#wait.after(LONG_PRESS, () => {
        this.#wasLong = true;
        liftUnnoticed(currentTarget);
        this.#openMenu();
      });
    },
    onPointerMove: ({ clientX, clientY }: PointerEvent) => {
      if (Math.hypot(clientX - this.#from.x, clientY - this.#from.y) > DRAG) this.#wait.end();
    },
    onPointerUp: () => this.#wait.end(),
    onPointerCancel: () => this.#wait.end(),
    /** Phones open a menu of their own after a long press; a mouse asks for it with its other button. */
    onContextMenu: (event: MouseEvent) => {
      event.preventDefault();
      this.#wait.end();
      if (this.#wasLong) return;
      this.#wasLong = true;
      liftUnnoticed(event.currentTarget);
      this.#openMenu();
    },
    onClick: () => {
      if (!this.#wasLong) this.#taps.tap();
    },
  };

  dispose(): void {
    this.#wait.end();
    this.#taps.dispose();
  }

  #openMenu(): void {
    if (this.#bubble) this.reactions.onMenu(this.#bubble);
  }
}

/** The finger that lies on the element will tap on nothing when it leaves, whatever has come under it. */
export function liftUnnoticed(element: Element): void {
  const swallow = (event: Event) => event.cancelable && event.preventDefault();
  element.addEventListener('touchend', swallow, { once: true });
}
