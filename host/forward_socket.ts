// Joins a browser's socket to one of another server, byte for byte. Proxy packages let the browser in before the other
// server has, hang up on servers that don't repeat the offered protocol, or can't name it for them.
import http, { type IncomingMessage } from 'node:http';
import https from 'node:https';
import type { Duplex } from 'node:stream';
import { client, without } from './forward';

const HANDSHAKE_TIMEOUT = 15_000;

/**
 * A browser drops a socket whose server doesn't repeat the protocol that it offered, and many servers don't, so the
 * answer repeats it for them.
 */
export function forwardSocket(request: IncomingMessage, browser: Duplex, head: Buffer, to: URL) {
  const secure = to.protocol === 'wss:';
  const upstream = (secure ? https : http).request({
    protocol: secure ? 'https:' : 'http:',
    hostname: to.hostname.replace(/^\[|\]$/g, ''),
    port: to.port,
    path: to.pathname + to.search,
    headers: {
      ...without(request.headers, 'cookie', 'origin'),
      host: to.host,
      'x-forwarded-for': client(request),
    },
    timeout: HANDSHAKE_TIMEOUT,
  });
  const giveUp = () => upstream.destroy();
  browser.on('close', giveUp);
  upstream.on('timeout', giveUp);
  upstream.on('error', () => refuseSocket(browser, 502));
  upstream.on('response', (answer) => {
    answer.resume();
    const { statusCode = 502 } = answer;
    refuseSocket(browser, statusCode >= 400 ? statusCode : 502);
  });
  upstream.on('upgrade', (answer, server, first) => {
    browser.off('close', giveUp);
    server.on('error', () => browser.destroy());
    const offered = request.headers['sec-websocket-protocol'];
    const lines = Object.entries(answer.headers).filter(([name]) => name !== 'set-cookie');
    if (offered && !answer.headers['sec-websocket-protocol']) {
      lines.push(['sec-websocket-protocol', offered.split(',')[0].trim()]);
    }
    browser.write(
      ['HTTP/1.1 101 Switching Protocols', ...lines.map(([name, value]) => `${name}: ${value}`), '', ''].join(
        '\r\n',
      ),
    );
    browser.write(first);
    server.write(head);
    for (const socket of [server, request.socket]) {
      socket.setTimeout(0);
      socket.setNoDelay(true);
      socket.setKeepAlive(true, 30_000);
    }
    // `end` still delivers what is on its way, such as the reason for closing.
    server.on('close', () => browser.end());
    browser.on('close', () => server.end());
    browser.pipe(server).pipe(browser);
  });
  upstream.end();
}

export function refuseSocket(browser: Duplex, status: number) {
  // Without the destroying, a client that never hangs up would hold the connection.
  browser.once('finish', () => browser.destroy());
  browser.end(
    `HTTP/1.1 ${status} ${http.STATUS_CODES[status]}\r\nConnection: close\r\nContent-Length: 0\r\n\r\n`,
  );
}
