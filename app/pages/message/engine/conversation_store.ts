// The conversations of the signed-in user with their newest message and unread count, newest first. The list,
// the red dot and the open chat all go by it, so that they agree.
import { makeAutoObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import {
  OnPrivateMessageEvent,
  OnRefreshGroupDeleteEvent,
  OnRefreshReddotEvent,
} from '../../../eventbus/events';
import { HotEventBusUtils } from '../../../eventbus/event_bus_util';
import { Lifetime } from '../../../eventbus/lifetime';
import type { PrivateMessage } from '../../../model/private_message';
import { SpUtil } from '../../../platform/sp_util';
import { Queue } from '../../../utils/queue';
import { byAge } from './message_order';
import type { MessageStore } from './message_store';
import {
  type ConversationKey,
  MessageType,
  conversationOf,
  isNotice,
  isSameConversation,
  nameOf,
} from './message_types';
import { openChats } from './open_chats';
import { signedIn } from '../../../http/signed_in';

export interface Conversation {
  readonly key: ConversationKey;
  /** The newest one. */
  readonly message: PrivateMessage;
  /** Unread messages; null while nobody has counted. */
  readonly count: number | null;
  /** 0 once the user wants no hint to follow the partner. */
  readonly showToast: number;
}

interface News {
  readonly key: ConversationKey;
  /** How many messages were told while their chat was open. */
  read: number;
}

/** Confirmations and recalls are told before they are stored. */
const STORED_AFTER = 300;

export class ConversationStore {
  readonly conversations = observable.array<Conversation>([], { deep: false });
  systemNotice: PrivateMessage | null = null;
  follower: PrivateMessage | null = null;
  isLoaded = false;
  readonly #store: MessageStore;
  readonly #life = new Lifetime();
  /** What reads and writes the database runs one after the other, so that no count is lost. */
  readonly #steps = new Queue();
  #willReload = false;
  /** Messages that came since their conversation was last looked at. */
  readonly #news = new Map<string, News>();

  constructor(store: MessageStore) {
    this.#store = store;
    makeAutoObservable(
      this,
      { conversations: false, systemNotice: observableRef, follower: observableRef },
      { autoBind: true },
    );
  }

  /** What the red dot stands for. */
  get unreadTotal(): number {
    const inConversations = this.conversations.reduce((sum, { count }) => sum + (count ?? 0), 0);
    return SpUtil.getInt('fansCount') + SpUtil.getInt('systemCount') + inConversations;
  }

  initState(): void {
    this.#life.on(OnPrivateMessageEvent, this.hear);
    this.#life.on(OnRefreshGroupDeleteEvent, ({ groupId }) => this.end({ isGroup: true, id: groupId }));
    this.#life.add(
      reaction(
        () => openChats.current,
        (chat) => chat && void this.markRead(chat),
        { fireImmediately: true },
      ),
    );
    this.#life.add(
      reaction(
        () => this.isLoaded && this.unreadTotal,
        (total) => total !== false && this.showReddot(total),
      ),
    );
    void this.reload();
  }

  dispose(): void {
    this.#life.end();
  }

  /** Reads everything anew. Calls that come before it begins share one reading. */
  async reload(): Promise<void> {
    if (this.#willReload) return this.settled();
    this.#willReload = true;
    await this.inTurn(async () => {
      this.#willReload = false;
      const [messages, unread] = await Promise.all([this.#store.newestOfEach(), this.#store.unread()]);
      const counts = new Map(
        unread.map((row) => [nameOf({ isGroup: row.type === 1, id: row.userId ?? '' }), row]),
      );
      const rows = messages.map((message) => rowOf(message, counts.get(nameOf(conversationOf(message)))));
      await this.readNotices();
      runInAction(() => {
        this.conversations.replace(rows);
        this.isLoaded = true;
      });
    });
  }

  /** Everything that came until now has its effect. */
  settled(): Promise<void> {
    return this.#steps.add(async () => {});
  }

  async markRead(key: ConversationKey): Promise<void> {
    const forgetCount = () => {
      const index = this.indexOf(key);
      const row = this.conversations[index];
      if (row?.count) this.conversations[index] = { ...row, count: 0 };
    };
    forgetCount();
    await this.inTurn(async () => {
      // A reading that was under way may have brought the count back.
      runInAction(forgetCount);
      await this.#store.markRead(key);
    });
  }

  readFollowers(): void {
    SpUtil.putInt('fansCount', 0);
  }

  readSystemNotices(): void {
    SpUtil.putInt('systemCount', 0);
  }

  async delete(key: ConversationKey): Promise<void> {
    await this.inTurn(async () => {
      await this.#store.deleteConversation(key);
      this.forget(key);
    });
  }

  /** What was said while this phone had no connection. */
  takeMissed(messages: readonly PrivateMessage[]): void {
    for (const message of messages) this.addNews(message, this.#store.counts(message));
  }

  /** What the user has just written. */
  takeOwn(message: PrivateMessage): void {
    this.addNews(message, false);
  }

  private hear({ frame, messages }: OnPrivateMessageEvent): void {
    if (frame.startsWith('im.history.')) void this.reload();
    if (frame === 'im.confirm' || frame.startsWith('im.recall.')) {
      this.#life.after(STORED_AFTER, () => void this.reload());
    }
    if (frame === 'im.receive') messages.forEach(this.takeMessage);
  }

  private takeMessage(message: PrivateMessage): void {
    const key = conversationOf(message);
    const { type } = message;
    if (type === MessageType.DISSOLVED || type === MessageType.REMOVED) {
      this.end(key);
    } else if (!key.isGroup && isNotice(type)) {
      void this.inTurn(() => this.readNotices());
    } else {
      this.addNews(message, this.#store.counts(message));
    }
  }

  private addNews(message: PrivateMessage, counts: boolean): void {
    const key = conversationOf(message);
    if (!key.id) return;
    const news = this.#news.get(nameOf(key)) ?? { key, read: 0 };
    if (counts && openChats.isCurrent(key)) news.read += 1;
    if (this.#news.size === 0) void this.inTurn(() => this.takeNews());
    this.#news.set(nameOf(key), news);
  }

  /** All at once: in a lively group a message comes before the one ahead of it is through. */
  private async takeNews(): Promise<void> {
    const news = [...this.#news.values()];
    this.#news.clear();
    const changed: Conversation[] = [];
    for (const { key, read } of news) {
      if (read > 0) await this.#store.markRead(key, read);
      const [message, unread] = await Promise.all([this.#store.latest(key), this.#store.unreadOf(key)]);
      if (message) changed.push(rowOf(message, unread));
    }
    if (changed.length === 0) return;
    runInAction(() => {
      for (const row of changed) {
        const index = this.indexOf(row.key);
        if (index >= 0) this.conversations.splice(index, 1);
        // What was missed in one conversation may come after what was said later in another.
        const older = this.conversations.findIndex((other) => byAge(other.message, row.message) <= 0);
        this.conversations.splice(older < 0 ? this.conversations.length : older, 0, row);
      }
    });
  }

  private async readNotices(): Promise<void> {
    const [notice, follower] = await Promise.all([
      this.#store.latestSystemNotice(),
      this.#store.latestFollower(),
    ]);
    runInAction(() => {
      this.systemNotice = notice;
      this.follower = follower;
    });
  }

  /** A reading that was under way may still have found the group. */
  private end(group: ConversationKey): void {
    void this.inTurn(async () => this.forget(group));
  }

  private forget(key: ConversationKey): void {
    const index = this.indexOf(key);
    if (index >= 0) this.conversations.splice(index, 1);
  }

  private indexOf(key: ConversationKey): number {
    return this.conversations.findIndex((row) => isSameConversation(row.key, key));
  }

  private showReddot(total: number): void {
    // Whoever signs out takes the dot along.
    if (signedIn.id !== this.#store.userId) return;
    SpUtil.putInt('showReddot', total);
    HotEventBusUtils.fire(new OnRefreshReddotEvent());
  }

  private inTurn(step: () => Promise<void>): Promise<void> {
    return this.#steps.add(step).catch((fault: unknown) => console.error(fault));
  }
}

function rowOf(message: PrivateMessage, unread: PrivateMessage | null = null): Conversation {
  const key = conversationOf(message);
  return {
    key,
    message,
    // What came in an open chat is stored as unread until it is told.
    count: openChats.isCurrent(key) ? 0 : numberOf(unread?.count),
    showToast: numberOf(unread?.showToast) ?? 1,
  };
}

function numberOf(value: unknown): number | null {
  return typeof value === 'number' ? value : null;
}
