// Joins a browser's socket to one of another server, byte for byte. Proxy packages let the browser in before the other
// server has, hang up on servers that don't repeat the offered protocol, or can't name it for them.
import http, { type IncomingHttpHeaders, type IncomingMessage, type OutgoingHttpHeaders } from 'node:http';
import https from 'node:https';
import type { Socket } from 'node:net';
import type { Duplex } from 'node:stream';
import { fromProtocol } from '../app/platform/socket_protocol';
import { headersFor } from './caller';
import { only } from './forward';
import { lookupKnown } from './lookup';

const HANDSHAKE_TIMEOUT = 15_000;
/** Where another address is still to be tried. */
const PATIENCE_WITH_OTHERS = 4_000;
const GOODBYE = 2_000;
/** For a side that reads nothing of what waits for it. */
const STUCK_AFTER = 60_000;

const ASKED = [
  'sec-websocket-key',
  'sec-websocket-version',
  'sec-websocket-protocol',
  'sec-websocket-extensions',
];
const ANSWERED = ['sec-websocket-accept', 'sec-websocket-extensions'];
const UPGRADE = { connection: 'Upgrade', upgrade: 'websocket' };

/**
 * Joins it to the first of the addresses that lets it in, and tells which that was. A browser drops a socket whose
 * server doesn't repeat the protocol that it offered, and many servers don't, so the answer repeats it for them.
 */
export async function forwardSocket(
  request: IncomingMessage,
  browser: Duplex,
  head: Buffer,
  addresses: readonly URL[],
): Promise<URL | undefined> {
  const offered = request.headers['sec-websocket-protocol'];
  const protocol = offered === undefined ? {} : readProtocol(offered);
  let status = protocol ? 502 : 400;
  for (const to of protocol ? addresses : []) {
    const patience = to === addresses.at(-1) ? HANDSHAKE_TIMEOUT : PATIENCE_WITH_OTHERS;
    const answer = await shakeHands(request, browser, to, { ...protocol }, patience);
    if (typeof answer !== 'number') {
      join(request, browser, head, answer);
      return to;
    }
    // What a server has said tells more than that another isn't there.
    if (answer !== 502) status = answer;
    if (browser.destroyed) return undefined;
  }
  refuseSocket(browser, status);
  return undefined;
}

interface Accepted {
  headers: IncomingHttpHeaders;
  server: Socket;
  /** What the server has said already. */
  first: Buffer;
}

/** Resolves with the status for the browser where the server doesn't let it in. */
function shakeHands(
  request: IncomingMessage,
  browser: Duplex,
  to: URL,
  protocol: OutgoingHttpHeaders,
  patience: number,
): Promise<Accepted | number> {
  const secure = to.protocol === 'wss:';
  const upstream = (secure ? https : http).request({
    // Whatever one handshake leaves on its connection would become part of the next.
    agent: false,
    lookup: lookupKnown,
    protocol: secure ? 'https:' : 'http:',
    hostname: to.hostname.replace(/^\[|\]$/g, ''),
    port: to.port,
    path: to.pathname + to.search,
    headers: headersFor(request, {
      ...only(request.headers, 'user-agent', ...ASKED),
      ...protocol,
      ...UPGRADE,
      host: to.host,
    }),
  });
  const giveUp = () => upstream.destroy(new Error('Nobody waits for this handshake'));
  const late = setTimeout(giveUp, patience);
  browser.on('close', giveUp);
  const settle = () => {
    clearTimeout(late);
    browser.off('close', giveUp);
  };
  upstream.on('close', settle);
  return new Promise((resolve) => {
    upstream.on('error', () => resolve(502));
    upstream.on('response', ({ statusCode = 502 }) => {
      resolve(statusCode >= 400 ? statusCode : 502);
      upstream.destroy();
    });
    upstream.on('upgrade', ({ headers }, server, first) => {
      settle();
      server.on('error', () => browser.destroy());
      resolve({ headers, server, first });
    });
    upstream.end();
  });
}

function join(request: IncomingMessage, browser: Duplex, head: Buffer, { headers, server, first }: Accepted) {
  const offered = request.headers['sec-websocket-protocol'];
  const answer = {
    ...UPGRADE,
    ...only(headers, ...ANSWERED),
    ...(offered && { 'sec-websocket-protocol': offered.split(',')[0].trim() }),
  };
  const lines = Object.entries(answer).map(([name, value]) => `${name}: ${value}`);
  browser.write(['HTTP/1.1 101 Switching Protocols', ...lines, '', ''].join('\r\n'));
  browser.write(first);
  server.write(head);
  for (const socket of [server, request.socket]) {
    socket.setNoDelay(true);
    socket.setKeepAlive(true, 30_000);
    endWhenStuck(socket);
  }
  server.on('close', () => hangUp(browser));
  browser.on('close', () => hangUp(server));
  browser.pipe(server).pipe(browser);
}

/** The header as the other server is to get it; null for what can't stand in one. */
function readProtocol(offered: string) {
  try {
    const protocol = fromProtocol(offered);
    http.validateHeaderValue('sec-websocket-protocol', protocol);
    return { 'sec-websocket-protocol': protocol };
  } catch {
    return null;
  }
}

export function refuseSocket(browser: Duplex, status: number) {
  hangUp(
    browser,
    `HTTP/1.1 ${status} ${http.STATUS_CODES[status] ?? ''}\r\nConnection: close\r\nContent-Length: 0\r\n\r\n`,
  );
}

/** Still delivers what is on its way, such as the reason for closing, but doesn't wait for long. */
function hangUp(socket: Duplex, lastWords = '') {
  socket.unpipe();
  socket.end(lastWords);
  // Of one that isn't read, nobody hears that the other side has closed it.
  socket.resume();
  const patience = setTimeout(() => socket.destroy(), GOODBYE);
  socket.once('close', () => clearTimeout(patience));
}

/** One that is merely silent stays. */
function endWhenStuck(socket: Socket) {
  socket.removeAllListeners('timeout');
  socket.setTimeout(STUCK_AFTER, () => {
    if (socket.writableLength > 0) socket.destroy();
  });
}
