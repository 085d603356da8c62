// What the backend tells the host itself: kept, and read anew behind those who ask for it, at its own pace.

const FRESH = 30_000;
/** After a failure. */
const RETRY = 3_000;

export class Reading<Value> {
  /** Has succeeded once. */
  isDone = false;
  private readAgainAt = -Infinity;
  private underWay: Promise<void> | undefined;

  constructor(
    private readonly read: () => Promise<Value>,
    /** What was read last stays good while the backend is away. */
    public value: Value,
    private readonly now: () => number,
  ) {}

  async tell(isKnown: () => boolean) {
    if (this.now() >= this.readAgainAt) this.underWay ??= this.readAnew();
    // Known ones don't wait, and unknown ones don't hasten the next reading.
    if (!isKnown()) await this.underWay;
    return isKnown();
  }

  private async readAnew() {
    let pause = FRESH;
    try {
      this.value = await this.read();
      this.isDone = true;
    } catch {
      // A backend that has told nothing yet may only just be starting, and its first phone is there at once.
      pause = this.isDone ? RETRY : 0;
    }
    this.readAgainAt = this.now() + pause;
    this.underWay = undefined;
  }
}
