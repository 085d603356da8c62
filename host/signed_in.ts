// Who sent a request. The backend knows whom a token belongs to; its answers are kept for a short while.
//
//   const user = await signedIn.requireUser(request);   // the id
//
// A request carries the token as `Authorization`. Browsers let no page set headers of a WebSocket, so there the token
// is one of the offered protocols, which the upgrade answers with the other one:
//
//   new WebSocket(address, ['publish', `token.${base64url(token)}`])
//
// Ask before the upgrade is accepted: `await` in the `upgrade` listener, then `refuseSocket(socket, statusCode)`.
import type { IncomingMessage } from 'node:http';
import { setTimeout as pause } from 'node:timers/promises';
import { textUnder } from '../app/http/error_code';
import { type Caller, fetchFor } from './caller';
import { Refused } from './refused';

const FRESH = 30_000;
/** Of the tokens known at once; older ones are asked about again. */
const MOST_KNOWN = 10_000;
const PATIENCE = 10_000;
/** With this code some backends refuse a token that has expired. */
const EXPIRED = '01007';
/** Or frozen. */
const SIGNED_OUT = [401, 423];
/** After so long (ms) a refusal is doubted: one of several backend servers may refuse all while it starts anew. */
const SECOND_LOOK = 500;

export class SignedIn {
  readonly #known = new Map<string, { user: Promise<string | null>; until: number }>();

  constructor(
    private readonly apiUrl: string,
    private readonly now = () => performance.now(),
  ) {}

  /** Refuses those who aren't signed in (401), and everybody while the backend doesn't say (502). */
  async requireUser(request: Caller): Promise<string> {
    const user = await this.userOf(request).catch(() => {
      throw new Refused(502);
    });
    if (!user) throw new Refused(401);
    return user;
  }

  /** Null for somebody who isn't signed in. Rejects when the backend doesn't say. */
  async userOf(request: Caller): Promise<string | null> {
    const token = tokenOf(request);
    if (!token) return null;
    const known = this.#known.get(token);
    if (known && this.now() < known.until) return known.user;
    this.#known.delete(token);
    const user = this.#ask(token, request).then(
      (id) => id ?? pause(SECOND_LOOK).then(() => this.#ask(token, request)),
    );
    this.#known.set(token, { user, until: this.now() + FRESH });
    if (this.#known.size > MOST_KNOWN) this.#known.delete(this.#known.keys().next().value ?? '');
    const forget = () => {
      if (this.#known.get(token)?.user === user) this.#known.delete(token);
    };
    user.then((id) => id === null && forget(), forget);
    return user;
  }

  async #ask(token: string, caller: Caller): Promise<string | null> {
    const answer = await fetchFor(caller, `${this.apiUrl}user`, {
      headers: { authorization: token },
      signal: AbortSignal.timeout(PATIENCE),
    });
    const said = await answer.text();
    // Any other refusal says nothing of the user: what stands before the backend refuses, too.
    if (SIGNED_OUT.includes(answer.status) || textUnder('code', said) === EXPIRED) return null;
    const { id }: { id?: unknown } = answer.status === 200 ? JSON.parse(said) : {};
    if (id) return String(id);
    throw new Error(`The backend answered ${answer.status}`);
  }
}

/** Empty when there is none. */
export function tokenOf({ headers }: Pick<IncomingMessage, 'headers'>): string {
  return headers.authorization || offeredToken(headers['sec-websocket-protocol']);
}

function offeredToken(protocols = ''): string {
  const [, token = ''] = /(?:^|[\s,])token\.([\w-]+)/.exec(protocols) ?? [];
  return Buffer.from(token, 'base64url').toString();
}
