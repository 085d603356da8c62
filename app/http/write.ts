// What becomes of a request that changes something at the backend. Beside "done" and "refused" it has a third end:
// its answer was lost, and nobody knows. Every `ask.post`, `ask.put` and `ask.delete` goes through here:
//
// - the same one under way is joined, not sent twice;
// - a lost answer is looked up, or the request repeated, as its caller says; only then its end is told;
// - where nobody knows yet, the next try first looks for this one; also after a restart of the app; with
//   a `Truth.before` it does so while this one is under way in another window.
//
// `utils/awaited_writes.ts` shows that it is still being done.
import { OnWriteEvent } from '../eventbus/events';
import { HotEventBusUtils } from '../eventbus/event_bus_util';
import { type RecordOf, always, int, record, texts } from '../model/codec';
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

/** So long (ms) after a request whose answer was lost, its user gets to know what is known by then. */
const TOLD_AFTER = 10_000;
/** By then (ms) a backend that was cut off in the middle has usually carried it out, or never will. */
const SETTLED_AFTER = 25_000;
/** The longest (ms) that the app waits for an answer. */
const ANSWERED_WITHIN = 70_000;
const AGAIN_AFTER = 2000;
/** By then (ms) its user has seen what became of it, and means another one. */
const DOUBT_ENDS_AFTER = 24 * 3600_000;

/** What is kept of a request whose end isn't known. */
const Doubt = record('Doubt', {
  before: always(texts),
  /** Until then the backend may still carry it out. */
  openUntil: always(int),
});
type Doubt = RecordOf<typeof Doubt>;

const underWay = new Map<string, Promise<Answer<unknown>>>();
/** The latest request about each thing. */
const latest = new Map<string, string>();

export function write<T>(
  { method, url, fields }: { method: string; url: string; fields: object },
  send: () => Promise<Answer<T>>,
  options: WriteOptions<T>,
): Promise<Answer<T>> {
  const { isSeparate, isQuiet, ifLost = method === 'POST' ? 'tell' : 'repeat' } = options;
  const user = signedIn.id;
  const key = `write ${JSON.stringify([user, method, url, fields])}`;
  // What it is about, whatever else it says of it.
  const ids = Object.entries(fields).filter(([name]) => /id$/i.test(name));
  const thing = `write ${JSON.stringify([user, url, ids])}`;
  const same = underWay.get(key);
  // A setting that was changed in between is set anew.
  if (same && !isSeparate && (ifLost !== 'repeat' || latest.get(thing) === key)) {
    // Whoever sends the same reads its answer the same way.
    return same as Promise<Answer<T>>;
  }

  latest.set(thing, key);
  const settled =
    typeof ifLost === 'object'
      ? findOut(ifLost, ifLost.before || isSeparate ? key : thing, send)
      : settle(ifLost, () => latest.get(thing) === key && signedIn.id === user, send);
  const answer = settled
    // Whoever else is signed in by now has nothing to do with it.
    .then((end) => (!end.ok && signedIn.user && signedIn.id !== user ? forgotten : end))
    .finally(() => {
      if (underWay.get(key) === answer) underWay.delete(key);
    });
  underWay.set(key, answer);
  if (!isQuiet) HotEventBusUtils.fire(new OnWriteEvent(answer));
  return answer;
}

async function settle<T>(
  ifLost: 'repeat' | 'retry' | 'tell',
  isMeant: () => boolean,
  send: () => Promise<Answer<T>>,
): Promise<Answer<T>> {
  const sentAt = Date.now();
  let answer = await sendFirst(send);
  if (ifLost === 'retry') return answer;
  while (isLost(answer)) {
    if (ifLost === 'tell') return unconfirmed;
    // What was set since then stands.
    if (!isMeant()) return forgotten;
    answer = await send();
    if (!isLost(answer)) break;
    if (Date.now() - sentAt > TOLD_AFTER) return unconfirmed;
    await pause();
  }
  return answer;
}

async function findOut<T>(truth: Truth<T>, name: string, send: () => Promise<Answer<T>>): Promise<Answer<T>> {
  const user = signedIn.id;
  const doubt = openDoubt(name);
  const known = doubt ? { ok: true as const, value: doubt.before } : await (truth.before?.() ?? nothing);
  if (!known.ok) return known;
  // Whoever else is signed in by now must not pay for it.
  if (signedIn.id !== user) return forgotten;
  const before = known.value;
  const find = () => truth.find(before);

  if (doubt) {
    // The next one of several equal gifts needn't look for the same.
    if (!truth.before) keepDoubt(name, null);
    const found = await lookUntil(doubt.openUntil, find);
    if (!found.ok || found.value !== undefined) keepDoubt(name, found.ok ? null : doubt);
    if (!found.ok) return unconfirmed;
    if (found.value !== undefined) return { ok: true, value: found.value, isEarlier: true };
  }

  const sentAt = Date.now();
  if (truth.before) keepDoubt(name, { before, openUntil: sentAt + ANSWERED_WITHIN });
  const answer = await sendFirst(send);
  if (!isLost(answer)) {
    keepDoubt(name, null);
    return answer;
  }
  // A backend that is this slow may do it at any time.
  const isSlow = Date.now() - sentAt > TOLD_AFTER;
  const found = await lookUntil(sentAt + TOLD_AFTER, find);
  if (found.ok && found.value !== undefined) {
    keepDoubt(name, null);
    return { ok: true, value: found.value };
  }
  // Not before: until its user is told, another tap is another gift, and no second try.
  keepDoubt(name, { before, openUntil: sentAt + SETTLED_AFTER });
  return found.ok && !isSlow ? notDone : unconfirmed;
}

/** Looks once at least, and goes on until then where it isn't there. */
async function lookUntil<T>(end: number, find: () => Promise<Answer<T | undefined>>) {
  const user = signedIn.id;
  const start = Date.now();
  for (;;) {
    const found = await find();
    // What somebody else has done says nothing.
    if (signedIn.id !== user) return forgotten;
    if (found.ok && found.value !== undefined) return found;
    // Without a network there is nothing to wait for.
    if (Date.now() > (found.ok ? end : Math.min(end, start + TOLD_AFTER))) return found;
    await pause();
  }
}

function openDoubt(name: string): Doubt | null {
  const kept = SpUtil.getObject(name);
  const doubt = kept && Doubt.fromJson(kept);
  return doubt && Date.now() - doubt.openUntil < DOUBT_ENDS_AFTER ? doubt : null;
}

function keepDoubt(name: string, doubt: Doubt | null): void {
  if (doubt) SpUtil.putObject(name, Doubt.toJson(doubt));
  else SpUtil.putString(name, null);
}

/** Without a network it never leaves the phone. */
async function sendFirst<T>(send: () => Promise<Answer<T>>): Promise<Answer<T>> {
  const isOffline = network.current() === 'none';
  const answer = await send();
  return isOffline && isLost(answer) ? notDone : answer;
}

const isLost = (answer: Answer<unknown>) => !answer.ok && answer.isLost === true;
const pause = () => new Promise((resolve) => setTimeout(resolve, AGAIN_AFTER));

const nothing: Answer<string[]> = { ok: true, value: [] };
const forgotten = { ok: false, message: '', isLost: true } as const;
const notDone = { ok: false, message: NETWORK_ERROR } as const;
const unconfirmed = { ok: false, message: UNCONFIRMED, isLost: true } as const;
