// Tells one push of a wheel from the next: a touchpad glides on for a second after each, and may be pushed again meanwhile.

/** Fingers that only rest on a touchpad move that much (px). */
const TREMOR = 3;
/** With so much time (ms) between them, two moves belong to two pushes. */
const REST = 200;
/** So long the fingers push; from then on a glide only becomes slower. */
const PUSH = 400;

export class WheelPushes {
  private beganAt = -Infinity;
  private lastAt = -Infinity;
  private slowest = 0;

  isNew(move: number, now: number): boolean {
    const speed = Math.abs(move);
    if (speed <= TREMOR) return false;
    const isGliding = now - this.beganAt > PUSH;
    const isBack = move * this.slowest < 0;
    // Busy browsers tell of two moves as one.
    const isFaster = speed > 2 * Math.abs(this.slowest) + 10;
    const isNew = now - this.lastAt > REST || (isGliding && (isBack || isFaster));
    if (isNew) this.beganAt = now;
    if (isNew || !isGliding || speed < Math.abs(this.slowest)) this.slowest = move;
    this.lastAt = now;
    return isNew;
  }
}
