// One record in the app for each match, video or comment, however many lists and pages show it.
//
//   export const videos = new SharedRecords<Video>(({ id }) => id);
//   load: (page) => videos.list(ask.get(url, { page }, rowsOf(Video))),
//
// An answer is merged into the record that is there; what it leaves out stays. Each field keeps its latest news,
// so that no older answer takes back a newer one.
import { compareStructural, observable, runInAction } from 'mobx';
import type { Answer } from '../http/ask';
import { leftOut } from '../model/codec';

interface Known<T extends object> {
  record: WeakRef<T>;
  /** When the latest news of each field was asked for. */
  asOf: Map<string, number>;
}

/** Counts requests and changes; a clock can stand still between two. */
let turn = 0;
const SWEPT_AT = 2000;

export class SharedRecords<T extends object> {
  readonly #known = new Map<string | number, Known<T>>();
  readonly #idOf: (record: T) => string | number | null;

  constructor(idOf: (record: T) => string | number | null) {
    this.#idOf = idOf;
  }

  /** Call it as the request leaves: its turn is taken here. */
  async list(request: Promise<Answer<T[]>>): Promise<Answer<T[]>> {
    const asOf = ++turn;
    const answer = await request;
    if (!answer.ok) return answer;
    return { ...answer, value: runInAction(() => answer.value.map((fresh) => this.take(fresh, asOf))) };
  }

  async one(request: Promise<Answer<T>>): Promise<Answer<T>> {
    const asOf = ++turn;
    const answer = await request;
    return answer.ok ? { ok: true, value: this.take(answer.value, asOf) } : answer;
  }

  /** The app's own record of it, for one that came another way. */
  take(fresh: T, asOf = ++turn): T {
    const id = this.#idOf(fresh);
    if (id === null) return observable(fresh);
    const told = Object.keys(fresh).filter((key) => !leftOut(fresh).has(key));
    const known = this.#known.get(id);
    const record = known?.record.deref();
    if (!known || !record) {
      const own = observable(fresh);
      this.#known.set(id, { record: new WeakRef(own), asOf: new Map(told.map((key) => [key, asOf])) });
      if (this.#known.size % SWEPT_AT === 0) this.#sweep();
      return own;
    }
    if (record === fresh) return record;
    const news = new Set(told.filter((key) => asOf > (known.asOf.get(key) ?? -1)));
    for (const key of news) known.asOf.set(key, asOf);
    // A list that says the same as before is another one all the same, which would have it drawn again.
    const changes = Object.entries(fresh).filter(
      ([key, value]) => news.has(key) && !compareStructural(Reflect.get(record, key), value),
    );
    runInAction(() => Object.assign(record, Object.fromEntries(changes)));
    return record;
  }

  find(id: string | number): T | undefined {
    return this.#known.get(id)?.record.deref();
  }

  /** All that anybody still holds. */
  *[Symbol.iterator](): Iterator<T> {
    for (const { record } of this.#known.values()) {
      const own = record.deref();
      if (own) yield own;
    }
  }

  /** What the user or the backend has just changed: newer than every answer that is on its way. */
  change(record: T, changes: Partial<T>): void {
    const own = this.take(record);
    const known = this.#known.get(this.#idOf(own) ?? '');
    turn += 1;
    for (const key of Object.keys(changes)) known?.asOf.set(key, turn);
    runInAction(() => Object.assign(own, changes));
  }

  #sweep(): void {
    for (const [id, { record }] of this.#known) if (!record.deref()) this.#known.delete(id);
  }
}
