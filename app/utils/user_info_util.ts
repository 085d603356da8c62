// Who is signed in. The preference store holds it; screens watch `signedIn`.
import { makeAutoObservable, runInAction } from 'mobx';
import { Constant } from '../constant/constant';
import { DioManager } from '../http/dio_manager';
import { ServiceUrl } from '../http/service_url';
import { UserInfo, toStoredUser } from '../model/user_info';
import { agentId } from '../platform/agent';
import { preferences } from '../platform/preferences';
import { LoginPage } from '../routers/pages';
import { CustomRoute, pageStack } from '../routers/page_stack';
import { SpUtil } from '../platform/sp_util';
import { ToastUtil } from './toast_util';

/** The signed-in user as screens see it: redraws them when it changes. */
class SignedIn {
  user: UserInfo | null = null;

  constructor() {
    makeAutoObservable(this);
  }

  /** The id, or the empty text. */
  get id(): string {
    return this.user?.id ?? '';
  }

  /** Takes over what the store says, after its opening or a change in another tab. */
  reload(): void {
    this.user = UserInfoUtil.isLogin() ? UserInfoUtil.getUserInfo() : null;
  }
}

export const signedIn = new SignedIn();

export const UserInfoUtil = {
  isLogin(): boolean {
    return UserInfoUtil.getUserId() !== '';
  },

  getUserId(): string {
    return SpUtil.getString('userId');
  },

  getUserToken(): string {
    return SpUtil.getString('userToken');
  },

  /** A copy of its own for every caller; empty when nobody is signed in. */
  getUserInfo(): UserInfo {
    const stored = UserInfoUtil.isLogin() ? SpUtil.getObject('userinfo') : null;
    return stored ? UserInfo.fromJson(stored) : UserInfo.create();
  },

  saveUserInfo(user: UserInfo): void {
    SpUtil.putObject('userinfo', toStoredUser(user));
    SpUtil.putString('userId', user.id ?? '');
    SpUtil.putString('userToken', user.token ?? '');
    signedIn.reload();
  },

  /**
   * Stores a newer record of the signed-in user. An answer for somebody who has signed out meanwhile
   * changes nothing. Answers carry no token; the stored one stays.
   */
  refreshUserInfo(askedFor: string, user: UserInfo): boolean {
    if (!askedFor || askedFor !== UserInfoUtil.getUserId() || user.id !== askedFor) return false;
    UserInfoUtil.saveUserInfo({ ...user, token: user.token || UserInfoUtil.getUserToken() });
    return true;
  },

  /** True when signed in; otherwise opens the sign-in page, and the caller gives up. */
  isLoginOrGotoLogin(): boolean {
    if (UserInfoUtil.isLogin()) return true;
    UserInfoUtil.gotoLogin();
    return false;
  },

  gotoLogin(): void {
    if (Constant.openLogin) return;
    runInAction(() => (Constant.openLogin = true));
    const login = pageStack.push(CustomRoute(LoginPage, {}));
    void login.closed.then(() => runInAction(() => (Constant.openLogin = false)));
  },

  exitLogin(): void {
    UserInfoUtil.doLogout();
    SpUtil.putObject('userinfo', null);
    SpUtil.putString('userId', '');
    SpUtil.putString('userToken', '');
    for (const counter of ['showReddot', 'fansCount', 'systemCount']) SpUtil.putInt(counter, 0);
    signedIn.reload();
  },

  doLogout(): void {
    if (UserInfoUtil.getUserToken()) DioManager.getInstance().get(ServiceUrl.DO_LOGOUT);
  },

  /** Tells once an installation which agent the app came from. Marked first: at most once, whatever happens. */
  async doAgent(): Promise<void> {
    if (SpUtil.getBool('AGENT_USED')) return;
    SpUtil.putBool('AGENT_USED', true);
    const id = await agentId();
    if (!id) return;
    DioManager.getInstance().postMap(
      ServiceUrl.POST_AGENT_USER,
      { id },
      () => ToastUtil.show(`Added user to agent: ${id}`),
      (message) => ToastUtil.show(message),
    );
  },
};

preferences.onForeignChange((key) => {
  if (key === 'userId' || key === 'userinfo') signedIn.reload();
});
