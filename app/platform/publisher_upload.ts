// One connection of a broadcast: records a stream and sends the pieces to the host while they are made.
import { Lifetime } from '../eventbus/lifetime';
import { base64url } from './base64url';
import { BROADCAST, BROKEN, HIDDEN, PUBLISH_PATH, READY_MADE, VISIBLE } from './publish_protocol';

export interface UploadOptions {
  /** Names the broadcast, over all of its connections. */
  broadcast: string;
  token: string;
  recorded: MediaStream;
  /** Bits a second of the picture. */
  bitrate: number;
  /** Whether it may begin to record, asked once the host is there. */
  mayBegin: () => boolean | Promise<boolean>;
  onAir: () => void;
  /** More is recorded than the network takes. */
  onSlow: () => void;
  /** With the code that the host has given. Not told after `close`. */
  onEnd: (code: number) => void;
}

/** With a picture that media servers take as it is; others the host encodes again. */
const READY_MADE_KINDS = ['video/webm;codecs=h264,opus', 'video/mp4;codecs=avc1,mp4a.40.2', 'video/mp4'];
const PIECE = 100;
/** A viewer who comes waits for the next key frame. */
const KEY_FRAME_EVERY = 2000;
/** Seconds that may wait on the phone. */
const MOST_WAITING = 4;

// Not every browser knows it, nor does TypeScript.
type RecorderOptions = MediaRecorderOptions & { videoKeyFrameIntervalDuration?: number };

export class PublisherUpload {
  private readonly socket: WebSocket;
  private readonly recorder: MediaRecorder;
  private readonly life = new Lifetime();
  private isClosed = false;

  constructor(private readonly options: UploadOptions) {
    const { broadcast, token, recorded, bitrate } = options;
    const mimeType = READY_MADE_KINDS.find((kind) => MediaRecorder.isTypeSupported(kind));
    const recorderOptions: RecorderOptions = {
      mimeType,
      videoBitsPerSecond: bitrate,
      audioBitsPerSecond: 128_000,
      videoKeyFrameIntervalDuration: KEY_FRAME_EVERY,
    };
    this.recorder = new MediaRecorder(recorded, recorderOptions);
    this.socket = new WebSocket(
      `${location.origin.replace('http', 'ws')}${PUBLISH_PATH}?${BROADCAST}=${broadcast}${mimeType ? `&${READY_MADE}` : ''}`,
      ['publish', `token.${base64url(token)}`],
    );
    this.life.listen(this.socket, 'open', () => void this.begin());
    this.life.listen(this.socket, 'message', () => options.onAir());
    this.life.listen(this.socket, 'close', (event) =>
      this.fail(event instanceof CloseEvent ? event.code : BROKEN),
    );
    this.life.listen(this.recorder, 'error', () => this.fail(BROKEN));
    this.life.listen(document, 'visibilitychange', () => this.tellVisibility());
    this.recorder.addEventListener('dataavailable', ({ data }) => this.send(data));
  }

  /** Records nothing more; the stream ends once `until` is settled. */
  close(until?: Promise<unknown>): void {
    this.isClosed = true;
    this.life.end();
    // The host gives up who falls silent without a word, and the stream with them.
    if (until && this.socket.readyState === WebSocket.OPEN) this.socket.send(HIDDEN);
    const isRecording = this.recorder.state !== 'inactive';
    const isDone = isRecording && new Promise((done) => this.recorder.addEventListener('stop', done));
    if (isRecording) this.recorder.stop();
    void Promise.allSettled([isDone, until]).then(() => this.hangUp());
  }

  private async begin(): Promise<void> {
    this.tellVisibility();
    if ((await this.options.mayBegin()) && !this.isClosed) this.recorder.start(PIECE);
  }

  private hangUp(): void {
    // Browsers complain of who hangs up while they still dial.
    if (this.socket.readyState !== WebSocket.CONNECTING) this.socket.close();
    else this.socket.addEventListener('open', () => this.socket.close());
  }

  private send(piece: Blob): void {
    if (this.socket.readyState !== WebSocket.OPEN || piece.size === 0) return;
    this.socket.send(piece);
    if (this.socket.bufferedAmount > (this.options.bitrate / 8) * MOST_WAITING) this.options.onSlow();
  }

  private tellVisibility(): void {
    if (this.socket.readyState === WebSocket.OPEN) this.socket.send(document.hidden ? HIDDEN : VISIBLE);
  }

  private fail(code: number): void {
    this.close();
    this.options.onEnd(code);
  }
}
