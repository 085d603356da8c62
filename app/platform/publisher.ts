// An anchor's way on the air: the phone's camera and microphone, and the live stream made of them.
//
// From `startPublish` to `stopPublish` there is a connection to the host, or another one is tried, for as long as that
// takes: only the host's refusal ends it otherwise. A connection is over when it breaks, or when the host hasn't said
// anything on it for some seconds. That also holds once it was asked to make room for another recording.
import { makeAutoObservable } from 'mobx';
import { Lifetime } from '../eventbus/lifetime';
import { Camera } from './camera';
import { growingPause } from './growing_pause';
import { PublisherMix } from './publisher_mix';
import { PublisherUpload, type UploadOptions } from './publisher_upload';
import { randomId } from './random_id';

interface Broadcast {
  /** Proves who broadcasts; where to, the backend says. */
  token: string;
  /**
   * Asked on each connection, before anything is recorded: the host has told the backend by then that the broadcast
   * pauses, if it was on the air. False when it can't begin now.
   */
  mayBegin: () => Promise<boolean>;
  /** The host takes no broadcast of this user. */
  onRefused: () => void;
}

export interface Publisher {
  readonly camera: Pick<Camera, 'stream' | 'problem' | 'canFlip' | 'isMirrored'>;
  /** The camera's picture, to be placed once. */
  readonly preview: HTMLElement | null;
  /** Viewers can see it now. */
  readonly isOnAir: boolean;
  /** Somebody may have seen it. */
  readonly wasOnAir: boolean;
  /** Seconds of the recording haven't reached the host yet. */
  readonly isLate: boolean;
  /** The network takes less than the chosen bitrate. */
  readonly isLowered: boolean;
  openCamera(): Promise<boolean>;
  /** For another app that needs the camera; `openCamera` brings it back. */
  releaseCamera(): void;
  switchCameraFace(): Promise<boolean>;
  /** Does nothing while it publishes already. A connection that breaks off is taken up again. */
  startPublish(broadcast: Broadcast): void;
  /** Nothing more leaves the phone. The stream ends once `until` is settled, for who has to hear of a pause first. */
  stopPublish(until?: Promise<unknown>): void;
  /** 6 for high definition, 3 for standard. */
  setBitrate(level: number): void;
  setSendVideoOnly(flag: boolean): void;
  dispose(): void;
}

export const HIGH_BITRATE = 6;
const MEGABIT = 1024 * 1024;
const inMegabits = (bytes: number) => (bytes * 8) / MEGABIT;
/** Below, it is no picture any more. */
const LEAST = 0.3;
/** In megabits, as the rest. */
const SOUND = 0.125;
/** Of what a slow network takes, since it isn't steady. */
const SAFE = 0.8;
/** Another recording has viewers wait: it has to be so much smaller. */
const WORTH_IT = 0.7;
/** By then (ms) a slow network may take more again: twice as long for each time that it was too slow. */
const TRY_MORE_AFTER = 30_000;
/** So many times as much is tried then. Where the network is still slow, viewers wait the longer, the more it is. */
const MORE = 4;

/** So long (ms) after its end a stream may have left viewers without a word. Later, another phone's may have begun. */
const RETURNS_WITHIN = 30_000;

/** Between two connections, in milliseconds. */
const FIRST_PAUSE = 200;
const LONGEST_PAUSE = 3000;

type Mix = Pick<PublisherMix, 'preview' | 'output' | 'show' | 'roll' | 'setSound' | 'dispose'>;
type Upload = Pick<PublisherUpload, 'close' | 'giveWay'>;

export class PhonePublisher implements Publisher {
  isOnAir = false;
  wasOnAir = false;
  isLate = false;
  /** Both in megabits. */
  private chosen = HIGH_BITRATE;
  private bitrate = HIGH_BITRATE;
  readonly #life = new Lifetime();
  readonly #id = randomId();
  #broadcast: Broadcast | null = null;
  #upload: Upload | null = null;
  #endRetry = () => {};
  /** Connections since it was last on the air. */
  #failures = 0;
  /** Of the recording, in megabits. */
  #recorded = HIGH_BITRATE;
  #tryMoreAfter = TRY_MORE_AFTER;
  /** When (ms) it was last on the air. */
  #leftAirAt = 0;
  #endHope = () => {};

  constructor(
    readonly camera = new Camera({ width: 1280, height: 720, side: 'user' }),
    private readonly mix: Mix = new PublisherMix(),
    private readonly send: (options: UploadOptions) => Upload = (options) => new PublisherUpload(options),
  ) {
    makeAutoObservable<this, 'mix' | 'send'>(
      this,
      { camera: false, mix: false, send: false },
      { autoBind: true },
    );
  }

  get isLowered(): boolean {
    return this.bitrate < this.chosen;
  }

  get preview(): HTMLElement | null {
    return this.mix.preview;
  }

  async openCamera(): Promise<boolean> {
    const isOpen = await this.camera.open();
    this.showCamera();
    return isOpen;
  }

  releaseCamera(): void {
    this.camera.close();
    this.mix.show(null);
  }

  async switchCameraFace(): Promise<boolean> {
    const isOpen = await this.camera.flip();
    this.showCamera();
    return isOpen;
  }

  startPublish(broadcast: Broadcast): void {
    if (this.#broadcast) return;
    this.#broadcast = broadcast;
    this.#failures = 0;
    this.bitrate = this.chosen;
    this.#tryMoreAfter = TRY_MORE_AFTER;
    this.connect();
  }

  stopPublish(until?: Promise<unknown>): void {
    this.#broadcast = null;
    this.disconnect(until);
  }

  setBitrate(level: number): void {
    this.chosen = level;
    this.bitrate = level;
    this.renew();
  }

  setSendVideoOnly(flag: boolean): void {
    this.mix.setSound(!flag);
  }

  dispose(): void {
    this.stopPublish();
    this.#life.end();
    this.releaseCamera();
    this.mix.dispose();
  }

  private showCamera(): void {
    // A call or another app takes it away.
    for (const track of this.camera.stream?.getTracks() ?? []) track.onended = () => void this.openCamera();
    this.mix.show(this.camera.stream);
  }

  /** Recorders keep the bitrate that they begin with. Viewers can be told to wait for another once they see this one. */
  private renew(): void {
    if (!this.isOnAir || this.bitrate === this.#recorded) return;
    this.leaveAir();
    this.#upload?.giveWay();
  }

  private connect(): void {
    if (!this.#broadcast) return;
    this.mix.roll(true);
    this.#recorded = this.bitrate;
    const isCurrent = () => this.#upload === upload;
    const upload = this.send({
      broadcast: this.#id,
      isReturning: this.#failures > 0 && Date.now() - this.#leftAirAt < RETURNS_WITHIN,
      token: this.#broadcast.token,
      recorded: this.mix.output,
      bitrate: this.bitrate * MEGABIT,
      mayBegin: this.#broadcast.mayBegin,
      onAir: () => isCurrent() && this.noteOnAir(),
      onLate: (isLate) => isCurrent() && this.noteDelay(isLate),
      onSlow: (taken, recorded) => isCurrent() && this.sendLess(taken, recorded),
      onEnd: (isRefused) => isCurrent() && this.takeEnd(isRefused),
    });
    this.#upload = upload;
  }

  private disconnect(until?: Promise<unknown>): void {
    this.#endRetry();
    this.leaveAir();
    this.isLate = false;
    const upload = this.#upload;
    this.#upload = null;
    upload?.close(until);
    this.mix.roll(false);
  }

  private leaveAir(): void {
    if (this.isOnAir) this.#leftAirAt = Date.now();
    this.isOnAir = false;
    this.#endHope();
  }

  private noteOnAir(): void {
    this.isOnAir = true;
    this.wasOnAir = true;
    this.#failures = 0;
    if (this.isLowered) this.#endHope = this.#life.after(this.#tryMoreAfter, this.sendMore);
    this.renew();
  }

  private sendMore(): void {
    this.bitrate = Math.min(this.bitrate * MORE, this.chosen);
    this.renew();
  }

  private noteDelay(isLate: boolean): void {
    this.isLate = isLate;
  }

  /** At once to what the network takes. A picture that can't be made much smaller goes on with gaps. */
  private sendLess(taken: number, recorded: number): void {
    const fitting = Math.max(inMegabits(taken) * SAFE - SOUND, LEAST);
    if (fitting > Math.min(this.bitrate, inMegabits(recorded)) * WORTH_IT) return;
    this.bitrate = fitting;
    this.#tryMoreAfter *= 2;
    this.renew();
  }

  private takeEnd(isRefused: boolean): void {
    this.disconnect();
    if (isRefused) {
      const broadcast = this.#broadcast;
      this.#broadcast = null;
      broadcast?.onRefused();
      return;
    }
    const pause = growingPause(this.#failures++, FIRST_PAUSE, LONGEST_PAUSE);
    this.#endRetry = this.#life.after(pause, this.connect);
  }
}
