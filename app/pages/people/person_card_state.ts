// What a card of a user shows and can do: follow, block, write, and mute where the viewer has the right to.
import { makeAutoObservable, runInAction } from 'mobx';
import { OnRefreshGroupEvent } from '../../eventbus/events';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { Lifetime } from '../../eventbus/lifetime';
import { ask, type Answer } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { RoomUserInfo } from '../../model/user_info';
import type { PageEntry } from '../../routers/page_stack';
import { FollowUtil } from '../../utils/follow_util';
import { isolated } from '../../utils/isolated';
import { ToastUtil } from '../../utils/toast_util';
import { UserInfoUtil } from '../../utils/user_info_util';
import { askFirst } from '../../widget/dialogs/show_confirm_dialog';

/** A place in which the viewer may silence others. */
export interface MutingPlace {
  /** Left out, the user's record tells it. */
  isMuted?: boolean;
  setMute(userId: string, mutes: boolean): Promise<Answer<unknown>>;
  /** The card closes with it. */
  afterChange?(isMuted: boolean): void;
}

/** An anchor's room has the anchor's id. */
export const ownRoom: MutingPlace = {
  setMute(userId, mutes) {
    const data = { roomId: signedIn.id, userId };
    if (mutes) return ask.post(ServiceUrl.DO_BAN, data, String, { ifLost: 'repeat' });
    // Asked for again, it is refused: nobody is muted any more.
    const find = async () => {
      const user = await loadUser(userId);
      return user.ok ? { ok: true as const, value: user.value.isChatBan ? undefined : '' } : user;
    };
    return ask.delete(ServiceUrl.DO_BAN, data, String, { ifLost: { find } });
  },
};

const loadUser = (id: string) =>
  ask.get(`${ServiceUrl.GET_USER_INFO}?userId=${id}`, {}, RoomUserInfo.fromJson);

export function groupOf(groupId: string, ban: boolean, doBan: (ban: boolean) => void): MutingPlace {
  return {
    isMuted: ban,
    setMute: (userId, mutes) => ask.put(ServiceUrl.DO_MEMBER_BAN, { groupId, ban: mutes, userId }),
    afterChange(isMuted) {
      doBan(isMuted);
      HotEventBusUtils.fire(new OnRefreshGroupEvent(groupId));
    },
  };
}

export class PersonCardState {
  /** Empty until the answer comes, and when it doesn't. */
  user = RoomUserInfo.create();
  /** Why it didn't come. */
  failure = '';
  readonly #life = new Lifetime();
  readonly #card: PageEntry;
  readonly #place: MutingPlace | null;

  constructor(
    card: PageEntry,
    readonly userid: string,
    place: MutingPlace | null = null,
  ) {
    this.#card = card;
    this.#place = place;
    makeAutoObservable(this, { userid: false }, { autoBind: true });
  }

  get isOwn(): boolean {
    return this.userid === signedIn.id;
  }

  get canMute(): boolean {
    return this.#place !== null && !this.isOwn;
  }

  get isMuted(): boolean {
    return this.#place?.isMuted ?? this.user.isChatBan;
  }

  initState(): void {
    void this.getUserInfo();
    FollowUtil.hear(this.#life, (id) => (id === this.user.id ? this.user : undefined));
    this.#life.add(signedIn.onChange(() => void this.getUserInfo()));
  }

  dispose(): void {
    this.#life.end();
  }

  async getUserInfo(): Promise<void> {
    const viewer = signedIn.id;
    this.failure = '';
    const user = await loadUser(this.userid);
    if (this.#card.isClosing || viewer !== signedIn.id) return;
    runInAction(() => {
      if (user.ok) this.user = { ...user.value, userid: this.userid };
      else this.failure = user.message;
    });
    // Where there is nothing yet, the card says why itself.
    if (!user.ok && this.user.id) ToastUtil.show(user.message);
  }

  doFollowOrDelete(): void {
    void FollowUtil.doFollowOrDelete(this.user);
  }

  doBlacklist(): void {
    const { id, username } = this.user;
    if (!UserInfoUtil.isLoginOrGotoLogin() || !id) return;
    const block = async () => {
      if (await FollowUtil.block(id, username)) this.#card.close();
    };
    askFirst('您确认拉黑该用户？', block, '确定');
  }

  doBanList(): void {
    if (!UserInfoUtil.isLoginOrGotoLogin() || !this.user.id) return;
    if (this.isMuted) void this.setMute(false);
    else askFirst('您确认禁言该用户？', () => this.setMute(true), '确定');
  }

  private async setMute(mutes: boolean): Promise<void> {
    const { user } = this;
    const place = this.#place;
    if (!place) return;
    const outcome = await place.setMute(this.userid, mutes);
    if (!outcome.ok) {
      ToastUtil.show(outcome.message);
      return;
    }
    ToastUtil.show(`已将${isolated(user.username)}${mutes ? '禁言' : '解禁'}`);
    runInAction(() => (this.user.isChatBan = mutes));
    if (!place.afterChange) return;
    place.afterChange(mutes);
    this.#card.close();
  }
}
