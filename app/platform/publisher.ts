// An anchor's way on the air: the phone's camera and microphone, and the live stream made of them.
import { makeAutoObservable } from 'mobx';
import { Lifetime } from '../eventbus/lifetime';
import { Camera } from './camera';
import { PAUSED } from './publish_protocol';
import { PublisherMix } from './publisher_mix';
import { PublisherUpload, type UploadOptions } from './publisher_upload';
import { randomId } from './random_id';

/** `paused`: the page was out of sight for too long. `failed`: there is no getting through. */
export type PublishEnd = 'paused' | 'failed';

interface Broadcast {
  /** Proves who broadcasts; where to, the backend says. */
  token: string;
  /**
   * Asked before it goes on after a break: the host pauses the broadcast of a phone that falls silent. False when it
   * is not to go on.
   */
  onReturn: () => Promise<boolean>;
  /** It has ended without `stopPublish`. */
  onEnd: (end: PublishEnd) => void;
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

const TRY_AGAIN_AFTER = 1000;
/** Long enough for a host to start again, or for the media server to give up a connection that has died. */
const PATIENCE = 15_000;
/** For the host to tell that viewers wait for another recording. */
const TO_GIVE_WAY = 5000;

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
  /** Of the recording, in megabits. */
  #recorded = HIGH_BITRATE;
  /** The upload ends for the next one. */
  #isRenewing = false;
  /** When it was last on the air, or began to try. */
  #lastGoodAt = 0;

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
    this.#lastGoodAt = Date.now();
    this.bitrate = this.chosen;
    // The host may still hold the stream from before a pause, and tells of the pause only now.
    this.connect(this.wasOnAir ? undefined : () => true);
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
    this.#isRenewing = true;
    this.#endRetry = this.#life.after(TO_GIVE_WAY, this.connect);
    this.#upload?.giveWay();
  }

  private connect(mayBegin?: UploadOptions['mayBegin']): void {
    this.disconnect();
    if (!this.#broadcast) return;
    this.mix.roll(true);
    this.#recorded = this.bitrate;
    const isCurrent = () => this.#upload === upload;
    const upload = this.send({
      broadcast: this.#id,
      token: this.#broadcast.token,
      recorded: this.mix.output,
      bitrate: this.bitrate * MEGABIT,
      mayBegin: mayBegin ?? this.#broadcast.onReturn,
      onAir: () => isCurrent() && this.noteOnAir(),
      onLate: (isLate) => isCurrent() && this.noteDelay(isLate),
      onSlow: (taken, recorded) => isCurrent() && this.sendLess(taken, recorded),
      onEnd: (code) => isCurrent() && this.takeEnd(code),
    });
    this.#upload = upload;
  }

  private disconnect(until?: Promise<unknown>): void {
    this.#endRetry();
    this.#isRenewing = false;
    if (this.isOnAir) this.leaveAir();
    this.isLate = false;
    const upload = this.#upload;
    this.#upload = null;
    upload?.close(until);
    this.mix.roll(false);
  }

  private leaveAir(): void {
    this.isOnAir = false;
    this.#lastGoodAt = Date.now();
  }

  private noteOnAir(): void {
    this.isOnAir = true;
    this.wasOnAir = true;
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
    this.renew();
  }

  private takeEnd(code: number): void {
    if (this.#isRenewing) {
      this.connect();
      return;
    }
    this.disconnect();
    if (code !== PAUSED && Date.now() - this.#lastGoodAt < PATIENCE) {
      this.#endRetry = this.#life.after(TRY_AGAIN_AFTER, this.connect);
      return;
    }
    const broadcast = this.#broadcast;
    this.#broadcast = null;
    broadcast?.onEnd(code === PAUSED ? 'paused' : 'failed');
  }
}
