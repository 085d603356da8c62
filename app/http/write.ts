// What becomes of a request that changes something at the backend. Beside "done" and "refused" it has a third end:
// its answer was lost, and nobody knows. Every `ask.post`, `ask.put` and `ask.delete` goes through here:
//
// - the same one under way is joined, not sent twice;
// - after 15 s its user reads that it is still being done;
// - a lost answer is looked up, or the request repeated, as its caller says; only then its end is told;
// - where nobody knows yet, the next try first looks for this one; with a `Truth.before` also after a restart.
import { OnSlowWriteEvent } from '../eventbus/events';
import { HotEventBusUtils } from '../eventbus/event_bus_util';
import { always, int, record, texts } from '../model/codec';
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
/** So long after a request (ms) a backend has usually carried it out, or never will. */
const SETTLED_AFTER = 10_000;
const LOOK_AGAIN_AFTER = 2000;
/** By then (ms) its user has seen what became of it, and means another one. */
const DOUBT_ENDS_AFTER = 24 * 3600_000;

const Doubt = record('Doubt', { before: always(texts), since: always(int) });

const underWay = new Map<string, Promise<Answer<unknown>>>();
/** The latest request to each address, by user. */
const latest = new Map<string, string>();
/** Of which the user was told that nobody knows. */
const unsure = new Set<string>();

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
  const sendOnce = async (): Promise<Answer<T>> => {
    const isOffline = network.current() === 'none';
    const answer = await send();
    return !answer.ok && answer.isLost && isOffline ? notDone : answer;
  };
  const slow = setTimeout(() => isQuiet || HotEventBusUtils.fire(new OnSlowWriteEvent()), SLOW);
  const answer = settle({ key, isLatest, alike: isSeparate ? key : address }, sendOnce, ifLost).finally(
    () => {
      clearTimeout(slow);
      if (underWay.get(key) === answer) underWay.delete(key);
    },
  );
  underWay.set(key, answer);
  return answer;
}

interface Sent {
  key: string;
  isLatest: () => boolean;
  /** What is equal enough for the next one to look for this one. */
  alike: string;
}

async function settle<T>(
  { key, isLatest, alike }: Sent,
  send: () => Promise<Answer<T>>,
  ifLost: NonNullable<WriteOptions<T>['ifLost']>,
): Promise<Answer<T>> {
  if (typeof ifLost === 'object') {
    const answer = await findOut(key, send, ifLost, unsure.delete(alike));
    if (answer === unconfirmed) unsure.add(alike);
    return answer;
  }
  const user = signedIn.id;
  const answer = await send();
  if (answer.ok || !answer.isLost || ifLost === 'retry') return answer;
  if (ifLost === 'tell') return unconfirmed;
  // What was set since then stands.
  if (!isLatest() || signedIn.id !== user) return forgotten;
  const second = await send();
  // The first one may have been carried out.
  return second.ok || !second.isLost ? second : unconfirmed;
}

async function findOut<T>(
  key: string,
  send: () => Promise<Answer<T>>,
  truth: Truth<T>,
  wasUnsure: boolean,
): Promise<Answer<T>> {
  const user = signedIn.id;
  const kept = truth.before ? openDoubt(key) : null;
  const before = kept ?? (await truth.before?.()) ?? { ok: true as const, value: [] };
  if (!before.ok) return before;

  const find = async () => {
    const found = await truth.find(before.value);
    return signedIn.id === user ? found : forgotten;
  };
  const keepDoubt = (isOpen: boolean) => {
    const doubt = isOpen ? Doubt.toJson({ before: before.value, since: Date.now() }) : null;
    if (truth.before) SpUtil.putObject(key, doubt);
  };

  if (kept || wasUnsure) {
    const found = await find();
    if (!found.ok) return found === forgotten ? found : unconfirmed;
    if (found.value !== undefined) {
      keepDoubt(false);
      return { ok: true, value: found.value, isEarlier: true };
    }
  }
  keepDoubt(true);
  const sentAt = Date.now();
  const isSettled = () => Date.now() - sentAt > SETTLED_AFTER;
  const answer = await send();
  if (answer.ok || !answer.isLost) {
    keepDoubt(false);
    return answer;
  }
  // A backend that is this slow may do it at any time.
  const isSlow = isSettled();
  let found = await find();
  while (found.ok && found.value === undefined && !isSettled()) {
    await new Promise((resolve) => setTimeout(resolve, LOOK_AGAIN_AFTER));
    found = await find();
  }
  if (!found.ok) return found === forgotten ? found : unconfirmed;
  if (found.value === undefined) return isSlow ? unconfirmed : notDone;
  keepDoubt(false);
  return { ok: true, value: found.value };
}

/** What there was before an equal request whose end nobody knows. */
function openDoubt(key: string): Answer<string[]> | null {
  const kept = SpUtil.getObject(key);
  if (!kept) return null;
  const { before, since } = Doubt.fromJson(kept);
  return Date.now() - since < DOUBT_ENDS_AFTER ? { ok: true, value: before } : null;
}

/** Whoever is signed in by now has nothing to do with it. */
const forgotten = { ok: false, message: '', isLost: true } as const;
const notDone = { ok: false, message: NETWORK_ERROR } as const;
const unconfirmed = { ok: false, message: UNCONFIRMED, isLost: true } as const;
