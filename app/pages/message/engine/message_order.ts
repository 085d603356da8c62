// The order of messages: by time, which the service tells in seconds. Within a second its ids decide as long as they
// grow; of a service whose ids don't, the order in which it has told the messages.
import type { PrivateMessage } from '../../../model/private_message';
import { SpUtil } from '../../../platform/sp_util';
import { Delivery } from './message_types';

const STORE = 'messageIdsFall';
/** So many seconds the time of an own message may be wrong. */
const UNSURE = 3;

/** What is compared. */
export interface Place {
  id: string;
  time: number;
  /** The service took an own message at some time between; it never tells when. */
  until: number;
}

class MessageOrder {
  idsGrow = true;
  /** Of what the present connection has told last. */
  private latestId = '';

  /** A new connection may begin with what the old one should have told. */
  begin(): void {
    this.latestId = '';
    this.idsGrow = !SpUtil.getBool(STORE);
  }

  /** Of a message that the service has placed just now. */
  learn(id: string): void {
    this.compareInTurn([this.latestId, id]);
    this.latestId = id;
  }

  /** Of messages that the service has told in their order. */
  compareInTurn(ids: readonly string[]): void {
    if (!this.idsGrow || ids.every((id, index) => index === 0 || id >= ids[index - 1]!)) return;
    this.idsGrow = false;
    SpUtil.putBool(STORE, true);
  }

  /** Whether these were told in reverse. Of numbers, the longer ones are greater. */
  areReversed(ids: readonly string[]): boolean {
    const isLater = (one: string, other: string) =>
      one.length === other.length ? one > other : one.length > other.length;
    return this.idsGrow && ids.length > 1 && ids.slice(1).every((id, index) => isLater(ids[index]!, id));
  }

  /** Whether one message was there before another of which is heard only now; one of them may be the user's own. */
  isBefore(one: Place, next: Place): boolean {
    const isClose = one.time <= next.until + UNSURE && next.time <= one.until + UNSURE;
    return this.idsGrow && isClose ? one.id < next.id : one.time <= next.time;
  }

  compareIds(one: string | null, other: string | null): number {
    if (!this.idsGrow || one === other) return 0;
    return (one ?? '') < (other ?? '') ? -1 : 1;
  }
}

export const messageOrder = new MessageOrder();

/** Oldest first, as the database has them. 0 leaves two as they stand. */
export const byAge = (one: PrivateMessage, other: PrivateMessage): number =>
  (one.time ?? 0) - (other.time ?? 0) || messageOrder.compareIds(one.id, other.id);

const isOnItsWay = ({ self, isChat }: PrivateMessage) => self !== null && isChat === Delivery.SENDING;

/** As both sides see them: what the service hasn't placed yet comes last. */
export const byPlace = (one: PrivateMessage, other: PrivateMessage): number =>
  Number(isOnItsWay(one)) - Number(isOnItsWay(other)) || byAge(one, other);
