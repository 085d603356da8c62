// The signed-in user's friends, who follow one another: first as the phone remembers them, then as the backend says.
// Wherever a friend is named, it is by this record, so that a new name shows before the next message.
import { makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
import {
  OnPrivateMessageEvent,
  OnRefreshBlackListEvent,
  OnRefreshFollowStatusEvent,
} from '../../../eventbus/events';
import { Lifetime } from '../../../eventbus/lifetime';
import { type Answer, ask, rowsOf } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { PrivateMessage } from '../../../model/private_message';
import { BlackList } from '../../../model/user_info';
import { Loaded } from '../../../utils/loaded';
import type { MessageStore } from './message_store';
import { isChatType, isGroupMessage } from './message_types';

const MOST_BLOCKED = 500;
/** Names change seldom enough. */
const FRESH = 10_000;

export class Friends {
  readonly answer = new Loaded(() => this.fetch());
  /** By the phone; shown until the backend answers. */
  private remembered: readonly PrivateMessage[] = [];
  #askedAt = 0;
  readonly #store: MessageStore;
  readonly #life = new Lifetime();

  constructor(store: MessageStore) {
    this.#store = store;
    makeAutoObservable<this, 'remembered'>(
      this,
      { answer: false, remembered: observableRef },
      { autoBind: true },
    );
  }

  get all(): readonly PrivateMessage[] {
    return this.answer.value ?? this.remembered;
  }

  open(): void {
    void this.remember();
    // Who signs out while the database opens has closed it by then.
    this.#life.after(0, () => void this.answer.load());
    this.#life.on(OnRefreshFollowStatusEvent, () => void this.answer.load());
    this.#life.on(OnRefreshBlackListEvent, () => void this.answer.load());
    this.#life.on(OnPrivateMessageEvent, ({ frame, messages }) => {
      if (frame !== 'im.receive') return;
      for (const message of messages)
        if (isChatType(message.type) && !isGroupMessage(message)) this.rename(message);
    });
  }

  close(): void {
    this.#life.end();
  }

  /** Nobody knows yet whether there are any. */
  get isUnknown(): boolean {
    return this.all.length === 0 && this.answer.isPending;
  }

  find(userId: string): PrivateMessage | undefined {
    return this.all.find((friend) => friend.userId === userId);
  }

  /** Somebody looks at their names. */
  refresh(): void {
    if (Date.now() - this.#askedAt > FRESH) void this.answer.update();
  }

  private rename({ userId, nickname, face }: PrivateMessage): void {
    const friend = this.find(userId ?? '');
    if (friend && nickname) Object.assign(friend, { nickname, face });
  }

  private async remember(): Promise<void> {
    const friends = await this.#store.friends();
    runInAction(() => (this.remembered = friends.map((friend) => observable(friend))));
  }

  private async fetch(): Promise<Answer<PrivateMessage[]>> {
    this.#askedAt = Date.now();
    const [friends, blocked] = await Promise.all([
      ask.get(ServiceUrl.GET_FRIENDS, {}, rowsOf(PrivateMessage)),
      ask.get(ServiceUrl.GET_BLACK_LIST, { page: 1, num: MOST_BLOCKED }, rowsOf(BlackList)),
    ]);
    if (!friends.ok) return friends;
    const ids = new Set<string | null>(blocked.ok ? blocked.value.map(({ id }) => id) : []);
    const value = friends.value.filter(({ userId }) => !ids.has(userId));
    void this.#store.replaceFriends(value);
    runInAction(() => (this.remembered = value));
    return { ok: true, value: value.map((friend) => observable(friend)) };
  }
}
