// What becomes of a request that changes something at the backend. Beside "done" and "refused" it has a third end:
// its answer was lost, and nobody knows. Every `ask.post`, `ask.put` and `ask.delete` goes through here:
//
// - the same one under way is joined, not sent twice;
// - after 15 s its user reads that it is still being done;
// - a lost answer is looked up, or the request repeated, as its caller says; only then its end is told;
// - one with a `Truth` that isn't known yet outlives the app: the next try first looks for this one.
import { OnSlowWriteEvent } from '../eventbus/events';
import { HotEventBusUtils } from '../eventbus/event_bus_util';
import { always, record, texts } from '../model/codec';
import { network } from '../platform/network';
import { SpUtil } from '../platform/sp_util';
import { type Answer, NETWORK_ERROR, UNCONFIRMED } from '../platform/transport';
import { signedIn } from './signed_in';

/** Finds out what the backend has done. */
export interface Truth<T> {
  /**
   * The ids of what there is already, from which a new one stands out. Asked for before the request, which isn't sent
   * without it.
   */
  before?: () => Promise<Answer<string[]>>;
  /** What the request has made of it, or undefined when it hasn't been done. */
  find: (before: string[]) => Promise<Answer<T | undefined>>;
}

export interface WriteOptions<T> {
  /**
   * What follows when the answer is lost.
   * `repeat`: it says how something shall stand, and is sent again. So are PUT and DELETE, unless told otherwise.
   * `retry`: it changes nothing that its user minds, who just tries again.
   * `tell`: its user hears that nobody knows. So it is with POST, unless told otherwise.
   */
  ifLost?: 'repeat' | 'retry' | 'tell' | Truth<T>;
  /** Equal ones are each meant: two taps are two gifts. */
  isSeparate?: boolean;
  /** Nobody waits for it. */
  isQuiet?: boolean;
}

/** From here on the user is told that it takes longer. */
const SLOW = 15_000;
/** A backend that took longer (ms) may still carry out what nobody waits for any more. */
const MAY_GO_ON = 10_000;

const Doubt = record('Doubt', { before: always(texts) });

const underWay = new Map<string, Promise<Answer<unknown>>>();
/** The latest request to each address, by user. */
const latest = new Map<string, string>();

export function write<T>(
  { method, url, fields }: { method: string; url: string; fields: object },
  send: () => Promise<Answer<T>>,
  options: WriteOptions<T>,
): Promise<Answer<T>> {
  const { isSeparate, isQuiet, ifLost = method === 'POST' ? 'tell' : 'repeat' } = options;
  const address = `${signedIn.id} ${url}`;
  const key = `write ${JSON.stringify([signedIn.id, method, url, fields])}`;
  const isLatest = () => latest.get(address) === key;
  const same = underWay.get(key);
  // A setting that was changed in between is set anew.
  if (same && !isSeparate && (ifLost !== 'repeat' || isLatest())) {
    // Whoever sends the same reads its answer the same way.
    return same as Promise<Answer<T>>;
  }

  latest.set(address, key);
  const slow = setTimeout(() => isQuiet || HotEventBusUtils.fire(new OnSlowWriteEvent()), SLOW);
  const answer = settle(key, send, ifLost, isLatest).finally(() => {
    clearTimeout(slow);
    if (underWay.get(key) === answer) underWay.delete(key);
  });
  underWay.set(key, answer);
  return answer;
}

async function settle<T>(
  key: string,
  send: () => Promise<Answer<T>>,
  ifLost: NonNullable<WriteOptions<T>['ifLost']>,
  isLatest: () => boolean,
): Promise<Answer<T>> {
  if (typeof ifLost === 'object') return findOut(key, send, ifLost);
  const user = signedIn.id;
  const wasOffline = network.current() === 'none';
  const answer = await send();
  if (answer.ok || !answer.isLost || wasOffline || ifLost === 'retry') return answer;
  if (ifLost !== 'repeat') return unconfirmed;
  // What was set since then stands.
  return isLatest() && signedIn.id === user ? send() : answer;
}

async function findOut<T>(key: string, send: () => Promise<Answer<T>>, truth: Truth<T>): Promise<Answer<T>> {
  const user = signedIn.id;
  const kept = SpUtil.getObject(key);
  const before = kept
    ? { ok: true as const, value: Doubt.fromJson(kept).before }
    : ((await truth.before?.()) ?? { ok: true as const, value: [] });
  if (!before.ok) return before;

  const find = async () => {
    const found = await truth.find(before.value);
    return signedIn.id === user ? found : forgotten;
  };
  const keepDoubt = (isOpen: boolean) => {
    if (truth.before) SpUtil.putObject(key, isOpen ? Doubt.toJson({ before: before.value }) : null);
  };

  if (kept) {
    const found = await find();
    if (!found.ok) return found === forgotten ? found : unconfirmed;
    if (found.value !== undefined) {
      keepDoubt(false);
      return { ok: true, value: found.value, isEarlier: true };
    }
  }
  keepDoubt(true);
  const sentAt = Date.now();
  const answer = await send();
  if (answer.ok || !answer.isLost) {
    keepDoubt(false);
    return answer;
  }
  const mayGoOn = Date.now() - sentAt > MAY_GO_ON;
  const found = await find();
  if (!found.ok) return found === forgotten ? found : unconfirmed;
  if (found.value === undefined) return mayGoOn ? unconfirmed : { ok: false, message: NETWORK_ERROR };
  keepDoubt(false);
  return { ok: true, value: found.value };
}

/** Whoever is signed in by now has nothing to do with it. */
const forgotten = { ok: false, message: '', isLost: true } as const;
const unconfirmed = { ok: false, message: UNCONFIRMED, isLost: true } as const;
