// What runs as long as the app does, whatever page is open: notices, messages, updates, the network, the session.
import { reaction, runInAction, when } from 'mobx';
import { Constant } from '../constant/constant';
import { Lifetime } from '../eventbus/lifetime';
import { ask } from '../http/ask';
import { ServiceUrl } from '../http/service_url';
import { signedIn } from '../http/signed_in';
import { readSettings } from '../model/codec';
import { VerisonInfo, isNewerRelease } from '../model/config';
import { isAppHidden } from '../platform/app_visibility';
import { device } from '../platform/device';
import { network } from '../platform/network';
import { registerPush } from '../platform/push';
import type { PushMessage } from '../platform/push_notice';
import { SpUtil } from '../platform/sp_util';
import { wechat } from '../platform/wechat';
import { FunctionUtil, pageStack } from '../routers/page_stack';
import { GameDetailPage, NewsDetailPage, PersonalInfoPage, UpdateDialog } from '../routers/pages';
import { keepFresh } from '../utils/keep_fresh';
import { StartPage } from '../utils/start_live_room';
import { ToastUtil } from '../utils/toast_util';
import { UserInfoUtil } from '../utils/user_info_util';
import { tryLostPictures } from '../widget/pictures/net_image';
import { renewAddresses } from './splash_page';

const ASK_AGAIN_AFTER = 5000;
const ADDRESSES_HOLD = 10 * 60_000;
/** In milliseconds, how soon a phone may be told of its own sign-in. */
const OWN_SIGN_IN = 10_000;

export class AppDuties {
  readonly #life = new Lifetime();
  #hasMessaging = false;
  #signedInAt = -Infinity;

  start(): void {
    this.#life.add(UserInfoUtil.watch());
    const noteSignIn = () => (this.#signedInAt = performance.now());
    this.#life.add(reaction(() => signedIn.token, noteSignIn));
    this.#life.add(network.onReturn(tryLostPictures));
    this.#life.add(network.onReturn(getMinWager));
    getMinWager();
  }

  /** What would delay the first screen, or speak before it. */
  goOn(): void {
    this.#life.add(registerPush((notice) => this.takeNotice(notice)));
    this.#life.add(keepFresh(() => !isAppHidden(), renewAddresses, ADDRESSES_HOLD));
    this.#life.add(network.onReturn(() => void renewAddresses()));
    this.#life.add(reaction(isAppHidden, goOnSigningIn, { fireImmediately: true }));
    this.#life.after(1500, () => void this.startMessaging());
    this.#life.after(1000, () => this.#life.add(when(hasUpdateToOffer, offerUpdate)));
    this.#life.after(3000, StartPage.preload);
    this.#life.after(3000, () => void GameDetailPage.preload());
    this.#life.after(3000, () => void NewsDetailPage.preload());
    this.#life.after(2000, () => void UserInfoUtil.refreshUser());
    this.#life.after(2000, () => void this.watchPayments());
  }

  /** Some may still be open from the last time. */
  private async watchPayments(): Promise<void> {
    try {
      const { payments } = await import('./wallet/payments');
      this.#life.add(payments.watch());
    } catch {
      this.#life.after(ASK_AGAIN_AFTER, () => void this.watchPayments());
    }
  }

  end(): void {
    this.#life.end();
  }

  private takeNotice(notice: PushMessage): void {
    if (notice.type === '1' && notice.tapped && notice.id) void StartPage.openRoom(notice.id);
    if (notice.type !== '2' || notice.tapped || !notice.userId || notice.userId !== signedIn.id) return;
    // Once notices are allowed, this phone has another push id, and the backend may take it for another phone.
    if (performance.now() - this.#signedInAt < OWN_SIGN_IN) return;
    ToastUtil.show('您的帐号在其它设备登录');
    UserInfoUtil.exitLogin(true);
  }

  /** Once there is something to see, or somebody waits for it: it brings a database along. */
  async startMessaging(): Promise<void> {
    if (this.#hasMessaging) return;
    this.#hasMessaging = true;
    try {
      const { messaging } = await import('./message/messenger');
      this.#life.add(messaging.start());
    } catch {
      this.#hasMessaging = false;
      this.#life.after(ASK_AGAIN_AFTER, () => void this.startMessaging());
    }
  }
}

/** Says nothing of a failure: the first screen does, and a returned network is reason to ask again. */
function getMinWager(): void {
  if (Constant.minWager > 0) return;
  void ask.get(ServiceUrl.GET_DICT, { key: 'prophesy' }, readSettings).then((settings) => {
    const minWager = settings.ok && settings.value?.minWager;
    if (typeof minWager === 'number') runInAction(() => (Constant.minWager = minWager));
  });
}

function newestRelease(): VerisonInfo {
  const stored = SpUtil.getObject('verisonInfo');
  return stored ? VerisonInfo.fromJson(stored) : VerisonInfo.create();
}

/** The configuration may come late, in the middle of something that only a necessary update may disturb. */
function hasUpdateToOffer(): boolean {
  const release = newestRelease();
  const mayDisturb = release.force === true || pageStack.open.length <= 1;
  return mayDisturb && isNewerRelease(release, device.buildNumber);
}

function offerUpdate(): void {
  FunctionUtil.popDialog(UpdateDialog, { release: newestRelease() });
}

/** With WeChat, or binding it: its window may take the place of the app, or the phone discards the app meanwhile. */
function goOnSigningIn(isHidden: boolean): void {
  if (!isHidden && wechat.hasLateAnswer) UserInfoUtil.openOwn(PersonalInfoPage, {});
}
