// Tells MobX of changes to plain data that may come by the thousand a second: now and then, of all together.
import { createAtom } from 'mobx';
import type { Lifetime } from '../../utils/lifetime';

const REDRAWN_EVERY = 250;

export class PacedChange {
  private readonly atom = createAtom('PacedChange');
  private isResting = false;
  private isStale = false;

  constructor(private readonly life: Lifetime) {}

  /** To be called wherever the data is read. */
  observed(): void {
    this.atom.reportObserved();
  }

  now(): void {
    this.isStale = false;
    this.atom.reportChanged();
  }

  soon(): void {
    this.isStale = true;
    if (this.isResting) return;
    this.isResting = true;
    this.now();
    this.life.after(REDRAWN_EVERY, () => {
      this.isResting = false;
      if (this.isStale) this.soon();
    });
  }
}
