// What is being written in a chat. It stays, for each user and chat, until it is sent.
import { makeAutoObservable } from 'mobx';
import { leaveField } from '../../../platform/keyboard';
import { Draft } from '../../../utils/draft';
import { type ConversationKey, nameOf } from '../engine/message_types';

/** What the input asks of its chat. */
export interface ChatActions {
  /** False when the text could not be taken. */
  sendMessage(text: string): boolean;
  scrollToEnd(): void;
  pickPicture(): void;
  pickVideo(): void;
  shoot(): void;
}

const DOUBLE_TAP = 400;

type Panel = 'emoji' | 'media';

export class ChatInput {
  panel: Panel | null = null;
  /** Speaks instead of typing. */
  isSpoken = false;
  /** By the page's own clock: the phone's may be set back meanwhile. */
  #sentAt = -Infinity;
  readonly #draft: Draft;
  readonly actions: ChatActions;

  constructor(conversation: ConversationKey, actions: ChatActions) {
    this.#draft = new Draft(nameOf(conversation));
    this.actions = actions;
    makeAutoObservable(this, { actions: false }, { autoBind: true });
  }

  get text(): string {
    return this.#draft.text;
  }

  get isEmpty(): boolean {
    return this.text.trim() === '';
  }

  type(text: string): void {
    this.#draft.type(text);
  }

  addEmoji(phrase: string): void {
    this.type(this.text + phrase);
  }

  /** False when nothing was sent. */
  send(): boolean {
    if (this.isEmpty || !this.actions.sendMessage(this.text)) return false;
    this.#sentAt = performance.now();
    this.type('');
    this.leave();
    return true;
  }

  /** A second time closes it. */
  togglePanel(panel: Panel): void {
    // The second tap of two on "send" lands on what has taken its place.
    if (performance.now() - this.#sentAt < DOUBLE_TAP) return;
    leaveField();
    this.panel = this.panel === panel ? null : panel;
  }

  /** False when there was none. */
  closePanel(): boolean {
    const wasOpen = this.panel !== null;
    this.panel = null;
    return wasOpen;
  }

  /** Back to reading. */
  leave(): void {
    this.panel = null;
    leaveField();
  }

  toggleVoice(): void {
    this.leave();
    this.isSpoken = !this.isSpoken;
  }
}
