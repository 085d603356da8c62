// Stands in for the push service: open phones listen to an event stream under their push id.
import type { ServerResponse } from 'node:http';
import type { FastifyInstance } from 'fastify';
import type { PushNotice } from '../../app/platform/push_notice';

const BEAT = 25_000;

export class PushService {
  readonly #listeners = new Set<{ pushIds: string[]; stream: ServerResponse }>();

  get phones() {
    return this.#listeners.size;
  }

  /** To one phone, or to all that listen when no push id is given. */
  send(pushId: string, notice: PushNotice) {
    const addressed = [...this.#listeners].filter((each) => pushId === '' || each.pushIds.includes(pushId));
    for (const { stream } of addressed) stream.write(`data: ${JSON.stringify(notice)}\n\n`);
    return { reached: addressed.length };
  }

  routes(server: FastifyInstance) {
    server.get<{ Querystring: { id?: string | string[] } }>('/vendor/push/feed', (request, reply) => {
      reply.hijack();
      const stream = reply.raw;
      stream.writeHead(200, { 'content-type': 'text/event-stream', 'cache-control': 'no-store' });
      stream.write(': listening\n\n');
      // A phone has another id once notices are allowed, and listens under both.
      const listener = { pushIds: [request.query.id ?? []].flat(), stream };
      const beat = setInterval(() => stream.write(': still here\n\n'), BEAT);
      this.#listeners.add(listener);
      stream.on('close', () => {
        clearInterval(beat);
        this.#listeners.delete(listener);
      });
    });
  }

  close() {
    for (const { stream } of this.#listeners) stream.end();
  }
}
