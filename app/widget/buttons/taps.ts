// Tells a tap from a double tap: a single one counts once no second has followed.
import type { MouseEvent } from 'react';
import { Lifetime } from '../../eventbus/lifetime';

const DOUBLE_TAP = 300;

const CONTROL = ':is(button, a, [role=slider])';

/** Not on a control, but on the picture under them. */
export function isBesideControls({ target }: MouseEvent): boolean {
  return target instanceof Element && !target.closest(CONTROL);
}

/** Only for a mouse: what was tapped last stays marked so. */
export const isMouseOnControl = (picture: Element) => picture.querySelector(`${CONTROL}:hover`) !== null;

/** A double tap on what is on or off means one change: the second tap would only take the first one back. */
export function keepSwitchesCalm(): void {
  let latest: Element | null = null;
  let latestAt = 0;
  const weigh = (event: Event) => {
    const touched = event.target instanceof Element && event.target.closest('[aria-pressed], [role=switch]');
    const isRepeated = touched && touched === latest && event.timeStamp - latestAt < DOUBLE_TAP;
    latest = touched || null;
    latestAt = event.timeStamp;
    if (isRepeated) event.stopPropagation();
  };
  document.addEventListener('click', weigh, { capture: true });
}

/** A key that is held down repeats itself: Enter would press its button thirty times a second, and give as many gifts. */
export function pressKeysOnce(): void {
  const refuse = (event: KeyboardEvent) => {
    if (!event.repeat || event.key !== 'Enter') return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  window.addEventListener('keydown', refuse, { capture: true });
}

export class Taps {
  private readonly life = new Lifetime();
  private forget: (() => void) | null = null;

  constructor(
    private readonly once: () => void,
    private readonly twice: () => void,
  ) {}

  tap = (): void => {
    if (this.forget) {
      this.forget();
      this.forget = null;
      this.twice();
      return;
    }
    this.forget = this.life.after(DOUBLE_TAP, () => {
      this.forget = null;
      this.once();
    });
  };

  dispose(): void {
    this.life.end();
    this.forget = null;
  }
}

/** The click that follows a drag was not meant for what lies under the mouse. */
export function swallowClick(): void {
  const swallow = (event: Event) => event.stopPropagation();
  window.addEventListener('click', swallow, { capture: true, once: true });
  setTimeout(() => window.removeEventListener('click', swallow, { capture: true }));
}
