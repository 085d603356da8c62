// Joins a browser's socket to one of another server, byte for byte. Proxy packages let the browser in before the other
// server has, hang up on servers that don't repeat the offered protocol, or can't name it for them.
import http, { type IncomingMessage } from 'node:http';
import https from 'node:https';
import type { Socket } from 'node:net';
import type { Duplex } from 'node:stream';
import { fromProtocol } from '../app/platform/socket_protocol';
import { headersFor } from './caller';
import { only } from './forward';

const HANDSHAKE_TIMEOUT = 15_000;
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
 * A browser drops a socket whose server doesn't repeat the protocol that it offered, and many servers don't, so the
 * answer repeats it for them.
 */
export function forwardSocket(request: IncomingMessage, browser: Duplex, head: Buffer, to: URL) {
  const offered = request.headers['sec-websocket-protocol'];
  const protocol = offered === undefined ? {} : readProtocol(offered);
  if (!protocol) {
    refuseSocket(browser, 400);
    return;
  }
  const secure = to.protocol === 'wss:';
  const upstream = (secure ? https : http).request({
    // Whatever one handshake leaves on its connection would become part of the next.
    agent: false,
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
  const patience = setTimeout(giveUp, HANDSHAKE_TIMEOUT);
  browser.on('close', giveUp);
  upstream.on('close', () => clearTimeout(patience));
  upstream.on('error', () => refuseSocket(browser, 502));
  upstream.on('response', ({ statusCode = 502 }) => {
    refuseSocket(browser, statusCode >= 400 ? statusCode : 502);
    upstream.destroy();
  });
  upstream.on('upgrade', (answer, server, first) => {
    clearTimeout(patience);
    browser.off('close', giveUp);
    server.on('error', () => browser.destroy());
    const headers = {
      ...UPGRADE,
      ...only(answer.headers, ...ANSWERED),
      ...(offered && { 'sec-websocket-protocol': offered.split(',')[0].trim() }),
    };
    const lines = Object.entries(headers).map(([name, value]) => `${name}: ${value}`);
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
  });
  upstream.end();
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
