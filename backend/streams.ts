// The live streams: clips that ffmpeg sends to the media server round and round while somebody wants them.
// A broadcast from the app goes to the same server under its room's id.
import { fork, spawn, type ChildProcess } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import { clipFile, clipNames, makeClips } from './clips/clips';
import { settings } from './settings';

const AGAIN_AFTER = 500;
const UNWANTED_AFTER = 60_000;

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

  constructor() {
    this.#start();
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
    const server = fork(fileURLToPath(new URL('./media_server.ts', import.meta.url)));
    this.#server = server;
    server.on('message', (name: string) => void this.#want(name));
    server.on('exit', () => {
      if (!this.#closed) setTimeout(() => this.#start(), AGAIN_AFTER);
    });
  }

  async #want(name: string) {
    if (!clipNames.some((clip) => name === clip || name === `${clip}_sd`)) return;
    if (!(await this.#hasClips)) return;
    const running = this.#senders.get(name);
    if (running) running.end.refresh();
    else if (!this.#closed) this.#send(name);
  }

  #send(name: string) {
    const input = ['-re', '-stream_loop', '-1', '-i', clipFile(name)];
    const output = ['-c', 'copy', '-f', 'flv', '-flvflags', 'no_duration_filesize', settings.rtmpUrl + name];
    const sender = spawn('ffmpeg', ['-nostdin', '-loglevel', 'fatal', ...input, ...output], {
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
