// Keeps a growing list at its end while the reader is near it, and leaves readers of older lines alone.
import type { VListHandle } from 'virtua';

const AT_END = 5;
/** A longer way is a jump. */
const GLIDE = 200;
/** Frames that the way to the end may take; sizes of lines never drawn are only guessed. */
const LONGEST_GLIDE = 30;

export class ChatScroller {
  list: VListHandle | null = null;
  private isBottom = true;
  private isAtEnd = true;
  private frame = 0;
  private framesLeft = 0;

  /** `near`: so far from the end the reader still follows. */
  constructor(private readonly near = GLIDE) {}

  /** The reader, or the list itself, has scrolled. */
  scrolled(): void {
    // On its own way to the end the list may be far from it.
    if (this.frame !== 0) return;
    const distance = this.distance();
    this.isBottom = distance < this.near;
    this.isAtEnd = distance < AT_END;
  }

  /** The reader takes the list into the hand. */
  held = (): void => {
    this.stop();
  };

  /** The list or the view of it has changed its size. */
  follow = (): void => {
    // A view that grows, as when the keyboard goes, is scrolled to the end before its new size is known.
    if (this.distance() < 1) this.isBottom = this.isAtEnd = true;
    if (!this.isBottom) return;
    this.framesLeft = LONGEST_GLIDE;
    if (this.frame === 0) this.glide();
  };

  /** Lines, or the room for them, have changed their size. Who has just begun to scroll isn't dragged back. */
  resized = (): void => {
    if (this.isAtEnd || this.distance() < 1) this.follow();
  };

  /** Wherever the reader is. */
  toEnd = (): void => {
    this.isBottom = true;
    this.follow();
  };

  stop(): void {
    cancelAnimationFrame(this.frame);
    this.frame = 0;
  }

  private distance(): number {
    if (!this.list) return 0;
    return this.list.scrollSize - this.list.viewportSize - this.list.scrollOffset;
  }

  private glide = (): void => {
    const distance = this.distance();
    if (!this.list || distance < 1 || this.framesLeft-- <= 0) {
      this.frame = 0;
      return;
    }
    // A few new lines glide in, in about a tenth of a second; a flood of them jumps.
    this.list.scrollBy(distance > GLIDE || distance < 3 ? distance : Math.ceil(distance * 0.4));
    this.frame = requestAnimationFrame(this.glide);
  };
}
