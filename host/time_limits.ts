// Ends requests whose phone has stalled, so that connections aren't used up by those who never finish. Answers may
// take as long as they like: streams do.
import type { FastifyInstance } from 'fastify';

/** For headers, and for what is small. */
export const TO_BEGIN = 20_000;
/** Bytes a millisecond, which is what a phone in a bad network still sends. */
export const SLOWEST_PACE = 8;
const LONGEST_SENDING = 30 * 60_000;
/** How long nothing may move while something should. */
const STUCK_AFTER = 45_000;

export function limitTimes(host: FastifyInstance, toBegin = TO_BEGIN, stuckAfter = STUCK_AFTER) {
  host.server.headersTimeout = toBegin;
  host.addHook('onRequest', (request, reply, done) => {
    const { raw } = request;
    const end = () => raw.socket.destroy();
    const size = Number(raw.headers['content-length'] ?? 0);
    const late = setTimeout(
      () => !raw.complete && end(),
      Math.min(toBegin + size / SLOWEST_PACE, LONGEST_SENDING),
    );
    raw.once('close', () => clearTimeout(late));
    reply.raw.setTimeout(stuckAfter, () => {
      if (!raw.complete || reply.raw.writableLength > 0) end();
    });
    done();
  });
}
