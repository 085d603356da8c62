// One broadcast from a phone: its recording goes through ffmpeg to the media server for as long as the phone sends it.
import type { RawData, WebSocket } from 'ws';
import {
  ALIVE,
  ARRIVED,
  HIDDEN,
  HIDDEN_FOR,
  NEXT,
  ON_AIR,
  SILENCE,
  VISIBLE,
} from '../../app/platform/publish_protocol';
import { startFfmpeg } from '../media/ffmpeg';

/** The page counts its time in the background itself, unless the phone has put it to sleep. */
const ASLEEP = HIDDEN_FOR + 3_000;
/** A second stream of the same name is let in by media servers, and thrown out at its first pictures. */
const HOLDS = 1_000;
/** The code of connections that end without a word. */
const LOST = 1006;
/** Bytes, by a phone that asks and doesn't listen. */
const MOST_UNREAD = 64 * 1024;
/** For the last pictures to reach the media server. */
const FAREWELL = 1_000;

const READING = ['-analyzeduration', '500000', '-fflags', 'nobuffer'];
// Recordings don't say how many pictures a second they have, and players take what ffmpeg would guess (1000) at its word.
const READY_MADE_PICTURE = '-c:v copy -r 30';
// Browsers without H.264 leave it to the host, at a picture's size and rate that one processor keeps up with.
const ENCODING = '-c:v libx264 -preset superfast -tune zerolatency -pix_fmt yuv420p -g 60 -b:v 2500k';
const SOUND = '-c:a aac -b:a 128k -ar 44100 -ac 2 -af aresample=async=1000';
const SENDING =
  '-progress pipe:1 -stats_period 0.2 -rw_timeout 10000000 -flvflags no_duration_filesize -f flv';

export class PhoneStream {
  readonly #end = new AbortController();
  readonly #ffmpeg;
  #watch = this.#expectWords(SILENCE);
  #isHidden = false;
  #isOnAir = false;
  /** Settled once the backend has heard of the pause, or can't be told. */
  #told: Promise<unknown> | undefined;
  #head: number | undefined;
  #holds: NodeJS.Timeout | undefined;
  #isKept = false;
  /** From an earlier connection of the same broadcast. */
  #before: PhoneStream | undefined;
  #isReplaced = false;

  constructor(
    private readonly phone: WebSocket,
    address: string,
    isReadyMade: boolean,
    /** Tells the backend that the broadcast pauses, in place of the phone. */
    private readonly pause: () => Promise<unknown>,
  ) {
    const picture = isReadyMade ? READY_MADE_PICTURE : ENCODING;
    const write = [...`${picture} ${SOUND} ${SENDING}`.split(' '), address];
    this.#ffmpeg = startFfmpeg({ from: 'pipe:0', read: READING, write, signal: this.#end.signal });
  }

  run(before?: PhoneStream) {
    const { phone } = this;
    this.#before = before;
    phone.on('message', (data, isBinary) => {
      // On the air, words alone leave viewers with a picture that stands still.
      if (!this.#isHidden && (isBinary || !this.#isOnAir)) this.#watch.refresh();
      if (isBinary) this.#take(data);
      else this.#hear(String(data));
    });
    phone.on('error', () => phone.terminate());
    phone.on('close', (code) => void (code === LOST ? this.#lose() : this.#finish()));
    this.#ffmpeg.stdin.on('drain', () => phone.resume());
    this.#ffmpeg.stdout.on('data', (report) => this.#follow(String(report)));
    this.#ffmpeg.on('close', () => {
      clearTimeout(this.#holds);
      this.#isOnAir = false;
      // `close()` would first wait for what a slow network has still to bring, and viewers with it.
      phone.terminate();
    });
  }

  /**
   * The phone has begun another recording. What a slow network has still to bring of this one would only hold it up,
   * but the stream stays until the other is here: the media server takes one at a time, and waits for it not for long.
   * Should that be too long, viewers read of a pause. They do, too, where the media server has ended the stream: only
   * the phone's return (`isReturning`) tells that its anchor hadn't.
   */
  async hangUp(isReturning: boolean) {
    this.#isReplaced = true;
    this.phone.terminate();
    this.#isOnAir ||= isReturning && this.#isKept;
    await this.#tellPause();
  }

  end() {
    this.#end.abort();
  }

  /** The first report tells of the stream's head alone, the next ones of its pictures too. */
  #follow(report: string) {
    const sent = Number(/total_size=(\d+)/.exec(report)?.[1] ?? 0);
    // The backend takes it for one on the air from here on.
    if (this.#head === undefined) this.#isOnAir = true;
    this.#head ??= sent;
    if (sent > this.#head) this.#holds ??= setTimeout(() => this.#noteKept(), HOLDS);
  }

  #noteKept() {
    this.#isKept = true;
    this.phone.send(ON_AIR);
  }

  #take(recording: RawData) {
    this.#before?.end();
    this.#before = undefined;
    // While the media server is slow, the rest waits on the phone.
    const { stdin } = this.#ffmpeg;
    if (stdin.writable && !stdin.write(recording)) this.phone.pause();
  }

  #hear(word: string) {
    if ((word === ARRIVED || word === ALIVE) && this.phone.bufferedAmount < MOST_UNREAD)
      this.phone.send(word);
    if (word === NEXT) void this.#lose();
    if (word !== HIDDEN && word !== VISIBLE) return;
    this.#isHidden = word === HIDDEN;
    clearTimeout(this.#watch);
    this.#watch = this.#expectWords(this.#isHidden ? ASLEEP : SILENCE);
  }

  #expectWords(within: number) {
    return setTimeout(() => {
      // It would have some, if the host took them.
      if (this.phone.isPaused) this.#watch.refresh();
      else void this.#lose();
    }, within);
  }

  /** The phone sleeps, has lost its network, or comes back with another recording. */
  async #lose() {
    await this.#tellPause();
    this.phone.close();
    await this.#finish();
  }

  /** Once. What the backend has on the air otherwise is another phone's. */
  #tellPause() {
    if (this.#isOnAir) this.#told ??= this.pause().catch(() => {});
    this.#isOnAir = false;
    return this.#told;
  }

  async #finish() {
    clearTimeout(this.#watch);
    // A stream that ends without it ends the broadcast.
    await this.#told;
    this.#before?.end();
    // It would only begin now, and end the broadcast at its own end.
    if (this.#head === undefined) this.end();
    if (!this.#isReplaced) this.#ffmpeg.stdin.end();
    setTimeout(() => this.end(), this.#isReplaced ? SILENCE : FAREWELL);
  }
}
