// Own messages until the service has answered them. It answers in the order of sending and names only the second
// in which a message was made, so the oldest one of that second is meant: of those that the latest connection took,
// since an earlier one may have lost some.
import { observable, runInAction } from 'mobx';
import type { PrivateMessage } from '../../../model/private_message';
import { Lifetime } from '../../../eventbus/lifetime';
import type { MessageStore } from './message_store';
import { Delivery, isGroupMessage } from './message_types';

/** Longer than it takes to notice a dead connection, replace it and hear what was missed. */
const PATIENCE = 25_000;

/** Seconds in which the service may still refuse what it has confirmed. */
const REFUSABLE = 10;

/** In place of a connection's number; less than any. */
const FROM_EARLIER_RUN = 0.5;

interface Entry {
  message: PrivateMessage;
  /** The number of the connection that took it, so that an answer may come; 0 while it is still here. */
  connection: number;
  stopWaiting: () => void;
  /** Runs once the message has its final id, or is known to have none. */
  tell: ((isConfirmed: boolean) => void)[];
}

export class Outbox {
  private entries: Entry[] = [];
  private latestConnection = FROM_EARLIER_RUN;
  /** Of the next message, in seconds: not one in which something may have been lost. */
  private earliestTime = 0;
  private lastToPartner: PrivateMessage | null = null;
  /** After a new connection the service may repeat what it said on the old one. */
  private readonly confirmed = new Set<string>();
  private readonly life = new Lifetime();

  constructor(
    private readonly store: MessageStore,
    private readonly patience = PATIENCE,
  ) {}

  /** Goes on waiting for those that an earlier run of the app sent. */
  async restore(): Promise<void> {
    const messages = (await this.store.undecided()).map((message) => observable(message));
    if (messages.length === 0) return;
    const oldest = Math.min(...messages.map(({ time }) => time ?? 0));
    for (const id of await this.store.idsSince(oldest)) this.confirmed.add(id);
    for (const message of messages) {
      this.add(message);
      this.markOut(message);
    }
    this.leaveSecond();
  }

  end(): void {
    this.life.end();
    for (const entry of this.entries.splice(0)) this.settle(entry, false);
  }

  /** For a new message, in seconds. */
  get time(): number {
    return Math.max(Math.floor(Date.now() / 1000), this.earliestTime);
  }

  add(message: PrivateMessage): void {
    this.entries.push({ message, connection: 0, stopWaiting: () => {}, tell: [] });
    if (!isGroupMessage(message)) this.lastToPartner = message;
  }

  /** Files go another way than texts, at the time of the latest connection. */
  markOut(message: PrivateMessage, connection = this.latestConnection): void {
    if (connection > this.latestConnection) this.leaveSecond();
    this.latestConnection = connection;
    const entry = this.entryOf(message);
    if (!entry || entry.connection > 0) return;
    entry.connection = connection;
    entry.stopWaiting = this.life.after(this.patience, () => this.markFailed(entry));
  }

  /** The service has it, whether or not it says under which id. */
  markTaken(message: PrivateMessage): void {
    const entry = this.entryOf(message);
    if (!entry) return;
    this.markOut(message);
    entry.stopWaiting();
    this.setDelivery(message, null);
  }

  /** `mayArrive`: it was sent, and only the answer is missing; a late one is still good. */
  fail(message: PrivateMessage, mayArrive: boolean): void {
    const entry = this.entryOf(message);
    if (!entry) return;
    if (!mayArrive) this.remove(entry);
    this.markFailed(entry);
  }

  confirm(id: string, time: number): void {
    if (this.confirmed.has(id)) return;
    const candidates = this.entries.filter(({ message }) => message.time === time);
    const latest = Math.max(...candidates.map(({ connection }) => connection));
    const entry = candidates.find(({ connection }) => connection === latest);
    if (!entry) return;
    this.confirmed.add(id);
    this.remove(entry);
    const { message } = entry;
    void this.store.confirm(message, id);
    runInAction(() => Object.assign(message, { id, isChat: null }));
    this.settle(entry, true);
  }

  /** The partner takes no messages; `reason` is why. */
  refuse(reason: number): void {
    const entry = this.entries.find(({ message, connection }) => connection > 0 && !isGroupMessage(message));
    if (entry) {
      this.remove(entry);
      this.settle(entry, false);
    }
    const message = entry?.message ?? this.lastToPartner;
    // The user's other phone hears it too, and has sent nothing lately.
    const isMeant = entry || (message?.time ?? 0) > Date.now() / 1000 - REFUSABLE;
    if (message && isMeant) this.setDelivery(message, reason);
  }

  /** The very message that waits here, so that a list that reads it again shows what happens to it. */
  find(id: string | null): PrivateMessage | undefined {
    return this.entries.find(({ message }) => message.id === id)?.message;
  }

  /** Whether the message has the id that the service knows it by, or gets it. */
  isConfirmed(message: PrivateMessage): Promise<boolean> {
    const entry = this.entryOf(message);
    if (!entry) return Promise.resolve(message.isChat === null);
    return new Promise((resolve) => entry.tell.push(resolve));
  }

  /** An answer to a later message must not be taken for one to those that are open now. */
  private leaveSecond(): void {
    const times = this.entries
      .filter(({ connection }) => connection > 0)
      .map(({ message }) => message.time ?? 0);
    this.earliestTime = Math.max(this.earliestTime, ...times.map((time) => time + 1));
  }

  private entryOf(message: PrivateMessage): Entry | undefined {
    return this.entries.find((entry) => entry.message === message);
  }

  private remove(entry: Entry): void {
    entry.stopWaiting();
    this.entries.splice(this.entries.indexOf(entry), 1);
  }

  private markFailed(entry: Entry): void {
    this.setDelivery(entry.message, Delivery.FAILED);
    this.settle(entry, false);
  }

  private settle(entry: Entry, isConfirmed: boolean): void {
    for (const tell of entry.tell.splice(0)) tell(isConfirmed);
  }

  private setDelivery(message: PrivateMessage, isChat: number | null): void {
    runInAction(() => (message.isChat = isChat));
    void this.store.setDelivery(message.id ?? '', isChat);
  }
}
