// Limits what one connection asks at once. Most requests take a connection to another server, and of those there are
// as many as a single phone could ask for in a moment.
import type { IncomingMessage } from 'node:http';
import { Http2ServerRequest } from 'node:http2';
import type { FastifyInstance } from 'fastify';

/** What browsers are told over HTTP/2. Over HTTP/1.1 they ask one after another. */
export const MOST_AT_ONCE = 100;
/** The other server goes on for a while with what its phone has given up: as many again may be under way. */
const GIVEN_UP = 1_000;

export function limitRequests(host: FastifyInstance) {
  const underWay = new WeakMap<object, number>();
  host.addHook('onRequest', async ({ raw }, reply) => {
    const connection = connectionOf(raw);
    if (!connection) return reply.hijack();
    const count = (change: number) => {
      const sum = (underWay.get(connection) ?? 0) + change;
      underWay.set(connection, sum);
      return sum;
    };
    if (count(1) > 2 * MOST_AT_ONCE) {
      raw.socket.destroy();
      return reply.hijack();
    }
    reply.raw.once('close', () => setTimeout(count, reply.raw.writableEnded ? 0 : GIVEN_UP, -1));
  });
}

/** Undefined when it is gone already. */
function connectionOf(request: IncomingMessage | Http2ServerRequest): object | undefined {
  return request instanceof Http2ServerRequest ? request.stream.session : request.socket;
}
