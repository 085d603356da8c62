// Controls that lie over a picture and go by themselves when nobody uses them.
import { makeAutoObservable } from 'mobx';
import type { PointerEvent } from 'react';
import { Lifetime } from '../../eventbus/lifetime';
import { isMouseOnControl } from '../buttons/taps';

export class Cover {
  showCover = false;
  readonly #life = new Lifetime();
  readonly #shownFor: number;
  /** The picture over which a mouse was last. */
  #underMouse: Element | null = null;

  constructor(shownFor: number) {
    this.#shownFor = shownFor;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  /** A tap beside the controls: shows or hides them. */
  hideCover(): void {
    this.showCover = this.#underMouse !== null || !this.showCover;
    this.delayHideCover();
  }

  /** A control was used: they stay for the full time again. */
  delayHideCover(): void {
    this.#life.end();
    if (this.showCover) this.#life.after(this.#shownFor, this.leave);
  }

  /** What a control does when it's tapped; they all stay for the full time again. */
  keeping(act: () => void): () => void {
    return () => {
      this.delayHideCover();
      act();
    };
  }

  /** A mouse brings them by moving, and they stay while it rests on one. */
  follow({ pointerType, currentTarget }: PointerEvent): void {
    this.#underMouse = pointerType === 'mouse' ? currentTarget : null;
    if (!this.#underMouse) return;
    this.showCover = true;
    this.delayHideCover();
  }

  private leave(): void {
    if (this.#underMouse && isMouseOnControl(this.#underMouse)) this.delayHideCover();
    else this.dispose();
  }

  /** Goes to an element around controls, which then stay while a finger is on it. A mouse lets go without leaving. */
  get touch() {
    return {
      onPointerDown: this.hold,
      onPointerUp: this.delayHideCover,
      onPointerLeave: this.delayHideCover,
      onPointerEnter: this.follow,
      onPointerMove: this.follow,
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
