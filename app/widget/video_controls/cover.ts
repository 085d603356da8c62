// Controls that lie over a picture and go by themselves when nobody uses them.
import { makeAutoObservable } from 'mobx';
import { Lifetime } from '../../eventbus/lifetime';

export class Cover {
  showCover = false;
  readonly #life = new Lifetime();
  readonly #shownFor: number;

  constructor(shownFor: number) {
    this.#shownFor = shownFor;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  /** A tap beside the controls: shows or hides them. */
  hideCover(): void {
    this.showCover = !this.showCover;
    this.delayHideCover();
  }

  /** A control was used: they stay for the full time again. */
  delayHideCover(): void {
    this.#life.end();
    if (this.showCover) this.#life.after(this.#shownFor, this.dispose);
  }

  /** What a control does when it's tapped; they all stay for the full time again. */
  keeping(act: () => void): () => void {
    return () => {
      this.delayHideCover();
      act();
    };
  }

  /** Goes to an element around controls, which then stay while a finger is on it. A mouse lets go without leaving. */
  get touch() {
    return {
      onPointerDown: this.hold,
      onPointerUp: this.delayHideCover,
      onPointerLeave: this.delayHideCover,
    };
  }

  /** A finger is on a control: none goes before it lets go and `delayHideCover` is called. */
  hold(): void {
    this.#life.end();
  }

  dispose(): void {
    this.#life.end();
    this.showCover = false;
  }
}
