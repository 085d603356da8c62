// Ends the host without cutting anybody off. Who waits for an answer gets it; sockets and streams, which would go on for
// ever, are ended at once, so that their phones come back to another host.
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Http2Session } from 'node:http2';
import { Server, type Socket } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import type { FastifyInstance } from 'fastify';
import { isForSocket } from './other_upgrades';

/** In milliseconds. Most of those who stop a server end it by force after 30 seconds. */
const LONGEST = 25_000;
/** For the rest of answers that don't say how long they are, and for the backend to tell viewers of a pause. */
const REST = 1_000;
/** For what the host closes behind itself. */
const LAST = 3_000;

/** To be called before the host listens. Returns what stops it. */
export function stopper(host: FastifyInstance) {
  const answers = new Set<ServerResponse>();
  const sockets = new Set<Socket>();
  const sessions = new Set<Http2Session>();
  let isStopping = false;
  const remember = <T extends NodeJS.EventEmitter>(all: Set<T>, one: T) => {
    all.add(one);
    one.once('close', () => all.delete(one));
  };
  host.server.prependListener('request', (_request: IncomingMessage, answer: ServerResponse) => {
    remember(answers, answer);
    if (isStopping) answer.shouldKeepAlive = false;
  });
  host.server.on('upgrade', (request: IncomingMessage, socket: Socket) => {
    if (!isForSocket(request)) return;
    // Proxies dial on connections that they have kept, too, and then try another host.
    if (isStopping) socket.destroy();
    else remember(sockets, socket);
  });
  host.server.on('session', (session: Http2Session) => remember(sessions, session));

  return async () => {
    const end = Date.now() + LONGEST - LAST;
    isStopping = true;
    // The port is free from here on. Idle connections stay: a proxy may just be writing its next request to one.
    Server.prototype.close.call(host.server);
    for (const answer of answers) answer.shouldKeepAlive = false;
    for (const session of sessions) session.close();
    const open = sockets.size;
    await host.getDecorator<() => Promise<void>>('pauseBroadcasts')();
    // Viewers hear of a pause as long as they are connected; later, they would only see the stream's end.
    if (sockets.size < open) await pause(REST);
    for (const socket of sockets) socket.destroySoon();
    await pause(answers.size > 0 ? REST : 0);
    while ([...answers].some((answer) => !isStream(answer)) && Date.now() < end) await pause(50);
    // HTTP/2 would wait for its streams.
    for (const session of sessions) session.destroy();
    // Phones that hold a connection and ask for nothing would keep it open.
    await Promise.race([host.close(), pause(LAST)]);
  };
}

function isStream(answer: ServerResponse) {
  return answer.headersSent && !answer.hasHeader('content-length');
}
