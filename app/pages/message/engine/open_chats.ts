// Which conversation is on screen. Chats can lie on top of each other: closing one brings the one below back.
import { makeAutoObservable, observable } from 'mobx';
import { type ConversationKey, isSameConversation } from './message_types';

class OpenChats {
  private readonly chats = observable.array<ConversationKey>([], { deep: false });

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  /** What arrives in it is read at once. */
  get current(): ConversationKey | null {
    return this.chats.at(-1) ?? null;
  }

  isCurrent(conversation: ConversationKey): boolean {
    return this.current !== null && isSameConversation(this.current, conversation);
  }

  /** For a chat that opens; the answer is for when it closes. */
  open({ isGroup, id }: ConversationKey): () => void {
    const chat = { isGroup, id };
    this.chats.push(chat);
    return () => this.close(chat);
  }

  private close(chat: ConversationKey): void {
    this.chats.remove(chat);
  }
}

export const openChats = new OpenChats();
