// What the backend tells the host itself: kept, and read anew behind those who ask for it, at its own pace.

const FRESH = 30_000;
/** Somebody asks for what has only just come up, as when the backend's servers move. */
const FRESH_FOR_UNKNOWN = 3_000;

export class Reading<Value> {
  /** Has succeeded once. */
  isDone = false;
  private readAt = -Infinity;
  private underWay: Promise<void> | undefined;

  constructor(
    private readonly read: () => Promise<Value>,
    /** What was read last stays good while the backend is away. */
    public value: Value,
    private readonly now: () => number,
  ) {}

  async tell(isKnown: () => boolean) {
    const age = this.now() - this.readAt;
    if (age >= (isKnown() ? FRESH : FRESH_FOR_UNKNOWN)) this.underWay ??= this.readAnew();
    // Known ones don't wait.
    if (!isKnown()) await this.underWay;
    return isKnown();
  }

  private async readAnew() {
    try {
      this.value = await this.read();
      this.isDone = true;
    } catch {
      // What is known stays so.
    }
    // A backend that has told nothing yet may only just be starting, and its first phone is there at once.
    if (this.isDone) this.readAt = this.now();
    this.underWay = undefined;
  }
}
