// Browsers send a request again, POST too, whose connection breaks before its answer: one tap would buy twice. The app
// gives each of its tries an id, which comes again with such a repetition. What became of the first one nobody knows
// here, perhaps it is still under way: the answer is 502, and the app finds out. What surely did nothing may come again.
import type { IncomingHttpHeaders, IncomingMessage } from 'node:http';
import type { FastifyInstance } from 'fastify';

const TRY = 'x-client-try';
/** Longer ones aren't the app's. */
const LONGEST_ID = 64;
/** In milliseconds. Browsers repeat at once, and the app waits for no answer as long as this. */
const REMEMBERED = 3 * 60_000;
/** So long (ms) the end of a body may be on its way. */
const STILL_COMING = 1000;
/** Whatever strangers send. */
const MOST = 100_000;

export function refuseRepetitions(host: FastifyInstance) {
  /** When each came, oldest first. */
  const tries = new Map<string, number>();
  /** Those whose body is still coming. */
  const arriving = new Map<string, IncomingMessage>();
  host.addHook('onRequest', async ({ headers, raw }, reply) => {
    const id = idOf(headers);
    if (!id || id.length > LONGEST_ID) return;
    const now = performance.now();
    for (const [oldest, time] of tries) {
      if (tries.size < MOST && now - time < REMEMBERED) break;
      tries.delete(oldest);
    }
    const first = arriving.get(id);
    if (first) await endSoon(first);
    if (tries.has(id)) return reply.code(502).send();
    tries.set(id, now);
    if (!Number(headers['content-length'])) return;
    arriving.set(id, raw);
    raw.once('end', () => arriving.delete(id)).once('close', () => arriving.delete(id) && tries.delete(id));
  });
  // The browser follows a redirect with the same id.
  host.addHook('onSend', async ({ headers }, { statusCode }) => {
    if (statusCode >= 300 && statusCode < 400) tries.delete(idOf(headers));
  });
}

const idOf = (headers: IncomingHttpHeaders) => headers[TRY]?.toString() ?? '';

/** The phone has left it: what hasn't come by now never will, also where nobody has told this server. */
async function endSoon(upload: IncomingMessage): Promise<void> {
  const late = setTimeout(() => upload.destroy(), STILL_COMING);
  await new Promise((resolve) => upload.once('end', resolve).once('close', resolve));
  clearTimeout(late);
}
