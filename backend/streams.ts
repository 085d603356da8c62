// The live streams: clips that ffmpeg sends to the media server round and round while somebody wants them.
// A broadcast from the app goes to the same server under its room's id.
import { fork, spawn, type ChildProcess } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import { clipFile, clipNames, makeClips } from './clips/clips';
import { Liberties } from './liberties';
import type { StreamNews } from './media_server';
import { publishUrl } from './publish_address';
import { settings } from './settings';

const AGAIN_AFTER = 2000;
const UNWANTED_AFTER = 60_000;
// Phones send pictures at no steady rate, from which ffmpeg would guess 1000 a second, and leave each of them next to no bits.
const SMALLER =
  '-vf scale=360:-2 -r 25 -c:v libx264 -preset superfast -tune zerolatency -g 60 -b:v 500k -c:a copy';

/** Told of broadcasts that begin and end, by the names of their streams. */
type Listener = (name: string, isOn: boolean) => void;

export class Streams {
  #server: ChildProcess | undefined;
  readonly #senders = new Map<string, { process: ChildProcess; end: NodeJS.Timeout }>();
  /** Without ffmpeg there are none, and all else works. */
  readonly #hasClips = makeClips().then(
    () => true,
    (error) => {
      console.error('No streams:', error);
      return false;
    },
  );
  #closed = false;
  #listener: Listener = () => {};
  /** All that the media server has. */
  readonly #running = new Set<string>();

  constructor(readonly liberties = new Liberties()) {
    this.#start();
  }

  tell(listener: Listener) {
    this.#listener = listener;
  }

  /** Somebody looks at rooms and may soon open one: its picture should be there at once. */
  wake() {
    for (const name of clipNames) void this.#want(name);
  }

  /** Streams break off, and come back for whoever asks again. */
  restart() {
    this.#server?.kill('SIGKILL');
  }

  close() {
    this.#closed = true;
    this.#server?.kill('SIGKILL');
    for (const { process, end } of this.#senders.values()) {
      clearTimeout(end);
      process.kill('SIGKILL');
    }
  }

  #start() {
    const server = fork(fileURLToPath(new URL('./media_server.ts', import.meta.url)), {
      env: { ...process.env, PUBLISH_SECRET: settings.publishSecret },
    });
    this.#server = server;
    server.on('message', ({ name, event }: StreamNews) => {
      if (event === 'wanted') void this.#want(name);
      else this.#note(name, event === 'begun');
    });
    // Backends hear of no end from a server that has died, and find out late.
    server.on('exit', () => setTimeout(() => this.#startAnew(), AGAIN_AFTER));
  }

  #startAnew() {
    if (this.#closed) return;
    for (const name of this.#running) this.#note(name, false);
    this.#start();
  }

  #note(name: string, isOn: boolean) {
    if (isOn) this.#running.add(name);
    else this.#running.delete(name);
    // After a pause a broadcast's times begin anew, which its smaller copy doesn't survive: the next viewer gets another.
    if (!clipNames.some((clip) => clip === name)) this.#senders.get(`${name}_sd`)?.process.kill();
    this.#listener(name, isOn);
  }

  async #want(name: string) {
    const source = await this.#sourceOf(name);
    const running = this.#senders.get(name);
    if (running) running.end.refresh();
    else if (source && !this.#closed) this.#send(name, source);
  }

  /** What ffmpeg makes the stream from; undefined for one that only a phone can send. */
  async #sourceOf(name: string): Promise<string[] | undefined> {
    if (name === 'basketball_sd' && this.liberties.has('copies')) return undefined;
    if (clipNames.some((clip) => name === clip || name === `${clip}_sd`)) {
      const sound = name.startsWith('studio') && this.liberties.has('silence') ? ['-an'] : [];
      return (await this.#hasClips)
        ? ['-re', '-stream_loop', '-1', '-i', clipFile(name), '-c', 'copy', ...sound]
        : undefined;
    }
    const broadcast = name.replace(/_sd$/, '');
    // Of a smaller copy there is none, or each asked for would make room for the next.
    if (broadcast === name || broadcast.endsWith('_sd') || !this.#running.has(broadcast)) return undefined;
    return `-i ${settings.rtmpUrl}${broadcast} ${SMALLER}`.split(' ');
  }

  #send(name: string, source: readonly string[]) {
    const output = ['-f', 'flv', '-flvflags', 'no_duration_filesize', `${publishUrl(name)}/${name}`];
    const sender = spawn('ffmpeg', ['-nostdin', '-loglevel', 'fatal', ...source, ...output], {
      stdio: 'ignore',
    });
    const end = setTimeout(() => sender.kill(), UNWANTED_AFTER);
    this.#senders.set(name, { process: sender, end });
    // It also ends when the media server does.
    sender.on('exit', () => {
      clearTimeout(end);
      this.#senders.delete(name);
    });
  }
}
