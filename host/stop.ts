// Ends the host without cutting anybody off. Who waits for an answer gets it; sockets and streams, which would go on for
// ever, are ended at once, so that their phones come back to another host.
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Http2Session } from 'node:http2';
import type { Socket } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import type { FastifyInstance } from 'fastify';
import { isForSocket } from './other_upgrades';

/** In milliseconds. Most of those who stop a server end it by force after 30 seconds. */
const LONGEST = 25_000;
/** For the rest of answers that don't say how long they are. */
const REST = 1_000;
/** For what the host closes behind itself. */
const LAST = 3_000;

/** To be called before the host listens. Returns what stops it. */
export function stopper(host: FastifyInstance) {
  const answers = new Set<ServerResponse>();
  const sockets = new Set<Socket>();
  const sessions = new Set<Http2Session>();
  let isStopping = false;
  /** Comes last: what the host still has to say has been said by then. */
  const said = new Promise<void>((resolve) => host.addHook('preClose', async () => resolve()));
  const remember = <T extends NodeJS.EventEmitter>(all: Set<T>, one: T) => {
    all.add(one);
    one.once('close', () => all.delete(one));
  };
  host.server.prependListener('request', (request: IncomingMessage, answer: ServerResponse) => {
    remember(answers, answer);
    if (isStopping && request.httpVersionMajor === 1) answer.setHeader('connection', 'close');
  });
  host.server.on('upgrade', (request: IncomingMessage, socket: Socket) => {
    if (isForSocket(request)) remember(sockets, socket);
  });
  host.server.on('session', (session: Http2Session) => remember(sessions, session));

  return async () => {
    isStopping = true;
    // The port is free from here on.
    host.server.close();
    for (const session of sessions) session.close();
    for (const socket of sockets) socket.destroySoon();
    await pause(answers.size > 0 ? REST : 0);
    const end = Date.now() + LONGEST - REST - LAST;
    while ([...answers].some((answer) => !isStream(answer)) && Date.now() < end) await pause(50);
    // HTTP/2 would wait for its streams.
    for (const session of sessions) session.destroy();
    const closed = host.close();
    await Promise.race([said, pause(end - Date.now())]);
    // Phones that hold a connection and ask for nothing would keep it open.
    await Promise.race([closed, pause(LAST)]);
  };
}

function isStream(answer: ServerResponse) {
  return answer.headersSent && !answer.hasHeader('content-length');
}
