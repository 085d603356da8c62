// The hint in a chat to follow the partner, until the user follows or wants no hint.
import { makeAutoObservable, reaction, runInAction } from 'mobx';
import { Lifetime } from '../../../eventbus/lifetime';
import { ask } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { signedIn } from '../../../http/signed_in';
import { int, record } from '../../../model/codec';
import { type Followable, FollowUtil } from '../../../utils/follow_util';
import { ToastUtil } from '../../../utils/toast_util';
import type { ConversationKey } from '../engine/message_types';
import { type Messenger, messaging } from '../messenger';

/** 1 is yes. */
const Relation = record('Relation', { follow: int, fan: int });

export class FollowHint {
  /** Null until the backend has told whether the user follows. */
  private partner: Followable | null = null;
  private isFan = false;
  private isWanted = false;
  readonly #key: ConversationKey;
  readonly #life = new Lifetime();

  constructor(partnerId: string) {
    this.#key = { isGroup: false, id: partnerId };
    makeAutoObservable(this, {}, { autoBind: true });
  }

  initState(): void {
    this.#life.add(reaction(() => messaging.messenger, this.load, { fireImmediately: true }));
    FollowUtil.hear(this.#life, (id) => (id === this.#key.id && this.partner) || undefined);
  }

  dispose(): void {
    this.#life.end();
  }

  get isShown(): boolean {
    return this.isWanted && this.partner?.isFollow === false && this.#key.id !== signedIn.id;
  }

  get button(): string {
    return this.isFan ? '回关' : '关注';
  }

  async follow(): Promise<void> {
    const { partner } = this;
    if (!partner) return;
    await FollowUtil.doFollowOrDelete(partner);
    if (partner.isFollow) ToastUtil.show('关注成功');
  }

  async ignore(): Promise<void> {
    this.isWanted = false;
    await messaging.messenger?.store.saveUnread([{ key: this.#key, count: 0, showToast: 0 }]);
    await messaging.messenger?.conversations.reload();
  }

  private async load(messenger: Messenger | null): Promise<void> {
    if (!messenger || this.#key.id === messenger.userId) return;
    const [row, relation] = await Promise.all([
      messenger.store.unreadOf(this.#key),
      ask.get(ServiceUrl.GET_FRIENDS_RELATION, { userId: this.#key.id }, Relation.fromJson),
    ]);
    if (messaging.messenger !== messenger) return;
    if (!relation.ok) ToastUtil.show(relation.message);
    runInAction(() => {
      this.isWanted = row?.showToast !== 0;
      if (!relation.ok) return;
      const { follow, fan } = relation.value;
      this.partner = { id: this.#key.id, isFollow: follow === 1, fans: null };
      this.isFan = fan === 1;
    });
  }
}
