// Tells MobX of changes to plain data that may come by the thousand a second: now and then, of all together.
import { createAtom } from 'mobx';
import type { Lifetime } from '../../../eventbus/lifetime';

const REDRAWN_EVERY = 250;
/** So many a second can't be read anyway. Drawing them more seldom leaves the phone to the stream. */
const FLOOD = 200;
const FLOOD_REDRAWN_EVERY = 1000;

export class PacedChange {
  private readonly atom = createAtom('PacedChange');
  private isResting = false;
  /** Changes that haven't been told. */
  private waiting = 0;
  private rest = REDRAWN_EVERY;

  constructor(private readonly life: Lifetime) {}

  /** To be called wherever the data is read. */
  observed(): void {
    this.atom.reportObserved();
  }

  now(): void {
    this.waiting = 0;
    this.atom.reportChanged();
  }

  soon(): void {
    this.waiting += 1;
    if (!this.isResting) this.tell();
  }

  private tell(): void {
    this.isResting = true;
    const isFlood = this.waiting * 1000 > FLOOD * this.rest;
    this.rest = isFlood ? FLOOD_REDRAWN_EVERY : REDRAWN_EVERY;
    this.now();
    this.life.after(this.rest, () => {
      this.isResting = false;
      if (this.waiting > 0) this.tell();
    });
  }
}
