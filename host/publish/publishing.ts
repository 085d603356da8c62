// /publish: takes what an anchor's phone records, and sends it to the media server as a live stream.
//
// Where to, the backend says: in the room's record, which it shows in full to the anchor alone. Nothing is remembered
// from one broadcast to the next, so a phone may come back to another host.
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { setTimeout as pause } from 'node:timers/promises';
import type { FastifyBaseLogger } from 'fastify';
import { type WebSocket, WebSocketServer } from 'ws';
import { textUnder } from '../../app/http/error_code';
import { isPassing } from '../../app/platform/passing_status';
import { BROADCAST, PUBLISH_PATH, READY_MADE, REFUSED, RETURNING } from '../../app/platform/publish_protocol';
import { type Caller, fetchFor } from '../caller';
import { refuseSocket } from '../forward_socket';
import type { KnownHosts } from '../known_hosts';
import { MB } from '../media/media_work';
import { Places } from '../media/places';
import { isPublicName } from '../public_address';
import { Refused } from '../refused';
import { type SignedIn, tokenOf } from '../signed_in';
import { PhoneStream } from './phone_stream';

const PATIENCE = 10_000;
/** So long (ms) after its end a connection is known, whose phone may come back. */
const REMEMBERED = 60_000;
/** So long (ms) a phone may come back for an answer that it hasn't waited for. */
const KEPT = 30_000;
const MOST_AT_ONCE = 200;
/** A phone that lost its network comes back before its old connection is given up. */
const MOST_OF_A_USER = 3;
/** With this code a backend that has too much to do refuses; its others stay. */
const BUSY = '01010';

export class Publishing {
  readonly #sockets = new WebSocketServer({
    noServer: true,
    maxPayload: 8 * MB,
    perMessageDeflate: false,
    handleProtocols: () => 'publish',
  });
  readonly #places = new Places(MOST_AT_ONCE, MOST_OF_A_USER);
  /** The newest connection of each broadcast. */
  readonly #newest = new Map<string, PhoneStream>();
  /** By user, where to broadcast. Kept until the phone is there, which gives up on a slow backend and comes back. */
  readonly #addresses = new Map<string, Promise<string>>();
  /** That the backend is being told of. */
  readonly #pauses = new Set<Promise<unknown>>();

  constructor(
    private readonly apiUrl: string,
    private readonly signedIn: SignedIn,
    private readonly known: KnownHosts,
    private readonly log: FastifyBaseLogger,
  ) {}

  isMeant({ url = '' }: IncomingMessage) {
    return url.split('?')[0] === PUBLISH_PATH;
  }

  async socket(request: IncomingMessage, browser: Duplex, head: Buffer) {
    try {
      const user = await this.signedIn.requireUser(request);
      const address = await (this.#addresses.get(user) ?? this.#askAddress(user, request));
      if (browser.destroyed) return;
      const leave = this.#places.take(user);
      browser.once('close', leave);
      const query = new URLSearchParams(request.url?.split('?')[1]);
      const broadcast = `${user} ${query.get(BROADCAST)}`;
      const before = this.#newest.get(broadcast);
      // The phone says that it is back as soon as it is connected.
      if (before) await before.hangUp(query.has(RETURNING));
      // The host that it was at may have broken down before it could tell of the pause.
      else if (query.has(RETURNING)) await this.#ask('room/pause', request, 'PUT').catch(() => {});
      this.#sockets.handleUpgrade(request, browser, head, (phone: WebSocket) => {
        const stream = new PhoneStream(phone, address, query.has(READY_MADE), () => this.#pause(request));
        stream.run(before);
        phone.once('message', () => this.#addresses.delete(user));
        this.#newest.set(broadcast, stream);
        const forget = () => this.#newest.get(broadcast) === stream && this.#newest.delete(broadcast);
        phone.once('close', () => setTimeout(forget, REMEMBERED).unref());
      });
    } catch (fault) {
      if (isFinal(fault)) this.#refuse(request, browser, head);
      else if (fault instanceof Refused) refuseSocket(browser, fault.statusCode);
      else {
        // Its phone tries again and again, and can't tell why.
        this.log.warn(fault, 'A broadcast has to wait');
        refuseSocket(browser, 502);
      }
    }
  }

  /** For good. A phone hears of no status, only that there is no connection, and would try again and again. */
  #refuse(request: IncomingMessage, browser: Duplex, head: Buffer) {
    this.#sockets.handleUpgrade(request, browser, head, (phone) => {
      phone.on('error', () => phone.terminate());
      phone.close(REFUSED);
    });
  }

  /** Done once the backend has heard that the broadcasts pause: their streams end with the host. */
  async close() {
    const phones = [...this.#sockets.clients];
    const left = phones.map((phone) => new Promise((resolve) => phone.once('close', resolve)));
    for (const phone of phones) phone.terminate();
    await Promise.all(left);
    await Promise.allSettled(this.#pauses);
  }

  async #pause(anchor: Caller) {
    const told = this.#tellPause(anchor);
    this.#pauses.add(told);
    await told.finally(() => this.#pauses.delete(told));
  }

  /** A backend that hasn't heard of it takes the stream's end, which follows, for that of the broadcast. */
  async #tellPause(anchor: Caller, giveUpAt = Date.now() + PATIENCE): Promise<void> {
    try {
      await this.#ask('room/pause', anchor, 'PUT');
    } catch (fault) {
      if (isFinal(fault) || Date.now() > giveUpAt) throw fault;
      await pause(1000);
      await this.#tellPause(anchor, giveUpAt);
    }
  }

  #askAddress(user: string, anchor: Caller): Promise<string> {
    const address = this.#addressOf(user, anchor);
    this.#addresses.set(user, address);
    const forget = () => this.#addresses.delete(user);
    address.then(() => setTimeout(forget, KEPT).unref(), forget);
    return address;
  }

  /** Of the user's own room; only anchors have one. */
  async #addressOf(user: string, anchor: Caller): Promise<string> {
    const path = `room?roomId=${encodeURIComponent(user)}`;
    const { pushUrl }: { pushUrl?: unknown } = JSON.parse(await this.#ask(path, anchor));
    const address = `${pushUrl}/${user}`;
    const server = streamServerIn(address);
    if (!server) throw new Refused(403);
    // On the open internet, the word of the room is enough.
    if (!(await this.known.hasName(server)) && !(await isPublicName(server))) {
      this.log.warn(
        `Broadcasts go to ${server}: no public address, and neither the configuration nor STREAM_HOSTS names it`,
      );
      throw new Refused(403);
    }
    return address;
  }

  /** What the backend says to it: to a pause anything, or nothing. */
  async #ask(path: string, anchor: Caller, method = 'GET'): Promise<string> {
    const answer = await fetchFor(anchor, this.apiUrl + path, {
      method,
      headers: { authorization: tokenOf(anchor) },
      signal: AbortSignal.timeout(PATIENCE),
    });
    const said = await answer.text();
    if (answer.status === 200 || answer.status === 204) return said;
    // 401: of its user `signedIn` knows better, as one of several backend servers may refuse all while it starts anew.
    const mayChange = isPassing(answer.status) || answer.status === 401 || textUnder('code', said) === BUSY;
    throw new Refused(mayChange ? 502 : 403);
  }
}

/** Another try would end the same way. */
function isFinal(fault: unknown) {
  return fault instanceof Refused && (fault.statusCode === 401 || fault.statusCode === 403);
}

/** The name of the server, if it is the address of a live stream. */
function streamServerIn(address: string): string | undefined {
  return /^rtmps?:\/\//.test(address) && URL.canParse(address) ? new URL(address).hostname : undefined;
}
