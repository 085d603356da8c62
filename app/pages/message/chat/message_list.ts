// The messages of an open chat: each once, oldest first, however they arrive.
import { observable, runInAction } from 'mobx';
import { type PrivateMessage, showsTimeAfter } from '../../../model/private_message';
import { byPlace } from '../engine/message_order';
import type { Start } from '../engine/message_store';

export class MessageList {
  readonly rows = observable.array<PrivateMessage>();
  /** Own messages keep a place here under their first id. */
  private readonly known = new Set<string | null>();
  private former: readonly PrivateMessage[] = [];

  clear(): void {
    this.rows.clear();
    this.known.clear();
  }

  /** What is here stays in sight until the next page takes its place. */
  renew(): void {
    this.former = this.rows.slice();
    this.known.clear();
  }

  has({ id }: PrivateMessage): boolean {
    return this.known.has(id);
  }

  /** At the end, as it was said or heard just now. Gives the message as the list holds it. */
  append(message: PrivateMessage): PrivateMessage {
    return this.insertAt(this.rows.length, message);
  }

  /** Where it belongs, before what came since. */
  insert(message: PrivateMessage): PrivateMessage {
    return this.insertAt(this.rows.findLastIndex((row) => byPlace(row, message) <= 0) + 1, message);
  }

  /** For an own message that the service has placed. False when it isn't here. */
  place(message: PrivateMessage): boolean {
    const index = this.rows.indexOf(message);
    if (index < 0) return false;
    if (!this.isInOrder(index - 1) || !this.isInOrder(index)) this.sort();
    for (const changed of [index, this.rows.indexOf(message)]) this.label(changed);
    return true;
  }

  private isInOrder(index: number): boolean {
    const [one, next] = [this.rows[index], this.rows[index + 1]];
    return !one || !next || byPlace(one, next) <= 0;
  }

  private sort(): void {
    this.rows.replace(this.rows.toSorted(byPlace));
  }

  remove(message: PrivateMessage): void {
    this.rows.remove(message);
  }

  /** Puts older ones in front, and gives those that weren't here yet. */
  addPage(page: readonly PrivateMessage[]): PrivateMessage[] {
    if (this.former.length > 0) this.rows.replace(this.rows.filter((row) => !this.former.includes(row)));
    this.former = [];
    const shown = new Set(this.rows.map(({ id }) => id));
    const fresh = page.filter((message) => !shown.has(message.id) && !this.has(message));
    const newest = fresh.at(-1);
    const [first] = this.rows;
    // While the first page was read, others came: some of them older than its last.
    if (newest && first && byPlace(first, newest) < 0) return fresh.map((message) => this.insert(message));
    let previous: number | null = null;
    for (const message of fresh) {
      message.showTime = showsTimeAfter(previous, message.time ?? 0);
      previous = message.time;
      this.known.add(message.id);
    }
    this.rows.unshift(...fresh);
    return this.rows.slice(0, fresh.length);
  }

  private insertAt(index: number, message: PrivateMessage): PrivateMessage {
    this.known.add(message.id);
    this.rows.splice(index, 0, message);
    this.label(index);
    return this.rows[index]!;
  }

  /** Whether a message shows its time depends on the one before: something has changed here, and so for the next one. */
  private label(index: number): void {
    for (const place of [index, index + 1]) {
      const message = this.rows[place];
      if (!message) continue;
      const showTime = showsTimeAfter(this.rows[place - 1]?.time ?? null, message.time ?? 0);
      runInAction(() => (message.showTime = showTime));
    }
  }
}

/** Whether it isn't among the older ones that begin at `start`. */
export function isAfter({ time, id }: PrivateMessage, start: Start | null): boolean {
  if (!start) return true;
  if (time !== start.time) return (time ?? 0) > start.time;
  // A row that was moved is the last of its second.
  return start.by === 'rowid' || (id ?? '') > String(start.tie);
}
