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

/** Whoever comes when all are busy waits, and so does who has a turn already. They go round among the users. */
export class Turns {
  readonly #waiting: { user: string; begin: () => void }[] = [];
  readonly #working = new Set<string>();

  constructor(private free: number) {}

  async take<T>(user: string, work: () => Promise<T>): Promise<T> {
    await new Promise<void>((begin) => {
      this.#waiting.push({ user, begin });
      this.#callNext();
    });
    try {
      return await work();
    } finally {
      this.free += 1;
      this.#working.delete(user);
      this.#waiting.sort((one, other) => Number(one.user === user) - Number(other.user === user));
      this.#callNext();
    }
  }

  #callNext() {
    const next = this.#waiting.findIndex(({ user }) => !this.#working.has(user));
    if (this.free === 0 || next === -1) return;
    const [{ user, begin }] = this.#waiting.splice(next, 1);
    this.free -= 1;
    this.#working.add(user);
    begin();
  }
}
