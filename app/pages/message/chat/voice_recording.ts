// A voice message while its button is held.
import { makeAutoObservable, runInAction } from 'mobx';
import { device } from '../../../platform/device';
import { type Recording, VoiceRecorder } from '../../../platform/voice_recorder';
import { ToastUtil } from '../../../utils/toast_util';
import { LONG_PRESS } from './use_presses';

export class VoiceRecording {
  isHeld = false;
  /** What is said now will be heard. */
  isRecording = false;
  #heldSince = 0;
  readonly #recorder = new VoiceRecorder();
  readonly #send: (recording: Recording) => void;

  constructor(send: (recording: Recording) => void) {
    this.#send = send;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  async start(): Promise<void> {
    if (this.isHeld) return;
    this.isHeld = true;
    this.#heldSince = performance.now();
    device.vibrate();
    const isOpen = await this.#recorder.start();
    runInAction(() => {
      this.isHeld &&= isOpen;
      this.isRecording = this.isHeld;
    });
    if (!isOpen) ToastUtil.show('无法录音，请允许使用麦克风');
  }

  /** The finger left the button, or went too far from it. */
  async finish(isMeant: boolean): Promise<void> {
    if (!this.isHeld) return;
    this.isHeld = false;
    this.isRecording = false;
    const isTap = performance.now() - this.#heldSince < LONG_PRESS;
    const recording = await this.#recorder.stop();
    if (recording && isMeant && !isTap) this.#send(recording);
  }
}
