// What one sees of an anchor and can do on the anchor's home.
import { makeAutoObservable, runInAction } from 'mobx';
import { Lifetime } from '../../eventbus/lifetime';
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { AnchorEntity } from '../../model/anchor_entity';
import { showLightSheet, showSheet } from '../../routers/page_stack';
import { ReportVerticalWidget } from '../../routers/pages';
import { FollowUtil } from '../../utils/follow_util';
import { StartPage } from '../../utils/start_live_room';
import { ToastUtil } from '../../utils/toast_util';
import { UserInfoUtil } from '../../utils/user_info_util';
import { ListDialogWidget } from '../../widget/dialogs/list_dialog_widget';
import { openPartnerChat } from '../message/open_conversation';

/**
 * Holds one anchor record and swaps it for the full one when getAnchorInfo succeeds. initState
 * starts the first load, listens for follows and loads again when the sign-in changes; dispose
 * ends both subscriptions through the shared lifetime. The actions take the id, name and face from
 * the record at the moment they are called, so they also work before the full record has come.
 */
export class AnchorInfoPageState {
  /** What the page was opened with, perhaps only an id, until the whole record has come. */
  anchor: AnchorEntity;
  /**
   * Empty while nothing has failed. Each load clears it first, which brings the loading dots back
   * on a retry.
   */
  failure = '';
  readonly #life = new Lifetime();

  constructor(anchor: AnchorEntity) {
    this.anchor = anchor;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get id(): string {
    return this.anchor.id;
  }

  initState(): void {
    void this.getAnchorInfo();
    // The record is looked up when a follow is heard, not when listening begins, so the change
    // reaches the one that is on view after a reload.
    FollowUtil.hear(this.#life, (id) => (id === this.id ? this.anchor : undefined));
    this.#life.add(signedIn.onChange(() => void this.getAnchorInfo()));
  }

  dispose(): void {
    this.#life.end();
  }

  async getAnchorInfo(): Promise<void> {
    const viewer = signedIn.id;
    const wasFollowed = this.anchor.isFollow;
    this.failure = '';
    const anchor = await ask.get(`${ServiceUrl.GET_ANCHOR_INFO}?id=${this.id}`, {}, AnchorEntity.fromJson);
    // If the sign-in changed during the request, the answer tells what the former viewer follows.
    // It is dropped, as the listener in initState has begun a load for the new one.
    if (viewer !== signedIn.id) return;
    // What follows an await no longer belongs to the action that getAnchorInfo began as, so the
    // changes need one of their own.
    runInAction(() => {
      if (anchor.ok) {
        // Who was followed meanwhile is so, whatever the answer says.
        const { isFollow, fans } = this.anchor;
        // Say isFollow was false at the start, and the record has true with 11 fans by now: the
        // values differ, so true and 11 replace those of the answer. If they are equal, the answer
        // is taken whole.
        this.anchor = isFollow === wasFollowed ? anchor.value : { ...anchor.value, isFollow, fans };
      } else this.failure = anchor.message;
    });
    // Without a username the page itself shows the failure, so the toast is kept for a record that
    // stays on view.
    if (!anchor.ok && this.anchor.username) ToastUtil.show(anchor.message);
  }

  doFollowOrDelete(): void {
    void FollowUtil.doFollowOrDelete(this.anchor);
  }

  doBlacklist(): void {
    if (UserInfoUtil.isLoginOrGotoLogin()) void FollowUtil.block(this.id, this.anchor.username);
  }

  report(): void {
    const { id } = this;
    showLightSheet(ReportVerticalWidget, { type: 'live', selectId: id, anchorId: id, isBlack: false });
  }

  showMenu(): void {
    showSheet(ListDialogWidget, {
      list: ['举报', '黑名单'],
      // The index follows the order of the list above: 0 reports, and anything else goes to the
      // blacklist, so a further entry needs a case of its own.
      onItemClick: (index) => (index === 0 ? this.report() : this.doBlacklist()),
    });
  }

  openRoom(): void {
    StartPage.startLiveRoom(this.anchor);
  }

  openChat(): void {
    const { username, face } = this.anchor;
    openPartnerChat({ userId: this.id, nickname: username, face });
  }
}
