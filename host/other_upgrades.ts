// Many clients offer HTTP/2 with their first request ("Upgrade: h2c"), and are content with an answer as usual. Older
// versions of Node take every such offer for a socket, so the request goes in again without it.
import type { IncomingMessage, Server } from 'node:http';
import type { Duplex } from 'node:stream';
import { TLSSocket } from 'node:tls';

export function isForSocket({ headers }: IncomingMessage) {
  return headers.upgrade?.toLowerCase() === 'websocket';
}

export function answerAsUsual(
  server: Server,
  { method, url, httpVersion, rawHeaders }: IncomingMessage,
  connection: Duplex,
  head: Buffer,
) {
  const lines = [`${method} ${url} HTTP/${httpVersion}`];
  for (let i = 0; i < rawHeaders.length; i += 2) {
    if (rawHeaders[i].toLowerCase() !== 'upgrade') lines.push(`${rawHeaders[i]}: ${rawHeaders[i + 1]}`);
  }
  connection.unshift(Buffer.concat([Buffer.from([...lines, '', ''].join('\r\n'), 'latin1'), head]));
  server.emit(connection instanceof TLSSocket ? 'secureConnection' : 'connection', connection);
}
