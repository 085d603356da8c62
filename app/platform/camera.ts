// The phone's cameras with its microphone: the picture to show and record, the torch, and the other side.
import { makeAutoObservable, observableRef, runInAction } from 'mobx';

/** Refused by the user; not there; or in use by another app. */
type CameraProblem = 'refused' | 'missing' | 'busy';

/** What to tell the user. */
export const cameraHelp: Record<CameraProblem, string> = {
  refused: '无法使用摄像头和麦克风，请在浏览器的网站设置中允许后重试',
  missing: '没有找到可用的摄像头和麦克风',
  busy: '摄像头正被其他应用占用，请关闭后重试',
};

type Side = 'environment' | 'user';

interface Wish {
  width: number;
  height: number;
  /** Which way the first picture looks: from the phone's back, unless said otherwise. */
  side?: Side;
}

type Devices = Pick<MediaDevices, 'getUserMedia' | 'enumerateDevices'>;

// Not every browser has a torch, and TypeScript knows none.
type WithTorch<T> = T & { torch?: boolean };

export class Camera {
  /** Null while there is no picture. Another one after `flip`, with the same microphone. */
  stream: MediaStream | null = null;
  problem: CameraProblem | null = null;
  isTorchOn = false;
  canFlip = false;
  #side: Side;
  #turn = 0;
  readonly #wish: Wish;
  readonly #devices: Devices | undefined;

  /** Asks for that size, and takes what is nearest. A page that came over plain http has no devices. */
  constructor(
    wish: Wish = { width: 1280, height: 720 },
    devices: Devices | undefined = navigator.mediaDevices,
  ) {
    this.#wish = wish;
    this.#side = wish.side ?? 'environment';
    this.#devices = devices;
    makeAutoObservable(this, { stream: observableRef }, { autoBind: true });
  }

  get canTorch(): boolean {
    const capabilities: WithTorch<MediaTrackCapabilities> | undefined = this.picture?.getCapabilities?.();
    return capabilities?.torch === true;
  }

  /** The user's own face is shown as in a mirror. */
  get isMirrored(): boolean {
    return this.picture?.getSettings().facingMode === 'user';
  }

  /** Asks for permission where that is needed. False, and `problem` says why, when there is no picture. */
  async open(): Promise<boolean> {
    this.close();
    return this.take({ facingMode: { ideal: this.#side } }, true);
  }

  /** Shows the other side; where that fails, the old one again. */
  async flip(): Promise<boolean> {
    const before = this.picture?.getSettings().deviceId;
    if (!before || !this.canFlip) return false;
    const turn = this.#turn;
    const cameras = (await this.cameras()).map(({ deviceId }) => deviceId);
    if (turn !== this.#turn) return false;
    const side = this.#side === 'user' ? 'environment' : 'user';
    // Most phones lend one camera at a time.
    this.picture?.stop();
    let isOpen = await this.take({ facingMode: { ideal: side } });
    // Cameras that don't know which way they look are taken in turn.
    if (isOpen && this.picture?.getSettings().deviceId === before) {
      this.picture.stop();
      const next = cameras[(cameras.indexOf(before) + 1) % cameras.length];
      isOpen = await this.take({ deviceId: { exact: next } });
    }
    if (isOpen) this.#side = side;
    else if (this.problem) await this.take({ deviceId: { exact: before } });
    return isOpen;
  }

  async toggleTorch(): Promise<void> {
    const torch = !this.isTorchOn;
    const wish: WithTorch<MediaTrackConstraintSet> = { torch };
    const { picture } = this;
    try {
      await picture?.applyConstraints({ advanced: [wish] });
      if (picture === this.picture) runInAction(() => (this.isTorchOn = torch));
    } catch {
      // It stays as it was, and so does its button.
    }
  }

  /** Also gives back what a waiting `open` or `flip` still gets. */
  close(): void {
    this.#turn += 1;
    for (const track of this.stream?.getTracks() ?? []) track.stop();
    this.stream = null;
    this.isTorchOn = false;
  }

  /** Another app has it now, or it was unplugged. */
  private lose(track: MediaStreamTrack): void {
    if (track !== this.picture) return;
    this.close();
    this.problem = 'busy';
  }

  private get picture(): MediaStreamTrack | undefined {
    return this.stream?.getVideoTracks()[0];
  }

  private async cameras(): Promise<MediaDeviceInfo[]> {
    const devices = await this.#devices?.enumerateDevices().catch(() => []);
    return (devices ?? []).filter(({ kind }) => kind === 'videoinput');
  }

  private async take(which: MediaTrackConstraints, audio = false): Promise<boolean> {
    const turn = ++this.#turn;
    try {
      if (!this.#devices) throw new DOMException('', 'NotFoundError');
      const { width, height } = this.#wish;
      const video = { ...which, width: { ideal: width }, height: { ideal: height } };
      const taken = await this.#devices.getUserMedia({ video, audio });
      const cameras = await this.cameras();
      if (turn !== this.#turn) {
        for (const track of taken.getTracks()) track.stop();
        return false;
      }
      runInAction(() => {
        const sound = this.stream?.getAudioTracks() ?? [];
        this.stream = audio ? taken : new MediaStream([...taken.getVideoTracks(), ...sound]);
        this.problem = null;
        for (const track of taken.getVideoTracks()) track.onended = () => this.lose(track);
        this.isTorchOn = false;
        this.canFlip = cameras.length > 1;
      });
      return true;
    } catch (fault) {
      if (turn === this.#turn) runInAction(() => (this.problem = problemOf(fault)));
      return false;
    }
  }
}

function problemOf(fault: unknown): CameraProblem {
  const name = fault instanceof DOMException ? fault.name : '';
  if (name === 'NotAllowedError' || name === 'SecurityError') return 'refused';
  return name === 'NotFoundError' || name === 'OverconstrainedError' ? 'missing' : 'busy';
}
