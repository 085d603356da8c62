// The tab "好友": those who follow one another, first as the phone remembers them, then as the backend says.
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { OnRefreshBlackListEvent, OnRefreshFollowStatusEvent } from '../../../eventbus/events';
import { Lifetime } from '../../../eventbus/lifetime';
import { type Answer, ask, rowsOf } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { PrivateMessage } from '../../../model/private_message';
import { BlackList } from '../../../model/user_info';
import { network } from '../../../platform/network';
import { usePageState } from '../../../routers/page_context';
import { ownPicture } from '../../../utils/pictures';
import { Loaded } from '../../../utils/loaded';
import { FaceImage } from '../../../widget/pictures/face_image';
import { LoadingWidget } from '../../../widget/lists/loading_widget';
import { RetryNotice } from '../../../widget/lists/retry_notice';
import { Search, SearchedList } from '../../../widget/lists/searched_list';
import { openPersonCard } from '../../people/open_person_card';
import type { MessageStore } from '../engine/message_store';
import type { Messenger } from '../messenger';
import { openPartnerChat } from '../open_conversation';
import { UnreadBadge } from './unread_badge';

const MOST_BLOCKED = 500;

export class MyFriendPageState {
  readonly answer = new Loaded(() => this.getFriends());
  readonly search = new Search<PrivateMessage>({
    rows: () => this.friends,
    nameOf: ({ nickname }) => nickname,
  });
  /** By the phone; shown until the backend answers. */
  remembered: readonly PrivateMessage[] = [];
  readonly #store: MessageStore;
  readonly #life = new Lifetime();

  constructor(store: MessageStore) {
    this.#store = store;
    makeAutoObservable(this, { answer: false, search: false, remembered: observableRef });
  }

  get friends(): readonly PrivateMessage[] {
    return this.answer.value ?? this.remembered;
  }

  /** Nobody knows yet whether there are any. */
  get isUnknown(): boolean {
    return this.friends.length === 0 && this.answer.isPending;
  }

  initState(): void {
    void this.remember();
    void this.answer.load();
    // A failure isn't worth a word: who stands there stays good, and the tab may not even be open.
    this.#life.add(network.onReturn(() => void this.answer.retry()));
    this.#life.on(OnRefreshFollowStatusEvent, () => void this.answer.load());
    this.#life.on(OnRefreshBlackListEvent, () => void this.answer.load());
  }

  dispose(): void {
    this.#life.end();
  }

  private async remember(): Promise<void> {
    const friends = await this.#store.friends();
    runInAction(() => (this.remembered = friends));
  }

  private async getFriends(): Promise<Answer<PrivateMessage[]>> {
    const [friends, blocked] = await Promise.all([
      ask.get(ServiceUrl.GET_FRIENDS, {}, rowsOf(PrivateMessage)),
      ask.get(ServiceUrl.GET_BLACK_LIST, { page: 1, num: MOST_BLOCKED }, rowsOf(BlackList)),
    ]);
    if (!friends.ok) return friends;
    const ids = new Set<string | null>(blocked.ok ? blocked.value.map(({ id }) => id) : []);
    const value = friends.value.filter(({ userId }) => !ids.has(userId));
    void this.#store.replaceFriends(value);
    return { ok: true, value };
  }
}

export const MyFriendPage = observer(function MyFriendPage({ messenger }: { messenger: Messenger }) {
  const { answer, friends, search, isUnknown } = usePageState(() => new MyFriendPageState(messenger.store));
  if (isUnknown) return <LoadingWidget />;
  if (answer.failure && friends.length === 0) {
    return (
      <div className="flex h-full flex-col justify-center">
        <RetryNotice text={answer.failure} onRetry={answer.load} />
      </div>
    );
  }
  return (
    <SearchedList
      search={search}
      hint="搜索好友"
      empty="赶紧去添加好友吧~"
      notFound="找不到该好友哦~"
      keyOf={({ userId }) => userId}
    >
      {(friend) => <FriendsItem friend={friend} />}
    </SearchedList>
  );
});

const FriendsItem = observer(function FriendsItem({ friend }: { friend: PrivateMessage }) {
  const { userId, nickname, face, count } = friend;
  return (
    <div className="flex h-60 items-center border-b-[0.5px] border-line">
      <button
        className="pressable h-full shrink-0 pl-16"
        aria-label={`${nickname}的名片`}
        onClick={() => openPersonCard(userId)}
      >
        <span className="relative block">
          <FaceImage src={face} className="size-40 rounded-full border border-paper" />
          <UnreadBadge count={Number(count)} />
        </span>
      </button>
      <button
        className="pressable flex h-full min-w-0 grow items-center gap-12 px-12 text-left"
        onClick={() => openPartnerChat(friend)}
      >
        <span className="min-w-0 grow truncate text-16">{nickname}</span>
        <img src={ownPicture('video_message/icon_comment')} alt="" className="size-28" />
      </button>
    </div>
  );
});
