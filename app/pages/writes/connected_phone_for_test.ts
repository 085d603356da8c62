// A phone with the simulated backend behind a network that loses, delays and refuses what a test names.
import { vi } from 'vitest';
import { createBackend } from '../../../backend/server';
import type { Member } from '../../../backend/world/members';
import { rowsOf } from '../../http/ask';
import { signedIn } from '../../http/signed_in';
import { UserInfo } from '../../model/user_info';
import type { Reader } from '../../platform/host';
import { reply, replyText } from '../../platform/reply_for_test';
import { type Exchange, type Reply, send } from '../../platform/transport';
import { startPhone } from '../phone_for_test';

/** How the network and the backend treat the next request of a kind. */
interface Fate {
  isRefused?: boolean;
  /** How long the backend works on it, in ms. */
  delay?: number;
  /** The backend gets it. */
  arrives?: boolean;
  /** The phone gets the answer. */
  isAnswered?: boolean;
  /** What stands before the backend gives this answer of its own, and hands the request on or not (`arrives`). */
  gateway?: Pick<Reply, 'status' | 'contentType'> & { text: string };
  /** The backend refuses the same request once it has carried it out. */
  isOnceOnly?: boolean;
  /** The connection breaks at once, and the backend works on. */
  isCutOff?: boolean;
  /** After it nothing passes any more. */
  endsNetwork?: boolean;
}

export const REFUSAL = '稍后再试';
export const REPEATED = '不能重复';

/** The backend's connections need the others. */
const FAKED = ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] as const;
const STEP = 500;

let server: Awaited<ReturnType<typeof createBackend>>['server'];
export let backend: Awaited<ReturnType<typeof createBackend>>['services'];
let origin = '';
let working = 0;
let fates: { request: string; fate: Fate }[] = [];
/** What the backend doesn't do again. */
let finished: string[] = [];
let isCut = false;
let done: string[] = [];
let phones = 0;

export async function startBackend(): Promise<void> {
  ({ server, services: backend } = await createBackend());
  backend.rooms.crowdTalks = false;
  backend.messages.membersAnswer = false;
  origin = await server.listen({ port: 0, host: '127.0.0.1' });
}
export const stopBackend = () => server.close();

/** Somebody new, who is signed in on the phone. */
export async function startConnectedPhone(): Promise<Member> {
  await startPhone();
  vi.useRealTimers();
  // Far from midnight, when tasks begin anew.
  vi.useFakeTimers({ toFake: [...FAKED], now: new Date().setHours(12, 0, 0, 0) });
  fates = [];
  done = [];
  finished = [];
  isCut = false;
  vi.mocked(send).mockImplementation(exchange);
  const { members } = backend.world;
  const member = members.register('86', `1370000${String(++phones).padStart(4, '0')}`);
  member.purse.change('gold', 10_000, 'recharge', unixNow());
  member.purse.change('silver', 10_000, 'task', unixNow());
  const { id, username, phone, area, purse } = member;
  const { gold, silver } = purse;
  signedIn.save(UserInfo.create({ id, username, phone, area, gold, silver, token: members.signIn(member) }));
  return member;
}

const unixNow = () => Math.floor(Date.now() / 1000);

/** `request` is "METHOD path". */
export function nextMeets(request: string, fate: Fate): void {
  fates.push({ request, fate });
}

/** How often the backend has done what was asked of it. */
export const carriedOut = (request: string) => done.filter((each) => each === request).length;

/** As the app reads it. */
export async function fetched<T>(path: string, read: (json: unknown) => T): Promise<T> {
  const answer = await fetch(`${origin}/${path}`, { headers: { authorization: signedIn.token } });
  return read(await answer.json());
}

export const firstOf =
  <T>(record: Reader<T>) =>
  (json: unknown): T =>
    rowsOf(record)(json)[0];

export function mendNetwork(): void {
  isCut = false;
}

const nameOf = (method: string, path: string) => `${method} ${path.slice(1).replace(/\?.*/, '')}`;

async function exchange({ method, url, headers, body }: Exchange): Promise<Reply | null> {
  const path = url.replace(/^\/api/, '');
  const place = fates.findIndex(({ request }) => request === nameOf(method, path));
  const fate: Fate = place < 0 ? {} : fates.splice(place, 1)[0].fate;
  const {
    isRefused = false,
    delay = 50,
    arrives = true,
    isAnswered = true,
    endsNetwork = false,
    isCutOff = false,
    isOnceOnly = false,
    gateway,
  } = fate;
  if (isCut) return null;
  if (endsNetwork) isCut = true;
  const worked = new Promise((resolve) => setTimeout(resolve, delay));
  if (isCutOff) {
    void worked.then(() => carryOut(method, path, headers, body));
    return null;
  }
  await worked;
  const request = `${method} ${path} ${String(body)}`;
  if (finished.includes(request)) return reply({ message: REPEATED }, 400);
  if (isOnceOnly) finished.push(request);
  if (isRefused) return reply({ message: REFUSAL }, 400);
  if (body instanceof FormData) return reply({ path: `upload/${Date.now()}.jpg` });
  const answer = arrives ? await carryOut(method, path, headers, body) : null;
  if (gateway) return { ...replyText(gateway.text, gateway.status), contentType: gateway.contentType };
  return isAnswered ? answer : null;
}

async function carryOut(method: string, path: string, headers: Record<string, string>, body: unknown) {
  working += 1;
  try {
    const answer = await fetch(`${origin}${path}`, {
      method,
      headers: { ...headers, 'content-type': 'application/json' },
      body: typeof body === 'string' ? body : undefined,
    });
    if (answer.ok) done.push(nameOf(method, path));
    return replyText(await answer.text(), answer.status);
  } finally {
    working -= 1;
  }
}

/** Lets time pass on the phone; what the backend has to do takes none. */
export async function pass(milliseconds: number): Promise<void> {
  for (let left = milliseconds; left > 0; left -= STEP) {
    await vi.advanceTimersByTimeAsync(Math.min(left, STEP));
    do await new Promise((resolve) => setImmediate(resolve));
    while (working > 0);
  }
}
