// Own messages until the service has answered them. It names only the second in which a message was made, so each
// that waits goes to the service with a second of its own. In the chat it stands where the service has put it: after
// what had been said until then.
import { observable, runInAction } from 'mobx';
import type { PrivateMessage } from '../../../model/private_message';
import { Lifetime } from '../../../eventbus/lifetime';
import type { MessageStore } from './message_store';
import { type Place, messageOrder } from './message_order';
import {
  Delivery,
  conversationOf,
  isFileType,
  isGroupMessage,
  isSameConversation,
  mayHaveArrived,
  nameOf,
} from './message_types';
import { serviceClock } from './service_clock';

/** Longer than it takes to notice a dead connection, replace it and hear what was missed. */
const PATIENCE = 25_000;

/** Patience is measured in so many parts: a phone that slept or was busy meanwhile has only lost one of them. */
const BEATS = 5;

/** Seconds in which the service may still refuse what it has confirmed. */
const REFUSABLE = 10;
/** Seconds in which an answer may still come, or come once more on a new connection. */
const RECENT = 120;
/** Of each conversation. Answers are never that late. */
const MOST_REMEMBERED = 1000;

const DAY = 24 * 3600;

interface Entry {
  message: PrivateMessage;
  /** Names it to the service. */
  second: number;
  /** The moment of `performance.now()` in which it was made; null in an earlier run of the app. */
  madeAt: number | null;
  /** The service may have it, so that an answer may come. */
  isOut: boolean;
  /** It went out on a connection that has been replaced since. */
  isCutOff: boolean;
  /** The reason of a refusal that probably means this one; only a confirmation names its message. */
  refusal: number | null;
  stopWaiting: () => void;
  /** Runs once the message has its final id, or is known to have none. */
  tell: ((isConfirmed: boolean) => void)[];
}

interface Placed extends Place {
  /** The user's own, whose time is only known as well as the phone can tell. */
  own?: PrivateMessage;
}

export class Outbox {
  /** By their second, in the order of sending. */
  private readonly entries = new Map<number, Entry>();
  private readonly entryOfMessage = new WeakMap<PrivateMessage, Entry>();
  /** All of this run and the latest of the one before, by every id that they ever had. */
  private readonly own = new Map<string, PrivateMessage>();
  /** By conversation, what the service has placed lately, in its order. */
  private readonly recent = new Map<string, Placed[]>();
  /** The last that it has placed in any. */
  private latest: Place | undefined;
  /** By conversation, the last that was said before all that is still to be told as missed. */
  private readonly before = new Map<string, Place | undefined>();
  private readonly listeners = new Set<(message: PrivateMessage) => void>();
  /** After a new connection the service may repeat what it said on the old one. */
  private readonly confirmed = new Set<string>();
  private lastSecond = 0;
  private lastToPartner: PrivateMessage | null = null;
  private readonly life = new Lifetime();

  constructor(
    private readonly store: MessageStore,
    private readonly patience = PATIENCE,
  ) {}

  /** Goes on waiting for those that an earlier run of the app sent. */
  async restore(): Promise<void> {
    messageOrder.begin();
    this.lastSecond = await this.store.lastSecond();
    const unconfirmed = await this.store.unconfirmed();
    const undecided = unconfirmed.filter(({ message }) => message.isChat === Delivery.SENDING);
    const oldest = Math.min(serviceClock.now, ...undecided.map(({ message }) => message.time ?? 0));
    for (const message of await this.store.since(oldest - RECENT)) {
      if (message.isChat !== null) continue;
      const id = message.id ?? '';
      this.confirmed.add(id);
      if (message.self !== null || message.userId === this.store.userId)
        this.own.set(id, observable(message));
      this.hear(message);
    }
    for (const { message, second } of unconfirmed) {
      const own = observable(message);
      const entry = this.enter(own, second, null);
      if (own.isChat === Delivery.SENDING) this.markOut(own);
      else entry.isOut = true;
    }
  }

  end(): void {
    this.life.end();
    for (const entry of this.entries.values()) this.settle(entry, false);
    this.entries.clear();
  }

  /** Hears of every own message that has got another place among the others; returns what ends it. */
  onPlaced(handler: (message: PrivateMessage) => void): () => void {
    this.listeners.add(handler);
    return () => this.listeners.delete(handler);
  }

  /** Gives the second that names the message to the service. */
  add(message: PrivateMessage): number {
    const { now } = serviceClock;
    const next = this.lastSecond + 1;
    // An answer may come once more after its second was free; a clock that was far ahead has no say for good.
    let second = next > now && next < now + DAY ? next : now;
    while (this.entries.has(second)) second += 1;
    this.lastSecond = second;
    this.enter(message, second, performance.now());
    return second;
  }

  get isSending(): boolean {
    return [...this.entries.values()].some(({ message }) => message.isChat === Delivery.SENDING);
  }

  secondOf(message: PrivateMessage): number | null {
    return this.entryOf(message)?.second ?? null;
  }

  /** It is on its way, and the answer may come. Uploads tell their end themselves, and services work long on videos. */
  markOut(message: PrivateMessage, isUpload = false): void {
    const entry = this.entryOf(message);
    if (!entry || entry.isOut) return;
    entry.isOut = true;
    if (!isUpload) this.waitFor(entry, BEATS);
  }

  private waitFor(entry: Entry, beats: number): void {
    entry.stopWaiting = this.life.after(this.patience / BEATS, () => {
      if (beats > 1) this.waitFor(entry, beats - 1);
      else this.markFailed(entry);
    });
  }

  /**
   * What had no answer until now was probably lost with the old connection. If that ended before it `hasToldMissed`
   * messages, they are told now, and were said before those that it did tell.
   */
  beginConnection(hasToldMissed: boolean): void {
    messageOrder.begin();
    if (hasToldMissed)
      for (const [conversation, placed] of this.recent) this.before.set(conversation, placed.at(-1));
    for (const entry of this.entries.values()) entry.isCutOff = entry.isOut;
  }

  /** The service has it, whether or not it says under which id. */
  markTaken(message: PrivateMessage): void {
    const entry = this.entryOf(message);
    if (!entry) return;
    this.markOut(message);
    entry.stopWaiting();
    this.putLast(entry);
    this.setDelivery(message, Delivery.TAKEN);
    this.tellPlaced(message);
  }

  /** No answer to an upload will come. Had it gone out whole, it is probably confirmed soon. */
  markLost(message: PrivateMessage): void {
    const entry = this.entryOf(message);
    if (entry?.isOut) this.waitFor(entry, BEATS);
    else this.fail(message, true);
  }

  /** `mayArrive`: it was sent, and only the answer is missing; a late one is still good. */
  fail(message: PrivateMessage, mayArrive: boolean): void {
    const entry = this.entryOf(message);
    if (!entry) return;
    this.markFailed(entry);
    if (!mayArrive) this.remove(entry);
  }

  /**
   * Some services tell the time of the sender's phone, whose clock may be wrong. But unless the ids tell another order,
   * what comes now was said after all that came before. In its conversation it stands below that, even if that has a
   * time that is still to come.
   */
  date(message: PrivateMessage, isMissed = false): void {
    const { latest } = this;
    const isAfterLatest = !isMissed && !(messageOrder.idsGrow && (message.id ?? '') < (latest?.id ?? ''));
    message.time = Math.max(
      message.time ?? 0,
      this.lastHeardBefore(message, isMissed)?.time ?? 0,
      latest && isAfterLatest ? serviceClock.saidAt(latest.time) : 0,
    );
  }

  /** The service has placed the message, whoever wrote it. */
  hear(message: PrivateMessage, until = message.time ?? 0): void {
    const id = message.id ?? '';
    const time = message.time ?? 0;
    const placed = { id, time, until, own: this.own.get(id) };
    const recent = this.recentWith(message);
    const index = recent.findLastIndex((each) => messageOrder.isBefore(each, placed)) + 1;
    // What was missed may turn out to have been said before an own message that is here already.
    for (const later of recent.slice(index)) {
      if (!later.own || later.time >= time) continue;
      later.time = time;
      this.setTime(later.own, time);
      this.tellPlaced(later.own);
    }
    recent.splice(index, 0, placed);
    if (time >= (this.latest?.time ?? 0)) this.latest = placed;
    if (recent.length > MOST_REMEMBERED) recent.splice(0, MOST_REMEMBERED / 2);
  }

  /** Some services tell a group's messages also to who wrote them. True for one that this phone has sent. */
  takeEcho(message: PrivateMessage): boolean {
    const id = message.id ?? '';
    if (this.own.has(id)) return true;
    const isSame = ({ message: own, isOut }: Entry) =>
      isOut &&
      own.type === message.type &&
      (isFileType(own.type) || own.body === message.body) &&
      isSameConversation(conversationOf(own), conversationOf(message));
    const entry = [...this.entries.values()].find(isSame);
    if (entry) this.confirm(id, entry.second);
    return entry !== undefined;
  }

  confirm(id: string, second: number): void {
    const entry = this.entries.get(second);
    if (!entry || this.confirmed.has(id)) return;
    this.confirmed.add(id);
    this.remove(entry);
    const { message } = entry;
    if (!entry.isCutOff) messageOrder.learn(id);
    const madeAt = this.timeOf(entry);
    const until = serviceClock.now;
    const time = Math.max(madeAt, this.lastBefore(entry, { id, time: madeAt, until })?.time ?? 0);
    this.own.set(id, message);
    void this.store.confirm(message, id, time);
    runInAction(() => Object.assign(message, { id, time, isChat: null }));
    this.hear(message, until);
    this.tellPlaced(message);
    this.settle(entry, true);
    // The refusal meant another one.
    if (entry.refusal !== null) this.refuse(entry.refusal);
  }

  /** The partner takes no messages; `reason` is why. The service answers in the order of sending. */
  refuse(reason: number): void {
    const open = [...this.entries.values()].filter(
      ({ message, isOut, refusal }) =>
        isOut && refusal === null && mayHaveArrived(message) && !isGroupMessage(message),
    );
    const entry = open.find(({ isCutOff }) => !isCutOff) ?? open[0];
    if (entry) {
      entry.refusal = reason;
      entry.stopWaiting();
      this.settle(entry, false);
    }
    const message = entry?.message ?? this.lastToPartner;
    // The user's other phone hears it too, and has sent nothing lately.
    const isMeant = entry || (message?.isChat === null && (message.time ?? 0) > serviceClock.now - REFUSABLE);
    if (message && isMeant) this.setDelivery(message, reason);
  }

  /** The very message that is known here, so that a list that reads it again shows what happens to it. */
  find(id: string | null): PrivateMessage | undefined {
    return this.own.get(id ?? '');
  }

  /** Whether the message has the id that the service knows it by, or gets it. */
  isConfirmed(message: PrivateMessage): Promise<boolean> {
    const entry = this.entryOf(message);
    if (!entry) return Promise.resolve(message.isChat === null);
    return new Promise((resolve) => entry.tell.push(resolve));
  }

  private enter(message: PrivateMessage, second: number, madeAt: number | null): Entry {
    const entry: Entry = {
      message,
      second,
      madeAt,
      isOut: false,
      isCutOff: false,
      refusal: null,
      stopWaiting: () => {},
      tell: [],
    };
    this.entries.set(second, entry);
    this.entryOfMessage.set(message, entry);
    this.own.set(message.id ?? '', message);
    if (!isGroupMessage(message)) this.lastToPartner = message;
    return entry;
  }

  /** When it was made on the service's clock, or a moment earlier. */
  private timeOf({ message, madeAt }: Entry): number {
    return (madeAt === null ? null : serviceClock.secondOf(madeAt)) ?? message.time ?? 0;
  }

  private recentWith(message: PrivateMessage): Placed[] {
    const conversation = nameOf(conversationOf(message));
    const recent = this.recent.get(conversation) ?? [];
    this.recent.set(conversation, recent);
    return recent;
  }

  /** While it waits. */
  private entryOf(message: PrivateMessage): Entry | undefined {
    const entry = this.entryOfMessage.get(message);
    const isWaiting = entry?.refusal === null && this.entries.get(entry.second) === entry;
    return isWaiting ? entry : undefined;
  }

  private remove(entry: Entry): void {
    entry.stopWaiting();
    this.entries.delete(entry.second);
  }

  /** What the service had placed when it placed the entry's message. */
  private lastBefore({ message, isCutOff }: Entry, place: Place): Placed | undefined {
    const recent = this.recentWith(message);
    // It answers at once, unless the answer was lost with a connection: all that it has told until now came before.
    return isCutOff ? recent.findLast((each) => messageOrder.isBefore(each, place)) : recent.at(-1);
  }

  /** In its conversation, as far as that is known. Growing ids always tell. */
  private lastHeardBefore(message: PrivateMessage, isMissed: boolean): Place | undefined {
    const recent = this.recentWith(message);
    if (messageOrder.idsGrow) return recent.findLast(({ id }) => id < (message.id ?? ''));
    return isMissed ? this.before.get(nameOf(conversationOf(message))) : recent.at(-1);
  }

  private putLast(entry: Entry): void {
    const { message } = entry;
    this.setTime(message, Math.max(this.timeOf(entry), this.recentWith(message).at(-1)?.time ?? 0));
  }

  private markFailed(entry: Entry): void {
    const { message } = entry;
    this.putLast(entry);
    this.setDelivery(message, Delivery.FAILED);
    this.tellPlaced(message);
    this.settle(entry, false);
  }

  private settle(entry: Entry, isConfirmed: boolean): void {
    for (const tell of entry.tell.splice(0)) tell(isConfirmed);
  }

  private tellPlaced(message: PrivateMessage): void {
    for (const tell of this.listeners) tell(message);
  }

  private setTime(message: PrivateMessage, time: number): void {
    runInAction(() => (message.time = time));
    void this.store.setTime(message.id ?? '', time);
  }

  private setDelivery(message: PrivateMessage, isChat: number | null): void {
    runInAction(() => (message.isChat = isChat));
    void this.store.setDelivery(message.id ?? '', isChat);
  }
}
