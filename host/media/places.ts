// Limits how much goes on at once.
import { Refused } from '../refused';

/** Whoever finds no place is refused: 429 for a user who has all of theirs, 503 when nobody finds one. */
export class Places {
  readonly #taken = new Map<string, number>();
  #sum = 0;

  constructor(
    private readonly overall: number,
    private readonly each: number,
  ) {}

  /** Returns what gives the place back. */
  take(user: string): () => void {
    const own = this.#taken.get(user) ?? 0;
    if (own >= this.each) throw new Refused(429);
    if (this.#sum >= this.overall) throw new Refused(503);
    this.#sum += 1;
    this.#taken.set(user, own + 1);
    return () => {
      this.#sum -= 1;
      const left = (this.#taken.get(user) ?? 1) - 1;
      if (left) this.#taken.set(user, left);
      else this.#taken.delete(user);
    };
  }
}

/** Whoever comes when all are busy waits. */
export class Turns {
  readonly #waiting: (() => void)[] = [];

  constructor(private free: number) {}

  async take<T>(work: () => Promise<T>): Promise<T> {
    if (this.free > 0) this.free -= 1;
    else await new Promise<void>((resolve) => this.#waiting.push(resolve));
    try {
      return await work();
    } finally {
      const next = this.#waiting.shift();
      if (next) next();
      else this.free += 1;
    }
  }
}
