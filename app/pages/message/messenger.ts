// Private messages of the signed-in user, from the moment the app is open. `messaging.messenger` is null while
// nobody is signed in; screens watch it, since the next user has another one.
//
// A frame that arrives:  engine/message_channel → engine/message_store (the database) → `OnPrivateMessageEvent`
//                        → chat/chat_session (bubbles), engine/conversation_store (the list and the red dot)
// What the user writes:  chat/chat_session → engine/message_store → engine/outbox, until the service confirms it,
//                        and out by engine/message_channel, or engine/chat_files for pictures, videos and voice
import { makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import { signedIn } from '../../http/signed_in';
import { isAppFrozen, isAppHidden } from '../../platform/app_visibility';
import { type Keeping, openDatabase } from '../../platform/database';
import { network } from '../../platform/network';
import { ChatFiles } from './engine/chat_files';
import { ConversationStore } from './engine/conversation_store';
import { Friends } from './engine/friends';
import { GroupCache } from './engine/group_cache';
import { PrivateMessageChannel } from './engine/message_channel';
import { MessageStore } from './engine/message_store';
import { DATABASE_NAME, schema } from './engine/message_tables';
import { Outbox } from './engine/outbox';

export class Messenger {
  readonly outbox: Outbox;
  readonly files: ChatFiles;
  readonly groups: GroupCache;
  readonly friends: Friends;
  readonly conversations: ConversationStore;
  readonly channel: PrivateMessageChannel;

  constructor(readonly store: MessageStore) {
    this.outbox = new Outbox(store);
    this.files = new ChatFiles(store, this.outbox);
    this.groups = new GroupCache(store);
    this.friends = new Friends(store);
    this.conversations = new ConversationStore(store);
    this.channel = new PrivateMessageChannel(store, this.outbox, this.groups);
    this.channel.onMissed = this.conversations.takeMissed;
  }

  get userId(): string {
    return this.store.userId;
  }

  /** What is on its way tells its end to this one only, and to none that is frozen. */
  get isBusy(): boolean {
    return !isAppFrozen() && (this.outbox.isSending || this.channel.isDelivering);
  }

  async open(token: string): Promise<void> {
    await this.outbox.restore();
    await this.groups.open();
    this.friends.open();
    this.conversations.initState();
    this.channel.open(token);
  }

  close(): void {
    this.channel.close();
    this.conversations.dispose();
    this.groups.close();
    this.friends.close();
    this.outbox.end();
    this.store.close();
  }
}

const TRIES_AGAIN_AFTER = 5000;

class Messaging {
  messenger: Messenger | null = null;
  /** Whether this window's messages outlive it. */
  keeping: Keeping = 'here';
  /** Another window has them, until somebody looks at this one. */
  private isResting = false;
  /** Counts the changes: only the latest one still matters. */
  #change = 0;

  constructor() {
    makeAutoObservable(this, { messenger: observableRef }, { autoBind: true });
  }

  /** Follows who is signed in; returns what ends it. */
  start(): () => void {
    const stopWatching = reaction(
      () => (signedIn.id && !this.isResting ? `${signedIn.id} ${signedIn.token}` : ''),
      (wanted) => void this.change(wanted),
      { fireImmediately: true },
    );
    const stopLooking = reaction(isAppHidden, (isHidden) => {
      if (!isHidden) this.isResting = false;
    });
    const stopListening = network.onReturn(() => void this.messenger?.friends.answer.retry());
    return () => {
      stopWatching();
      stopLooking();
      stopListening();
      void this.change('');
    };
  }

  /**
   * Leaves the messages to the window in sight. This one may lie in the background for weeks, as a browser's tab does
   * from which the app was installed. False while something is on its way, or where nothing is kept.
   */
  private rest(): boolean {
    if (this.keeping === 'here' && !this.messenger?.isBusy) this.isResting = true;
    return this.isResting;
  }

  private async change(wanted: string): Promise<void> {
    const change = ++this.#change;
    const isLatest = () => this.#change === change;
    this.messenger?.close();
    this.messenger = null;
    this.keeping = 'here';
    // Signing in changes the token and the user one after the other.
    await Promise.resolve();
    if (!wanted || !isLatest()) return;
    try {
      const messenger = await this.open((keeping) => {
        if (!isLatest()) return;
        runInAction(() => (this.keeping = keeping));
        // The file that was another window's holds more than this one has shown.
        if (keeping === 'here') void this.change(wanted);
      });
      if (isLatest()) runInAction(() => (this.messenger = messenger));
      else messenger.close();
    } catch (fault) {
      console.warn('Private messages could not be opened', fault);
      setTimeout(() => isLatest() && void this.change(wanted), TRIES_AGAIN_AFTER);
    }
  }

  private async open(onChange: (keeping: Keeping) => void): Promise<Messenger> {
    const { id: userId, token } = signedIn;
    const where = { folder: userId, name: DATABASE_NAME, schema };
    const database = await openDatabase({ ...where, onChange, onWanted: this.rest });
    const messenger = new Messenger(new MessageStore(database, userId));
    messenger.channel.countsNotices = this.keeping !== 'elsewhere';
    try {
      await messenger.open(token);
    } catch (fault) {
      // The next try finds the file free.
      messenger.close();
      throw fault;
    }
    return messenger;
  }
}

export const messaging = new Messaging();
