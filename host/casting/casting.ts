// Casting to a TV, which a browser can't do: finds the TVs of the network, and lets those play a room's stream.
import { PassThrough } from 'node:stream';
import type { FastifyInstance } from 'fastify';
import { type Caller, addressesOf, fetchFor } from '../caller';
import { Places } from '../media/places';
import { texts } from '../schema';
import type { Settings } from '../settings';
import { findReceivers } from './find_receivers';
import { isNeighbour } from './neighbours';
import { Receiver } from './receiver';
import { TV_KIND, openTvStream } from './tv_stream';

const SEARCH_TIME = 3_000;

/** A TV as the app knows it. */
interface Named {
  name: string;
  ip: string;
}

export async function castingRoutes(host: FastifyInstance, settings: Settings) {
  const receivers = new Receivers();

  // An event for each TV as soon as it answers, and `end` after the last.
  host.get('/casting/receivers', (request, reply) => {
    const events = new PassThrough();
    const leaving = new AbortController();
    events.on('close', () => leaving.abort());
    const search = isNeighbour(request.raw)
      ? receivers.search(
          request.raw,
          ({ name, ip }) => events.write(`data: ${JSON.stringify({ name, ip })}\n\n`),
          leaving,
        )
      : Promise.resolve();
    const end = () => events.end('event: end\ndata:\n\n');
    void search.then(end, end);
    return reply.headers({ 'content-type': 'text/event-stream', 'cache-control': 'no-store' }).send(events);
  });

  host.register(async (scope) => {
    scope.addHook('onRequest', async (request, reply) => {
      if (!isNeighbour(request.raw)) return reply.code(403).send();
    });
    scope.post<{ Body: Named & { roomId: string } }>(
      '/casting/play',
      { schema: { body: texts('name', 'ip', 'roomId') } },
      async (request, reply) => {
        const receiver = await receivers.find(request.raw, request.body);
        if (!receiver) return reply.code(404).send();
        try {
          return { address: await play(receiver, request.body.roomId, request.raw, settings) };
        } catch (fault) {
          request.log.warn(fault);
          receivers.forget(receiver);
          return reply.code(502).send();
        }
      },
    );
    // Whether the TV still plays what `play` gave it: it has a remote control too.
    scope.post<{ Body: Named & { address: string } }>(
      '/casting/state',
      { schema: { body: texts('name', 'ip', 'address') } },
      async (request) => {
        const receiver = await receivers.find(request.raw, request.body);
        const ask = async () => {
          const isPlaying = await receiver?.isPlaying(true);
          return { isPlaying: isPlaying === true && (await receiver?.address()) === request.body.address };
        };
        // Wireless networks lose a question now and then.
        return ask()
          .catch(ask)
          .catch(() => ({ isPlaying: false }));
      },
    );
    scope.post<{ Body: Named }>(
      '/casting/stop',
      { schema: { body: texts('name', 'ip') } },
      async (request) => {
        const receiver = await receivers.find(request.raw, request.body);
        // One that is gone has stopped.
        await receiver?.stop().catch(() => receivers.forget(receiver));
        return { isPlaying: false };
      },
    );
  });
}

/** Those found so far; only they are driven. */
class Receivers {
  readonly #found = new Map<string, Receiver>();
  /** Every TV of the network answers each search. */
  readonly #places = new Places(20, 5);

  async search(caller: Caller, onFound: (receiver: Receiver) => void, leaving = new AbortController()) {
    const leave = this.#places.take(addressesOf(caller));
    const locations = new Set<string>();
    const end = setTimeout(() => leaving.abort(), SEARCH_TIME);
    findReceivers(async (finding) => {
      if (locations.has(finding.location.href)) return;
      locations.add(finding.location.href);
      try {
        const receiver = await Receiver.at(finding);
        if (leaving.signal.aborted) return;
        this.#found.set(key(receiver), receiver);
        onFound(receiver);
      } catch {
        // Something else that answers such questions.
      }
    }, leaving.signal);
    await new Promise((resolve) => leaving.signal.addEventListener('abort', resolve));
    clearTimeout(end);
    leave();
  }

  /** Another copy of this host may have found it, so it is looked for where it isn't known. */
  async find(caller: Caller, wanted: Named): Promise<Receiver | undefined> {
    if (!this.#found.has(key(wanted))) {
      const leaving = new AbortController();
      await this.search(caller, (receiver) => key(receiver) === key(wanted) && leaving.abort(), leaving);
    }
    return this.#found.get(key(wanted));
  }

  forget(receiver: Receiver) {
    this.#found.delete(key(receiver));
  }
}

const key = ({ name, ip }: Named) => `${ip} ${name}`;

/** Resolves with the address that the TV plays. */
async function play(receiver: Receiver, roomId: string, phone: Caller, settings: Settings): Promise<string> {
  const { title } = await streamOf(roomId, phone, settings);
  const source = async (tv: Caller) => (await streamOf(roomId, tv, settings)).flv;
  const address = await openTvStream(source, receiver.hostIp);
  await receiver.play({ address, kind: TV_KIND, title });
  return address;
}

/** From the backend, so that nobody makes a TV play an address of their own. */
async function streamOf(roomId: string, caller: Caller, { apiUrl }: Settings) {
  const query = new URLSearchParams({ roomId });
  const answer = await fetchFor(caller, `${apiUrl}live?${query}`, { signal: AbortSignal.timeout(10_000) });
  const room = (await answer.json()) as { flv?: unknown; name?: unknown };
  const flv = new URL(String(room.flv));
  if (!/^https?:$/.test(flv.protocol)) throw new Error('The room has no stream');
  return { flv: flv.href, title: String(room.name ?? '') };
}
