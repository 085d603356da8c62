// What the user has paid from this phone, where many payments may be alike, as gifts are. The phone keeps each from
// before it is sent: its answer may be lost, or the app closed. Then the service's records tell whether it was done. Each
// is the record of one payment, and those that are known to be done have theirs already.
//
//   const gifts = new Ledger('gifts', (since) => …the records since that moment (unix seconds));
//   const options = { ifLost: gifts.payment('5 hearts') };
import type { Trace, Truth } from '../http/write';
import { signedIn } from '../http/signed_in';
import { type RecordOf, always, int, readList, record, text, truth } from '../model/codec';
import { randomId } from '../platform/random_id';
import { serviceTime } from '../platform/service_time';
import { SpUtil } from '../platform/sp_util';
import type { Answer } from '../platform/transport';

/** A record of the service. */
interface Entry {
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
const BETWEEN_READINGS = 1000;

const now = () => serviceTime.present();
const whole = (mark: string) => mark;

export class Ledger {
  readonly #name: string;
  readonly #load: (since: number) => Promise<Answer<Entry[]>>;
  readonly #brief: (mark: string) => string;
  /** By id, those whose end this window awaits, and whether their answer was lost. */
  readonly #awaited = new Map<string, { isLost: boolean }>();
  #next: Promise<Answer<Entry[]>> | null = null;
  #latest: Promise<unknown> = Promise.resolve();

  /** `brief` gives what is left of a mark where the records tell less. */
  constructor(name: string, load: (since: number) => Promise<Answer<Entry[]>>, brief = whole) {
    this.#name = name;
    this.#load = load;
    this.#brief = brief;
  }

  /** One of that name was sent, and nobody knows its end: the next one may be its user's second try. */
  isInDoubt(name: string): boolean {
    return this.#doubtful(signedIn.id, name) !== undefined;
  }

  /** For `ifLost`. */
  payment(name: string, mark = name): Truth<true> {
    const userId = signedIn.id;
    let id = '';
    const findOwn = () => this.#payments(userId).find((each) => each.id === id);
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
        // After a pause nobody can take their records for a later one's.
        if (isQuiet) this.#forget(userId, earlier);
        this.#keep(userId, Payment.create({ id, name, mark, sentAt, openUntil }));
      },
      leave: ({ openUntil, isToldAgain = false }) => {
        const own = findOwn();
        if (own) this.#keep(userId, { ...own, openUntil, isToldAgain });
        this.#awaited.delete(id);
      },
      end: (isDone) => {
        const own = findOwn();
        if (own && isDone) this.#keep(userId, { ...own, isDone, openUntil: Math.min(now(), own.openUntil) });
        else if (own) this.#forget(userId, [own]);
        this.#awaited.delete(id);
      },
    };
    const find = async () => {
      this.#awaited.set(id, { isLost: true });
      const found = await this.#find(userId, id);
      if (found.ok && found.value && found.value !== id) {
        this.#awaited.delete(id);
        id = found.value;
      }
      return found.ok ? { ...found, value: found.value ? (true as const) : undefined } : found;
    };
    return { trace, find };
  }

  /** Answers the id of the payment that has a record: that one, or another one that its user has tried again with it. */
  async #find(userId: string, id: string): Promise<Answer<string | undefined>> {
    const entries = await this.#read();
    if (!entries.ok) return entries;
    const payments = this.#payments(userId);
    const own = payments.find((each) => each.id === id);
    // Somebody else's records say nothing.
    if (!own || signedIn.id !== userId) return { ok: true, value: undefined };
    // Another window has found it.
    if (own.isDone) return { ok: true, value: id };
    const open = [own, ...payments.filter((each) => this.#isDoubtful(each, own.name))];
    const isRecorded = (each: Payment) => this.#isRecorded(each, payments, entries.value);
    const found = open.find(isRecorded);
    if (!found && isRecorded(own) === undefined) return { ok: false, message: '' };
    // At once, before anybody else takes the record for theirs.
    if (found) {
      found.isDone = true;
      this.#keep(userId, found);
    }
    const neverDone = open.filter(
      (each) => !each.isDone && each.openUntil < now() && isRecorded(each) === false,
    );
    this.#forget(userId, neverDone);
    return { ok: true, value: found?.id };
  }

  /** Undefined while its record may as well be that of one that hasn't been answered yet. */
  #isRecorded(payment: Payment, payments: Payment[], entries: Entry[]): boolean | undefined {
    const areBrief = entries.some(({ mark }) => mark === this.#brief(payment.mark));
    const told = areBrief ? this.#brief : whole;
    const { since, others } = this.#around(payment, payments, told);
    const times = entries
      .filter(({ mark, time }) => told(mark) === told(payment.mark) && time * 1000 >= since)
      .map(({ time }) => time * 1000);
    const isLeftBy = (owners: Payment[]) => recorded([...owners, payment], times) > recorded(owners, times);
    return isLeftBy(others) || (isLeftBy(others.filter(({ isDone }) => isDone)) ? undefined : false);
  }

  /** Whoever waits for the records gets the same ones: many lost answers are one question, and not too often. */
  #read(): Promise<Answer<Entry[]>> {
    return (this.#next ??= this.#latest.then(() => {
      this.#next = null;
      const entries = this.#readBack();
      const pause = new Promise((resolve) => setTimeout(resolve, BETWEEN_READINGS));
      this.#latest = Promise.all([entries, pause]);
      return entries;
    }));
  }

  /** The records since the first payment that is sought. */
  #readBack(): Promise<Answer<Entry[]>> {
    const payments = this.#payments(signedIn.id);
    const names = payments.filter(({ id }) => this.#awaited.has(id)).map(({ name }) => name);
    const sought = payments.filter(({ isDone, name }) => !isDone && names.includes(name));
    // Another window may have found them all.
    const since = Math.min(now(), ...sought.map((each) => this.#around(each, payments).since));
    return this.#load(Math.floor(since / 1000));
  }

  /**
   * Whose records may be taken for that one's, and since when those come: payments that are done, or whose answer may
   * still say so. One tap soon after the other makes a row in which each record could be the next one's: it begins where
   * there was a pause.
   */
  #around({ id, sentAt, mark }: Payment, payments: Payment[], told = this.#brief) {
    const owners = payments.filter(
      (each) =>
        each.id !== id &&
        told(each.mark) === told(mark) &&
        (each.isDone || this.#awaited.get(each.id)?.isLost === false),
    );
    let since = sentAt - INACCURACY;
    for (const each of owners.toReversed()) {
      if (each.openUntil >= since) since = Math.min(since, each.sentAt - INACCURACY);
    }
    return { since, others: owners.filter(({ openUntil }) => openUntil >= since) };
  }

  #doubtful(userId: string, name: string): Payment | undefined {
    const open = this.#payments(userId).filter((each) => this.#isDoubtful(each, name));
    return open.find(({ isToldAgain }) => !isToldAgain) ?? open[0];
  }

  #isDoubtful(payment: Payment, name: string): boolean {
    return payment.name === name && !payment.isDone && !this.#awaited.has(payment.id);
  }

  /** In the order in which they were sent. */
  #payments(userId: string): Payment[] {
    const name = `${this.#name} ${userId}`;
    // Earlier releases kept them in one list.
    const listed = readList(SpUtil.getObjectList(name), Payment.fromJson);
    for (const payment of listed) this.#keep(userId, payment);
    if (listed.length > 0) SpUtil.putObjectList(name, null);

    const payments = readList(SpUtil.getObjects(name), Payment.fromJson).sort((a, b) => a.sentAt - b.sentAt);
    const kept = payments.filter(({ sentAt }) => now() - sentAt < KEPT_FOR).slice(-MOST_KEPT);
    this.#forget(userId, payments.slice(0, payments.length - kept.length));
    return kept;
  }

  #keep(userId: string, payment: Payment): void {
    SpUtil.putObject(`${this.#name} ${userId}/${payment.id}`, Payment.toJson(payment));
  }

  #forget(userId: string, payments: Payment[]): void {
    for (const { id } of payments) SpUtil.putString(`${this.#name} ${userId}/${id}`, null);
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
