// Plays the voice messages of a chat, one at a time.
import { makeAutoObservable, observableRef } from 'mobx';
import type { PrivateMessage } from '../../../model/private_message';
import { SoundFile } from '../../../platform/sound_file';
import { readFileInfo } from '../engine/message_frames';

export class VoicePlayer {
  /** Null while nothing plays. */
  playing: PrivateMessage | null = null;
  #sound: SoundFile | null = null;

  constructor() {
    makeAutoObservable(this, { playing: observableRef }, { autoBind: true });
  }

  /** Nothing happens while the file isn't on this phone. */
  playOrStop(message: PrivateMessage): void {
    const { localFile, localUrl } = readFileInfo(message);
    const isPlaying = this.playing === message;
    this.stop();
    if (isPlaying || !localFile || !localUrl) return;
    this.playing = message;
    this.#sound = new SoundFile(localUrl, this.stop);
  }

  stop(): void {
    this.#sound?.stop();
    this.#sound = null;
    this.playing = null;
  }
}
