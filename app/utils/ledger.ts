// What the user has paid from this phone, where many payments may be alike, as gifts are. The phone keeps each from
// before it is sent: its answer may be lost, or the app closed. Then the service's records tell whether it was done. Each
// is the record of one payment, and those that are known to be done have theirs already.
//
//   const gifts = new Ledger('gifts', (page) => …a page of the records);
//   const options = { ifLost: gifts.payment('5 hearts') };
import type { Trace, Truth } from '../http/write';
import { signedIn } from '../http/signed_in';
import { type RecordOf, always, int, readList, record, text, truth } from '../model/codec';
import { randomId } from '../platform/random_id';
import { serviceTime } from '../platform/service_time';
import { SpUtil } from '../platform/sp_util';
import type { Answer } from '../platform/transport';

/** A record of the service. */
export interface Entry {
  id: string;
  /** What tells it from records of other payments. */
  mark: string;
  /** In unix seconds. */
  time: number;
}

const Payment = record('Payment', {
  id: always(text),
  /** Its user tries again what has the same. */
  name: always(text),
  /** Its record has the same. */
  mark: always(text),
  /** The backend does it between these times of its clock (ms), or never. */
  sentAt: always(int),
  openUntil: always(int),
  isDone: always(truth),
  isToldAgain: always(truth),
});
type Payment = RecordOf<typeof Payment>;

/** How far (ms) the phone and the records may disagree about a moment. */
const INACCURACY = 5000;
const KEPT_FOR = 24 * 3600_000;
const MOST_KEPT = 200;
/** Some backends give ten records at a time, however many are asked for. */
const MOST_PAGES = 30;
const BETWEEN_READINGS = 1000;

const now = () => serviceTime.at(Date.now());

export class Ledger {
  readonly #name: string;
  readonly #load: (page: number) => Promise<Answer<Entry[]>>;
  /** By id, those whose end this window awaits, and whether their answer was lost. */
  readonly #awaited = new Map<string, { isLost: boolean }>();
  #next: Promise<Answer<Entry[]>> | null = null;
  #isFree: Promise<unknown> = Promise.resolve();

  constructor(name: string, load: (page: number) => Promise<Answer<Entry[]>>) {
    this.#name = name;
    this.#load = load;
  }

  /** One of that name was sent, and nobody knows its end: the next one may be its user's second try. */
  isInDoubt(name: string): boolean {
    return this.#doubtful(signedIn.id, name) !== undefined;
  }

  /** For `ifLost`. */
  payment(name: string, mark = name): Truth<true> {
    const userId = signedIn.id;
    let id = '';
    const change = (to: (own: Payment) => Payment | []) =>
      this.#keep(
        userId,
        this.#payments(userId).flatMap((each) => (each.id === id ? to(each) : each)),
      );
    const trace: Trace = {
      open: () => {
        const doubtful = this.#doubtful(userId, name);
        if (!doubtful) return null;
        ({ id } = doubtful);
        this.#awaited.set(id, { isLost: true });
        return { ...doubtful, before: [] };
      },
      begin: ({ openUntil }) => {
        this.#awaited.delete(id);
        id = randomId();
        this.#awaited.set(id, { isLost: false });
        const sentAt = now();
        const earlier = this.#payments(userId);
        const isQuiet = earlier.every((each) => each.isDone && each.openUntil < sentAt - 2 * INACCURACY);
        const own = Payment.create({ id, name, mark, sentAt, openUntil });
        // After a pause nobody can take their records for a later one's.
        this.#keep(userId, [...(isQuiet ? [] : earlier), own]);
      },
      leave: ({ openUntil, isToldAgain = false }) => {
        change((own) => ({ ...own, openUntil, isToldAgain }));
        this.#awaited.delete(id);
      },
      end: (isDone) => {
        change((own) => (isDone ? { ...own, isDone, openUntil: Math.min(now(), own.openUntil) } : []));
        this.#awaited.delete(id);
      },
    };
    const find = () => {
      this.#awaited.set(id, { isLost: true });
      return this.#find(userId, id);
    };
    return { trace, find };
  }

  async #find(userId: string, id: string): Promise<Answer<true | undefined>> {
    const entries = await this.#read();
    if (!entries.ok) return entries;
    const payments = this.#payments(userId);
    const own = payments.find((each) => each.id === id);
    // Somebody else's records say nothing; another window may have found it.
    if (!own || own.isDone || signedIn.id !== userId) return { ok: true, value: own?.isDone || undefined };
    const { since, others } = this.#around(own, payments);
    const times = entries.value
      .filter(({ mark, time }) => mark === own.mark && time * 1000 >= since)
      .map(({ time }) => time * 1000);
    if (recorded([...others, own], times) === recorded(others, times)) return { ok: true, value: undefined };
    // At once, before anybody else takes the record for theirs.
    own.isDone = true;
    this.#keep(userId, payments);
    return { ok: true, value: true };
  }

  /** Many lost answers are one question, and not too often. */
  #read(): Promise<Answer<Entry[]>> {
    return (this.#next ??= this.#isFree.then(() => {
      this.#next = null;
      const entries = this.#readBack();
      const pause = new Promise((resolve) => setTimeout(resolve, BETWEEN_READINGS));
      this.#isFree = Promise.all([entries, pause]);
      return entries;
    }));
  }

  /** The records since the first payment that is awaited, newest first. */
  async #readBack(): Promise<Answer<Entry[]>> {
    const userId = signedIn.id;
    const payments = this.#payments(userId);
    const awaited = payments.filter(({ id }) => this.#awaited.has(id));
    const since = Math.min(...awaited.map((each) => this.#around(each, payments).since));
    const entries = new Map<string, Entry>();
    for (let page = 1; page <= MOST_PAGES && signedIn.id === userId; page++) {
      const answer = await this.#load(page);
      if (!answer.ok) return answer;
      const known = entries.size;
      for (const entry of answer.value) entries.set(entry.id, entry);
      // Behind the last page, some backends repeat it.
      const isLast = entries.size === known || answer.value.some(({ time }) => time * 1000 < since);
      if (isLast) return { ok: true, value: [...entries.values()] };
    }
    return { ok: false, message: '' };
  }

  /**
   * Those whose records can't be told from that one's by their time, and since when they came: the payments that are
   * done, and those whose answer may still say so.
   */
  #around({ id, sentAt, mark }: Payment, payments: Payment[]) {
    const owners = payments.filter(
      (each) =>
        each.id !== id && each.mark === mark && (each.isDone || this.#awaited.get(each.id)?.isLost === false),
    );
    let since = sentAt - INACCURACY;
    for (const each of owners.toReversed()) {
      if (each.openUntil >= since) since = Math.min(since, each.sentAt - INACCURACY);
    }
    return { since, others: owners.filter(({ openUntil }) => openUntil >= since) };
  }

  #doubtful(userId: string, name: string): Payment | undefined {
    const open = this.#payments(userId).filter(
      (each) => each.name === name && !each.isDone && !this.#awaited.has(each.id),
    );
    return open.find(({ isToldAgain }) => !isToldAgain) ?? open[0];
  }

  /** In the order in which they were sent. */
  #payments(userId: string): Payment[] {
    const kept = readList(SpUtil.getObjectList(`${this.#name} ${userId}`), Payment.fromJson);
    return kept.filter(({ sentAt }) => now() - sentAt < KEPT_FOR);
  }

  #keep(userId: string, payments: Payment[]): void {
    SpUtil.putObjectList(`${this.#name} ${userId}`, payments.slice(-MOST_KEPT).map(Payment.toJson));
  }
}

/** How many of the payments can each have a record of their own, of those made at these times. */
function recorded(payments: Payment[], times: number[]): number {
  const left = times.toSorted((a, b) => a - b);
  return payments
    .toSorted((a, b) => a.openUntil - b.openUntil)
    .filter(({ sentAt, openUntil }) => {
      const place = left.findIndex((time) => time >= sentAt - INACCURACY && time <= openUntil + INACCURACY);
      return place >= 0 && left.splice(place, 1);
    }).length;
}
