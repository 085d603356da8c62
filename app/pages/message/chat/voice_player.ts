// Plays the voice messages of a chat, one at a time.
import { makeAutoObservable, observableRef } from 'mobx';
import type { PrivateMessage } from '../../../model/private_message';
import { SoundFile } from '../../../platform/sound_file';
import { ToastUtil } from '../../../utils/toast_util';
import { chatFileAddress } from '../engine/chat_files';
import type { ConversationKey } from '../engine/message_types';

export class VoicePlayer {
  /** Null while nothing plays. */
  playing: PrivateMessage | null = null;
  #sound: SoundFile | null = null;

  constructor() {
    makeAutoObservable(this, { playing: observableRef }, { autoBind: true });
  }

  playOrStop(message: PrivateMessage, from: ConversationKey): void {
    const isPlaying = this.playing === message;
    this.stop();
    if (isPlaying) return;
    this.playing = message;
    this.#sound = new SoundFile(chatFileAddress(message, from), (isBroken) => {
      this.stop();
      if (isBroken) ToastUtil.show('语音无法播放');
    });
  }

  stop(): void {
    this.#sound?.stop();
    this.#sound = null;
    this.playing = null;
  }
}
