// Plays a sound from the network or from the app's own files, alone.
import { files } from './files';
import { sound } from './sound';

export class SoundFile {
  private readonly audio = new Audio();
  private isOver = false;

  /** `onEnd` runs when it has ended, can't be played or gives way to another sound; not after `stop`. */
  constructor(
    address: string,
    private readonly onEnd: (isBroken: boolean) => void,
  ) {
    this.audio.onended = () => this.end();
    this.audio.onerror = () => this.end(true);
    void this.play(address).catch(() => this.end(true));
  }

  stop(): void {
    if (this.isOver) return;
    this.isOver = true;
    sound.give(this);
    this.audio.pause();
    URL.revokeObjectURL(this.audio.src);
  }

  yieldSound(isSilent: boolean): void {
    if (isSilent) this.end();
  }

  private async play(address: string): Promise<void> {
    sound.take(this);
    if (address.startsWith('http')) this.audio.src = address;
    else {
      const file = await files.read(address);
      if (this.isOver) return;
      if (!file) throw new Error('no such file');
      this.audio.src = URL.createObjectURL(file);
    }
    await this.audio.play();
  }

  private end(isBroken = false): void {
    if (this.isOver) return;
    this.stop();
    this.onEnd(isBroken);
  }
}
