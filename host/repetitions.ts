// Browsers send a request again, POST too, whose connection breaks before its answer: one tap would buy twice. The app
// gives each of its tries an id, which comes again with such a repetition. What became of the first one nobody knows
// here, perhaps it is still under way: the answer is 502, and the app finds out.
import type { FastifyInstance } from 'fastify';

const TRY = 'x-client-try';
/** Longer ones aren't the app's. */
const LONGEST_ID = 64;
/** In milliseconds. Browsers repeat at once, and the app waits for no answer as long as this. */
const REMEMBERED = 3 * 60_000;
/** Whatever strangers send. */
const MOST = 100_000;

export function refuseRepetitions(host: FastifyInstance) {
  /** When each came, oldest first. */
  const tries = new Map<string, number>();
  host.addHook('onRequest', async ({ headers }, reply) => {
    const id = headers[TRY]?.toString() ?? '';
    if (!id || id.length > LONGEST_ID) return;
    const now = performance.now();
    for (const [oldest, time] of tries) {
      if (tries.size < MOST && now - time < REMEMBERED) break;
      tries.delete(oldest);
    }
    if (tries.has(id)) return reply.code(502).send();
    tries.set(id, now);
  });
}
