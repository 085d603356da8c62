// What becomes of a request that changes something at the backend. Beside "done" and "refused" it has a third end:
// its answer was lost, and nobody knows. Every `ask.post`, `ask.put` and `ask.delete` goes through here:
//
// - the same one under way is joined, not sent twice;
// - a lost answer is looked up, or the request repeated, as its caller says; only then its end is told;
// - where nobody knows yet, the next try first looks for this one; also after a restart of the app; with
//   a `Truth.before` or `trace` it does so while this one is under way in another window;
// - once somebody else is signed in, the answer isn't theirs: whoever waits gets none, and says nothing.
//
// `utils/awaited_writes.ts` shows that it is still being done.
import { when } from 'mobx';
import { OnWriteEvent } from '../eventbus/events';
import { HotEventBusUtils } from '../eventbus/event_bus_util';
import { type RecordOf, always, int, record, texts } from '../model/codec';
import { growingPause } from '../platform/growing_pause';
import { network } from '../platform/network';
import { serviceTime } from '../platform/service_time';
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
  /**
   * What the request has made of it, or undefined when it hasn't been done. What was made after `until` (ms, by the
   * service's clock) is of something else.
   */
  find: (before: string[], until: number) => Promise<Answer<T | undefined>>;
  /** For what several others may look like, see `utils/ledger.ts`. Without it, `before` alone tells them apart. */
  trace?: Trace;
}

/** What the phone keeps of a request until its end is known. */
export interface Trace {
  /** Of an earlier one like it, which this one may repeat. */
  open(): Doubt | null;
  /** It is on its way from here on. */
  begin(doubt: Doubt): void;
  /** Its user is told that nobody knows. Until then another tap on a gift is another gift, and no second try. */
  leave(doubt: Doubt): void;
  end(isDone: boolean): void;
}

export interface WriteOptions<T> {
  /**
   * What follows when the answer is lost.
   * `repeat`: it says how something shall stand, and is sent again. So are PUT and DELETE, unless told otherwise.
   * `retry`: it changes nothing that its user minds, who just tries again.
   * `tell`: its user hears that nobody knows, and whoever tries again may do it twice. So it is with POST, unless told
   * otherwise.
   */
  ifLost?: 'repeat' | 'retry' | 'tell' | Truth<T>;
  /** What the refusal of a repeated one means: the first has worked. Without it, nobody knows. */
  whenRefusedAgain?: () => T;
  /** For what the phone keeps of its user: runs as soon as it is done, also when somebody else is signed in by then. */
  onDone?: () => void;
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

/** With these the backend refuses what it has done already; others are about the user, or the pace. */
const OBJECTIONS = [400, 404, 409, 410];

/** What is kept of a request whose end isn't known. */
const Doubt = record('Doubt', {
  before: always(texts),
  /** Until then the backend may still carry it out. */
  openUntil: always(int),
});
export type Doubt = RecordOf<typeof Doubt> & {
  /** Its user has tried again, and heard once more that nobody knows. The next try isn't held up by it. */
  isToldAgain?: boolean;
};

/** A phone's own clock may be set anew in the middle. */
const now = () => serviceTime.present();

const underWay = new Map<string, Promise<Answer<unknown>>>();
/** The latest request about each thing. */
const latest = new Map<string, string>();
/** The things of which nobody knows whether that has worked. */
const doubtful = new Set<string>();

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
    return ownAnswer(user, same as Promise<Answer<T>>);
  }

  if (latest.get(thing) !== key) doubtful.delete(thing);
  latest.set(thing, key);
  const isMeant = () => latest.get(thing) === key && signedIn.id === user;
  const sent =
    typeof ifLost === 'object'
      ? findOut(ifLost, ifLost.trace ?? traceOf(ifLost.before ? key : thing), send)
      : ifLost === 'repeat'
        ? repeat(thing, isMeant, send, options.whenRefusedAgain)
        : sendOnce(ifLost, send);
  const settled = sent
    .then((end) => {
      if (end.ok) options.onDone?.();
      return end;
    })
    .finally(() => {
      if (underWay.get(key) === settled) underWay.delete(key);
    });
  underWay.set(key, settled);
  const answer = ownAnswer(user, settled);
  if (!isQuiet) HotEventBusUtils.fire(new OnWriteEvent(answer));
  return answer;
}

/** Whoever else signs in has nothing to do with it, and doesn't wait for it. */
function ownAnswer<T>(user: string, settled: Promise<Answer<T>>): Promise<Answer<T>> {
  return new Promise((resolve) => {
    const stop = when(
      () => signedIn.user !== null && signedIn.id !== user,
      () => resolve(forgotten),
    );
    void settled.then(resolve).finally(stop);
  });
}

async function sendOnce<T>(ifLost: 'retry' | 'tell', send: () => Promise<Answer<T>>): Promise<Answer<T>> {
  const answer = await sendFirst(send);
  return ifLost === 'tell' && isLost(answer) ? unconfirmed : answer;
}

async function repeat<T>(
  thing: string,
  isMeant: () => boolean,
  send: () => Promise<Answer<T>>,
  whenRefusedAgain: WriteOptions<T>['whenRefusedAgain'],
): Promise<Answer<T>> {
  const sentAt = now();
  let answer = await sendFirst(send);
  while (isLost(answer)) {
    if (isBusy(answer)) await breather();
    // What was set since then stands.
    if (!isMeant()) return forgotten;
    doubtful.add(thing);
    answer = await send();
    if (!isLost(answer)) break;
    if (now() - sentAt > TOLD_AFTER) return unconfirmed;
    await pause();
  }
  const isAnswered = answer.ok || answer.status !== undefined;
  const isRepeated = isAnswered && doubtful.has(thing);
  // Where the backend can't be reached now, the first one stays open.
  if (answer.ok || (isAnswered && answer.status !== 503)) doubtful.delete(thing);
  if (answer.ok || !isRepeated) return answer;
  const isObjection = OBJECTIONS.includes(answer.status ?? 0);
  return isObjection && whenRefusedAgain ? { ok: true, value: whenRefusedAgain() } : unconfirmed;
}

async function findOut<T>(truth: Truth<T>, trace: Trace, send: () => Promise<Answer<T>>): Promise<Answer<T>> {
  const user = signedIn.id;
  const doubt = trace.open();
  const known = doubt ? { ok: true as const, value: doubt.before } : await (truth.before?.() ?? nothing);
  // Nothing has been sent yet. Rows that can't be read are no reason not to: nobody takes them for the new one.
  if (!known.ok && !known.rowsSent) return { ok: false, message: known.message };
  // Whoever else is signed in by now must not pay for it.
  if (signedIn.id !== user) return forgotten;
  const before = known.ok ? known.value : [];

  if (doubt) {
    const found = await lookUntil(user, doubt.openUntil, truth, before);
    if (found.ok && found.value !== undefined) {
      trace.end(true);
      return { ok: true, value: found.value, isEarlier: true };
    }
    if (found.ok) trace.end(false);
    else if (found === forgotten || !doubt.isToldAgain) {
      trace.leave({ ...doubt, isToldAgain: found !== forgotten });
      return unconfirmed;
    }
  }

  const sentAt = now();
  if (truth.before || truth.trace) trace.begin({ before, openUntil: sentAt + ANSWERED_WITHIN });
  const answer = await sendFirst(send);
  if (!isLost(answer)) {
    trace.end(answer.ok);
    return answer;
  }
  // A backend that is this slow may do it at any time.
  const isSlow = now() - sentAt > TOLD_AFTER;
  if (isBusy(answer)) await breather();
  const found = await lookUntil(user, sentAt + TOLD_AFTER, truth, before);
  if (found.ok && found.value !== undefined) {
    trace.end(true);
    return { ok: true, value: found.value };
  }
  trace.leave({ before, openUntil: Math.max(sentAt + SETTLED_AFTER, now() + TOLD_AFTER) });
  return found.ok && !isSlow ? notDone : unconfirmed;
}

/** Looks once at least, and goes on until then where it isn't there. */
async function lookUntil<T>(user: string, end: number, { find }: Truth<T>, before: string[]) {
  const start = now();
  for (;;) {
    // What somebody else has done says nothing.
    if (signedIn.id !== user) return forgotten;
    const found = await find(before, end + ANSWERED_WITHIN);
    if (signedIn.id !== user) return forgotten;
    if (found.ok && found.value !== undefined) return found;
    // Without a network there is nothing to wait for.
    if (isBusy(found) || now() > (found.ok ? end : Math.min(end, start + TOLD_AFTER))) return found;
    // Nothing stays open for so long: the clock has been set anew.
    if (end - now() > 2 * ANSWERED_WITHIN) return found;
    await pause();
  }
}

/** One for all that are equal: the next one isn't sent before it is known what became of the last. */
function traceOf(name: string): Trace {
  const keep = (doubt: Doubt) => SpUtil.putObject(name, Doubt.toJson(doubt));
  return {
    open() {
      const kept = SpUtil.getObject(name);
      const doubt = kept && Doubt.fromJson(kept);
      return doubt && now() - doubt.openUntil < DOUBT_ENDS_AFTER ? doubt : null;
    },
    begin: keep,
    leave: keep,
    end: () => SpUtil.putString(name, null),
  };
}

/** Without a network it never leaves the phone. */
async function sendFirst<T>(send: () => Promise<Answer<T>>): Promise<Answer<T>> {
  const isOffline = network.isOffline();
  const answer = await send();
  return isOffline && isLost(answer) ? notDone : answer;
}

const isLost = (answer: Answer<unknown>) => !answer.ok && answer.isLost === true;
/** A server on the way has too much to do. Of a backend that it can't reach, the host says so: then nothing is lost. */
const isBusy = (answer: Answer<unknown>) => isLost(answer) && !answer.ok && answer.status === 503;
const pause = (time = AGAIN_AFTER) => new Promise((resolve) => setTimeout(resolve, time));
/** After it there is time for one more question, which each phone asks at another moment. */
const breather = () => pause(TOLD_AFTER + growingPause(0, AGAIN_AFTER, AGAIN_AFTER));

const nothing: Answer<string[]> = { ok: true, value: [] };
const forgotten = { ok: false, message: '', isLost: true } as const;
const notDone = { ok: false, message: NETWORK_ERROR } as const;
const unconfirmed = { ok: false, message: UNCONFIRMED, isLost: true } as const;
