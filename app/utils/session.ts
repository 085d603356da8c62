// The session of the signed-in user, whoever ends it: the user, the backend, or a sign-in on another phone.
import { HotEventBusUtils } from '../eventbus/event_bus_util';
import {
  OnRefreshFollowStatusEvent,
  OnRefreshLoginStatusEvent,
  OnRefreshReddotEvent,
} from '../eventbus/events';
import { Lifetime } from '../eventbus/lifetime';
import { askOne } from '../http/ask';
import { ServiceUrl } from '../http/service_url';
import { signedIn } from '../http/signed_in';
import { UserInfo } from '../model/user_info';
import { network } from '../platform/network';
import { UserInfoUtil } from './user_info_util';

let asked = 0;
let taken = 0;
/** The latest record couldn't be had. */
let isOutdated = false;

export const Session = {
  end(showLogin: boolean): void {
    UserInfoUtil.exitLogin();
    HotEventBusUtils.fire(new OnRefreshLoginStatusEvent(false, showLogin));
  },

  /** Fetches the user's record again: balances, counts, level. */
  async refreshUser(): Promise<void> {
    const askedFor = UserInfoUtil.getUserId();
    if (!askedFor) return;
    const turn = ++asked;
    const user = await askOne(ServiceUrl.DO_USER, {}, UserInfo);
    if (turn === asked) isOutdated = !user.ok;
    // Two gifts in a row: the answer from between them may come last.
    if (!user.ok || turn < taken) return;
    taken = turn;
    UserInfoUtil.refreshUserInfo(askedFor, user.value);
  },

  /** As long as the app runs; the answer ends it. */
  watch(): () => void {
    const life = new Lifetime();
    life.on(OnRefreshFollowStatusEvent, Session.refreshUser);
    life.add(
      network.onReturn(() => {
        if (isOutdated) void Session.refreshUser();
      }),
    );
    life.on(OnRefreshLoginStatusEvent, ({ showLogin }) => {
      if (showLogin) {
        // The backend has ended the session; kept, it would be refused again and again.
        if (UserInfoUtil.isLogin()) UserInfoUtil.exitLogin();
        UserInfoUtil.gotoLogin();
      }
      void Session.refreshUser();
    });
    life.add(signedIn.onChange(() => HotEventBusUtils.fire(new OnRefreshReddotEvent())));
    return () => life.end();
  },
};
