// Plays a sound from the app's own files, alone.
import { files } from './files';
import { sound } from './sound';

export class SoundFile {
  private readonly audio = new Audio();
  private isOver = false;

  /** `onEnd` runs when it has ended, can't be played or gives way to another sound; not after `stop`. */
  constructor(
    path: string,
    private readonly onEnd: () => void,
  ) {
    this.audio.onended = this.audio.onerror = () => this.end();
    void this.play(path).catch(() => this.end());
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

  private async play(path: string): Promise<void> {
    sound.take(this);
    const file = await files.read(path);
    if (this.isOver) return;
    if (!file) throw new Error(`no file ${path}`);
    this.audio.src = URL.createObjectURL(file);
    await this.audio.play();
  }

  private end(): void {
    if (this.isOver) return;
    this.stop();
    this.onEnd();
  }
}
