// Keeps a growing list at its end while the reader is near it, and leaves readers of older lines alone. What comes
// while a hand moves the list waits until it rests.
import type { VListHandle } from 'virtua';

const AT_END = 5;
/** A longer way is a jump. */
const GLIDE = 200;
/** Frames that the way to the end may take; sizes of lines never drawn are only guessed. */
const LONGEST_GLIDE = 30;
/** A list that was pushed moves on by itself: so long (ms) after its last movement it rests. */
const REST = 150;
/** A finger that lies still gives no sign, and the end of its touch may go unheard: after so long (ms) it has gone. */
const LONGEST_HOLD = 30_000;

export class ChatScroller {
  list: VListHandle | null = null;
  private isBottom = true;
  /** A list that has only grown since counts as well. */
  private isAtEnd = true;
  private offset = 0;
  /** Something came that the list would have followed. */
  private isBehind = false;
  private frame = 0;
  private framesLeft = 0;
  /** So long (ms) after the last sign of the hand that moves the list, this is free again; 0 while it is. */
  private patience = 0;
  private waiting: ReturnType<typeof setTimeout> | undefined;

  constructor(
    /** So far from the end the reader still follows. */
    private readonly near = GLIDE,
    /** What lies over the list points at one of its lines. */
    private readonly isPointedAt = () => false,
  ) {}

  /** Hears what the reader's hand does with the list. */
  readonly hand = {
    onPointerDown: () => this.hold(REST),
    onTouchStart: () => this.hold(LONGEST_HOLD),
    onTouchEnd: () => this.hold(REST),
    onTouchCancel: () => this.hold(REST),
    onWheel: () => this.hold(REST),
  };

  /** The reader, or the list itself, has scrolled. */
  scrolled(): void {
    const offset = this.list?.scrollOffset ?? 0;
    const isPulledBack = offset < this.offset;
    this.offset = offset;
    // On its own way to the end the list may be far from it.
    if (this.frame !== 0) return;
    if (this.patience > 0) this.hold(this.patience);
    this.isAtEnd = this.distance() < AT_END || (this.isAtEnd && !isPulledBack);
    this.isBottom = this.isNear();
  }

  /** The list or the view of it has changed its size. */
  follow = (): void => {
    // A view that grows, as when the keyboard goes, is scrolled to the end before its new size is known.
    if (this.distance() < 1) this.isBottom = this.isAtEnd = true;
    if (!this.isBottom) return;
    this.isBehind = this.patience > 0 || this.isPointedAt();
    if (this.isBehind) return;
    this.framesLeft = LONGEST_GLIDE;
    if (this.frame === 0) this.glide();
  };

  /** Lines, or the room for them, have changed their size. Who has just begun to scroll isn't dragged back. */
  resized = (): void => {
    if (this.isAtEnd || this.distance() < 1) this.follow();
  };

  /** Wherever the reader is, and whatever the hand does. */
  toEnd = (): void => {
    this.stop();
    this.isBottom = this.isAtEnd = true;
    this.follow();
  };

  /** Follows what had to wait. Who has pulled the list back may be far from its end by now. */
  catchUp = (): void => {
    if (!this.isBehind) return;
    this.isBehind = false;
    this.isBottom = this.isNear();
    this.follow();
  };

  stop(): void {
    cancelAnimationFrame(this.frame);
    this.frame = 0;
    clearTimeout(this.waiting);
    this.patience = 0;
  }

  private hold(patience: number): void {
    if (this.frame !== 0) this.isBehind = true;
    this.stop();
    this.patience = patience;
    this.waiting = setTimeout(this.rest, patience);
  }

  private rest = (): void => {
    this.patience = 0;
    this.catchUp();
  };

  private isNear(): boolean {
    return this.isAtEnd || this.distance() < this.near;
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
