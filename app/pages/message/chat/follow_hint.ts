// The hint in a chat to follow the partner, until the user follows or wants no hint.
import { makeAutoObservable, reaction, runInAction } from 'mobx';
import { HotEventBusUtils } from '../../../eventbus/event_bus_util';
import { OnRefreshFollowStatusEvent } from '../../../eventbus/events';
import { Lifetime } from '../../../eventbus/lifetime';
import { ask } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { signedIn } from '../../../http/signed_in';
import { int, record, type RecordOf } from '../../../model/codec';
import { ToastUtil } from '../../../utils/toast_util';
import type { ConversationKey } from '../engine/message_types';
import { type Messenger, messaging } from '../messenger';

/** 1 is yes. */
const Relation = record('Relation', { follow: int, fan: int });

export class FollowHint {
  private relation: RecordOf<typeof Relation> | null = null;
  private isWanted = false;
  private isFollowing = false;
  readonly #key: ConversationKey;
  readonly #life = new Lifetime();

  constructor(partnerId: string) {
    this.#key = { isGroup: false, id: partnerId };
    makeAutoObservable(this, {}, { autoBind: true });
  }

  initState(): void {
    this.#life.add(reaction(() => messaging.messenger, this.load, { fireImmediately: true }));
    this.#life.on(OnRefreshFollowStatusEvent, ({ userId, isFollow }) => {
      if (userId === this.#key.id) this.setFollow(isFollow);
    });
  }

  dispose(): void {
    this.#life.end();
  }

  get isShown(): boolean {
    const { relation, isWanted } = this;
    return isWanted && relation !== null && relation.follow !== 1 && this.#key.id !== signedIn.id;
  }

  get button(): string {
    return this.relation?.fan === 1 ? '回关' : '关注';
  }

  async follow(): Promise<void> {
    if (this.isFollowing) return;
    this.isFollowing = true;
    const outcome = await ask.post(ServiceUrl.DO_FOLLOW, { selectId: this.#key.id });
    runInAction(() => (this.isFollowing = false));
    if (!outcome.ok) {
      ToastUtil.show(outcome.message);
      return;
    }
    HotEventBusUtils.fire(new OnRefreshFollowStatusEvent(this.#key.id, true));
    ToastUtil.show('关注成功');
  }

  async ignore(): Promise<void> {
    this.isWanted = false;
    await messaging.messenger?.store.saveUnread([{ key: this.#key, count: 0, showToast: 0 }]);
    await messaging.messenger?.conversations.reload();
  }

  private async load(messenger: Messenger | null): Promise<void> {
    this.relation = null;
    if (!messenger || this.#key.id === messenger.userId) return;
    const [row, relation] = await Promise.all([
      messenger.store.unreadOf(this.#key),
      ask.get(ServiceUrl.GET_FRIENDS_RELATION, { userId: this.#key.id }, Relation.fromJson),
    ]);
    if (messaging.messenger !== messenger) return;
    if (!relation.ok) ToastUtil.show(relation.message);
    runInAction(() => {
      this.isWanted = row?.showToast !== 0;
      if (relation.ok) this.relation = relation.value;
    });
  }

  private setFollow(isFollow: boolean): void {
    if (this.relation) this.relation.follow = isFollow ? 1 : 0;
  }
}
