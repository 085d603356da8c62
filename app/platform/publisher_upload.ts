// One connection of a broadcast: records a stream and sends the pieces to the host while they are made. It ends as soon
// as the host falls silent, whatever the connection says of itself: most die without a word.
import { Lifetime } from '../eventbus/lifetime';
import { base64url } from './base64url';
import {
  ALIVE,
  ARRIVED,
  BROADCAST,
  HIDDEN,
  NEXT,
  ON_AIR,
  PUBLISH_PATH,
  READY_MADE,
  REFUSED,
  RETURNING,
  SILENCE,
  VISIBLE,
} from './publish_protocol';
import { UploadLine } from './upload_line';

export interface UploadOptions {
  /** Names the broadcast, over all of its connections. */
  broadcast: string;
  /** An earlier connection was on the air and has ended by itself. */
  isReturning: boolean;
  token: string;
  recorded: MediaStream;
  /** Bits a second of the picture. */
  bitrate: number;
  /** Whether it may begin to record, asked once the host is there. */
  mayBegin: () => Promise<boolean>;
  onAir: () => void;
  /** Viewers are seconds behind, or no more. Until then nothing is recorded: their picture has a gap. */
  onLate: (isLate: boolean) => void;
  /** Meanwhile, what the network takes of what was recorded (bytes a second). */
  onSlow: (taken: number, recorded: number) => void;
  /** Not told after `close`. */
  onEnd: (isRefused: boolean) => void;
}

/** With a picture that media servers take as it is; others the host encodes again. */
const READY_MADE_KINDS = ['video/webm;codecs=h264,opus', 'video/mp4;codecs=avc1,mp4a.40.2', 'video/mp4'];
const PIECE = 100;
/** A viewer who comes waits for the next key frame. */
const KEY_FRAME_EVERY = 2000;
/** Milliseconds from the phone to the host. */
const MOST_DELAY = 4000;
const ASK_EVERY = 1000;
/** On a line that has just become slow, the host would hear of it only after all that is under way. */
const TO_GIVE_WAY = 5000;

// Not every browser knows it, nor does TypeScript.
type RecorderOptions = MediaRecorderOptions & { videoKeyFrameIntervalDuration?: number };

export class PublisherUpload {
  private readonly socket: WebSocket;
  private readonly line: UploadLine;
  private readonly recorder: MediaRecorder;
  private readonly life = new Lifetime();
  private isClosed = false;
  /** Until then, it is the host that has to get ready. */
  private isOnAir = false;
  /** Bytes a second, when the network fell behind. */
  private recordedRate = 0;
  /** Questions without an answer. By the clock, a phone that wakes would find that it has waited. */
  private unanswered = 0;

  constructor(private readonly options: UploadOptions) {
    const { broadcast, isReturning, token, recorded, bitrate } = options;
    const mimeType = READY_MADE_KINDS.find((kind) => MediaRecorder.isTypeSupported(kind));
    const recorderOptions: RecorderOptions = {
      mimeType,
      videoBitsPerSecond: bitrate,
      audioBitsPerSecond: 128_000,
      videoKeyFrameIntervalDuration: KEY_FRAME_EVERY,
    };
    this.recorder = new MediaRecorder(recorded, recorderOptions);
    const query = [`${BROADCAST}=${broadcast}`, mimeType && READY_MADE, isReturning && RETURNING];
    this.socket = new WebSocket(
      `${location.origin.replace('http', 'ws')}${PUBLISH_PATH}?${query.filter(Boolean).join('&')}`,
      ['publish', `token.${base64url(token)}`],
    );
    this.line = new UploadLine(this.socket);
    this.life.listen(this.socket, 'open', () => void this.begin());
    this.life.listen(this.socket, 'message', (event) => this.hear(event));
    this.life.listen(this.socket, 'close', (event) =>
      this.fail(event instanceof CloseEvent && event.code === REFUSED),
    );
    this.life.every(ASK_EVERY, () => this.askForLife());
    this.life.listen(this.recorder, 'error', () => this.fail());
    this.life.listen(document, 'visibilitychange', () => this.tellVisibility());
    this.recorder.addEventListener('dataavailable', ({ data }) => this.send(data));
  }

  private get isOpen(): boolean {
    return this.socket.readyState === WebSocket.OPEN;
  }

  /** Sends nothing more, also of what is recorded already; the stream ends once `until` is settled. */
  close(until?: Promise<unknown>): void {
    this.stop();
    this.life.end();
    // The host gives up who falls silent without a word, and the stream with them.
    if (until && this.isOpen) this.socket.send(HIDDEN);
    void Promise.allSettled([until]).then(() => this.socket.close());
  }

  /** Makes room for another recording: `onEnd` comes once viewers have been told to wait for it. */
  giveWay(): void {
    this.stop();
    this.socket.send(NEXT);
    this.life.after(TO_GIVE_WAY, () => this.fail());
  }

  private stop(): void {
    this.isClosed = true;
    this.line.drop();
    if (this.recorder.state !== 'inactive') this.recorder.stop();
  }

  private async begin(): Promise<void> {
    this.unanswered = 0;
    this.tellVisibility();
    const mayBegin = await this.options.mayBegin();
    if (this.isClosed) return;
    if (mayBegin) this.recorder.start(PIECE);
    else this.fail();
  }

  /** Also while it is still being dialled. */
  private askForLife(): void {
    this.unanswered += 1;
    if (this.unanswered * ASK_EVERY >= SILENCE) this.fail();
    else if (this.isOpen) this.socket.send(ALIVE);
  }

  private send(piece: Blob): void {
    if (this.isClosed || !this.isOpen || piece.size === 0) return;
    this.line.add(piece);
    if (!this.isOnAir || this.line.delay < MOST_DELAY || this.recorder.state !== 'recording') return;
    this.recordedRate = (this.line.size * 1000) / this.line.delay;
    this.line.measure();
    this.recorder.pause();
    this.options.onLate(true);
  }

  private hear(word: Event): void {
    this.unanswered = 0;
    const said: unknown = word instanceof MessageEvent && word.data;
    if (said === ARRIVED) {
      this.line.noteArrival();
      if (this.recorder.state === 'paused') this.catchUp();
    }
    if (said === ON_AIR) {
      this.isOnAir = true;
      this.options.onAir();
    }
  }

  private catchUp(): void {
    const { delay, rate } = this.line;
    if (delay === 0) {
      this.recorder.resume();
      this.options.onLate(false);
    } else if (rate !== undefined) {
      this.options.onSlow(rate, this.recordedRate);
    }
  }

  private tellVisibility(): void {
    if (this.isOpen) this.socket.send(document.hidden ? HIDDEN : VISIBLE);
  }

  private fail(isRefused = false): void {
    this.close();
    this.options.onEnd(isRefused);
  }
}
