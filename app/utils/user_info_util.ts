// What pages ask about the signed-in user, and the way to the sign-in page.
import { runInAction } from 'mobx';
import { Constant } from '../constant/constant';
import { DioManager } from '../http/dio_manager';
import { ServiceUrl } from '../http/service_url';
import { signedIn } from '../http/signed_in';
import type { UserInfo } from '../model/user_info';
import { agentId } from '../platform/agent';
import { LoginPage } from '../routers/pages';
import { CustomRoute, pageStack } from '../routers/page_stack';
import { SpUtil } from '../platform/sp_util';
import { ToastUtil } from './toast_util';

export const UserInfoUtil = {
  isLogin(): boolean {
    return UserInfoUtil.getUserId() !== '';
  },

  getUserId(): string {
    return SpUtil.getString('userId');
  },

  getUserToken(): string {
    return signedIn.token;
  },

  /** A copy of its own for every caller; empty when nobody is signed in. */
  getUserInfo(): UserInfo {
    return signedIn.copy();
  },

  saveUserInfo(user: UserInfo): void {
    signedIn.save(user);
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

  /** Posts no event: `session.ts` tells the app. */
  exitLogin(): void {
    DioManager.getInstance().signOut();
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
