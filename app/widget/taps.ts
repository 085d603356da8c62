// Tells a tap from a double tap: a single one counts once no second has followed.
import type { MouseEvent } from 'react';
import { Lifetime } from '../eventbus/lifetime';

const DOUBLE_TAP = 300;

/** Not on a control, but on the picture under them. */
export function isBesideControls({ target }: MouseEvent): boolean {
  return target instanceof Element && !target.closest('button, a, [role=slider]');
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
