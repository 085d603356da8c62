// /relay/<scheme>/<host>/<path>: reaches for the app what its page may not: plain http and sockets of other servers.
// Streams and pictures are only fetched; nothing is sent but the files of chats.
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import type { FastifyBaseLogger, FastifyReply, FastifyRequest } from 'fastify';
import { forward, relocated, without } from './forward';
import { forwardSocket, refuseSocket } from './forward_socket';
import type { KnownHosts } from './known_hosts';
import { sandboxed } from './sandbox';

// What the app's page would run as its own code if it came from its own origin.
const CODE = ['script', 'style', 'worker', 'sharedworker', 'serviceworker'];

export class Relay {
  /** The scheme by which each host was reached. */
  readonly #lastWay = new Map<string, string>();

  constructor(
    private readonly known: KnownHosts,
    private readonly log: Pick<FastifyBaseLogger, 'warn'>,
  ) {}

  async request(request: FastifyRequest, reply: FastifyReply) {
    const to = relayTarget(request.url);
    const purpose = String(request.headers['sec-fetch-dest']);
    if (
      !to ||
      !to.protocol.startsWith('http') ||
      CODE.includes(purpose) ||
      !(await this.isAllowed(request.method, to))
    ) {
      return reply.code(403).send();
    }
    const isUpload = request.method === 'POST';
    // It shows under the app's own address, so no redirect may bring a stranger's.
    const isPage = request.headers.accept?.includes('text/html');
    return forward(request, reply, to.origin, to.pathname.slice(1) + to.search, {
      isStream: !isUpload && !isPage,
      // The token is for the backend, whose files of chats have an address of their own.
      requestHeaders: (headers) => (isUpload ? headers : without(headers, 'authorization')),
      responseHeaders: (headers) => sandboxed(relocated(headers, to, relayPath)),
    });
  }

  private async isAllowed(method: string, to: URL) {
    if (method === 'POST') return this.known.takesFiles(to);
    return ['GET', 'HEAD'].includes(method) && this.isKnown(to);
  }

  private async isKnown({ host }: URL) {
    const isKnown = await this.known.has(host);
    if (!isKnown) this.log.warn({ host }, 'Refused: neither the backend nor STREAM_HOSTS names this host');
    return isKnown;
  }

  async socket(request: IncomingMessage, browser: Duplex, head: Buffer) {
    const to = relayTarget(request.url ?? '');
    if (!to || !to.protocol.startsWith('ws') || !(await this.isKnown(to))) refuseSocket(browser, 403);
    else if (!browser.destroyed) {
      const reached = await forwardSocket(request, browser, head, this.#waysTo(to));
      if (reached) this.#lastWay.set(to.host, reached.protocol);
    }
  }

  /**
   * The configuration names the rooms' chat without saying whether it is a secure one, and tokens pass there: it is
   * tried as one first, and one that was secure stays so.
   */
  #waysTo(plain: URL): URL[] {
    if (plain.protocol === 'wss:') return [plain];
    const secure = new URL(plain);
    secure.protocol = 'wss:';
    const last = this.#lastWay.get(plain.host);
    if (last === 'wss:') return [secure];
    return last ? [plain, secure] : [secure, plain];
  }
}

function relayTarget(path: string) {
  const [, scheme, rest] = /^\/relay\/(https?|wss?)\/([^/?].*)$/.exec(path) ?? [];
  return scheme && URL.canParse(`${scheme}://${rest}`) ? new URL(`${scheme}://${rest}`) : undefined;
}

/** A redirect is judged anew, when the phone comes back with it. */
const relayPath = ({ protocol, host, pathname, search }: URL) =>
  `/relay/${protocol.slice(0, -1)}/${host}${pathname}${search}`;
