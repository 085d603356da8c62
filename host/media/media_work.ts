// Lets ffmpeg work on what phones send:
//
//   media.post('/video/frame', { largest: 200 * MB, longest: 60_000, plays: 600 }, async (sent, request) => {
//     const file = await sent.make('frame.jpg', { read: ['-ss', '2'], write: ['-frames:v', '1'] });
//     return { file, type: 'image/jpeg' };
//   });
//
// The user is known to be signed in, and all of the body lies in a file by then: nothing waits in memory. What is
// returned goes to the phone. When it has arrived, or the phone has left, or the time is over, everything is ended and
// deleted. Values of the request go into options only as numbers, or as one of a few words.
//
// The app sends the bare body (no form), and the user's token as `Authorization`. Answers without a result: 400 no
// recording or too long a one, 401 not signed in, 408 too slow, 413 too large, 429 the user has too many under way, 502
// no backend, 503 the host is full, or somebody else has ended ffmpeg.
import { randomUUID } from 'node:crypto';
import { createReadStream, mkdtempSync, rmSync } from 'node:fs';
import { mkdir, open, rm, stat } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { Refused } from '../refused';
import type { SignedIn } from '../signed_in';
import { SLOWEST_PACE } from '../time_limits';
import { isDone, lengthOf, startFfmpeg } from './ffmpeg';
import { Places, Turns } from './places';

export const MB = 1024 * 1024;

// At each address: a voice message doesn't wait for videos.

/** Sending and fetching takes longest, and costs little. */
const MOST_AT_ONCE = 40;
const MOST_OF_A_USER = 2;
/** Each takes whole processors. A user has one at a time. */
const MOST_WORKING = 4;
/** In seconds. The app's own clips are shorter: those above never take all turns. */
const LONG = 120;
const MOST_WORKING_LONG = 2;

/** Networks may fail for so long before a body has to keep pace. */
const PATIENCE = 60_000;

interface Limits {
  /** Bytes of the body. */
  largest: number;
  /** Milliseconds from the request to the last byte of the answer. */
  longest: number;
  /** Seconds that a recording may last: a few bytes can claim any time. */
  plays: number;
}

interface Options {
  /** For reading what was sent. */
  read?: readonly string[];
  /** For writing the result. */
  write: readonly string[];
}

export interface Sent {
  user: string;
  /** Where the body lies. */
  file: string;
  /** Tells that nobody waits any more. */
  signal: AbortSignal;
  /** Has ffmpeg make a file of it; its ending decides the format. */
  make(name: string, options: Options): Promise<string>;
}

interface Result {
  file: string;
  type: string;
  /** 200 without one. */
  status?: number;
}

type Work = (sent: Sent, request: FastifyRequest) => Promise<Result>;

export class MediaWork {
  /** A request's folder goes with it; this one goes with the host. */
  readonly #folder = mkdtempSync(join(tmpdir(), 'media-'));

  constructor(
    private readonly host: FastifyInstance,
    private readonly signedIn: SignedIn,
  ) {
    const clearUp = () => rmSync(this.#folder, { recursive: true, force: true, maxRetries: 3 });
    host.addHook('onClose', async () => clearUp());
    process.once('exit', clearUp);
  }

  post(url: string, limits: Limits, work: Work) {
    const room = {
      places: new Places(MOST_AT_ONCE, MOST_OF_A_USER),
      turns: new Turns(MOST_WORKING),
      longTurns: new Turns(MOST_WORKING_LONG),
    };
    this.host.register(async (scope) => {
      scope.removeAllContentTypeParsers();
      scope.addContentTypeParser('*', (_request, body, done) => done(null, body));
      scope.post(url, (request, reply) => this.#serve(request, reply, limits, room, work));
    });
  }

  async #serve(
    request: FastifyRequest,
    reply: FastifyReply,
    { largest, longest, plays }: Limits,
    { places, turns, longTurns }: { places: Places; turns: Turns; longTurns: Turns },
    work: Work,
  ) {
    const user = await this.signedIn.requireUser(request.raw);
    if (Number(request.headers['content-length']) > largest) throw new Refused(413);
    const leave = places.take(user);
    const gone = untilGone(reply, longest);
    const folder = join(this.#folder, randomUUID());
    const file = join(folder, 'sent');
    let length: Promise<number> | undefined;
    const make = async (name: string, { read, write }: Options) => {
      const options = { read, write: ['-t', `${plays}`, ...write] };
      const work = () => makeFile(file, join(folder, name), options, gone);
      const made = await turns.take(user, async () => {
        length ??= checkedLength(file, plays, gone);
        // A long one lets others go first.
        return (await length) > LONG ? undefined : work();
      });
      return made ?? longTurns.take(user, () => turns.take(user, work));
    };
    const working = mkdir(folder, { recursive: true, mode: 0o700 })
      .then(() => receive(request.raw, file, largest))
      .then(() => work({ user, file, signal: gone, make }, request));
    const end = async () => {
      await working.catch(() => {});
      await rm(folder, { recursive: true, force: true }).catch((fault) => request.log.error(fault));
      leave();
    };
    if (gone.aborted) void end();
    else gone.addEventListener('abort', end);

    const made = await working;
    const { size } = await stat(made.file);
    return reply
      .code(made.status ?? 200)
      .type(made.type)
      .headers({ 'content-length': size, 'cache-control': 'no-store' })
      .send(createReadStream(made.file));
  }
}

async function checkedLength(file: string, plays: number, signal: AbortSignal) {
  const length = await lengthOf(file, signal);
  if (length === undefined) throw new Refused(400);
  if (length > plays) throw new Refused(400, '文件时长超出上限！');
  return length;
}

async function makeFile(from: string, to: string, { read, write }: Options, signal: AbortSignal) {
  if (signal.aborted) throw new Refused(408);
  if (!(await isDone(startFfmpeg({ from, read, write: [...write, to], signal })))) throw new Refused(400);
  return to;
}

/** Aborts once the phone has its answer or has left; cuts it off when that takes too long. */
function untilGone({ raw, request }: FastifyReply, longest: number): AbortSignal {
  const gone = new AbortController();
  const limit = setTimeout(() => request.raw.socket.destroy(), longest);
  const end = () => {
    clearTimeout(limit);
    gone.abort();
  };
  if (request.raw.socket.destroyed) end();
  else raw.once('close', end);
  return gone.signal;
}

async function receive(body: IncomingMessage, file: string, largest: number) {
  const target = await open(file, 'wx');
  try {
    let size = 0;
    const mayTrickleUntil = performance.now() + PATIENCE;
    // The connection stays for the answer that the body is too large.
    for await (const piece of body.iterator({ destroyOnReturn: false })) {
      size += piece.length;
      if (size > largest) throw new Refused(413);
      if (size < SLOWEST_PACE * (performance.now() - mayTrickleUntil)) throw new Refused(408);
      await target.write(piece);
    }
  } finally {
    await target.close();
  }
}
