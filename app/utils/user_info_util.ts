// What pages do about the signed-in user: the way to the sign-in page, the newest record, the end of the session.
// Who it is, `signedIn` knows.
import { runInAction, when } from 'mobx';
import type { ComponentType } from 'react';
import { Constant } from '../constant/constant';
import { HotEventBusUtils } from '../eventbus/event_bus_util';
import {
  OnRefreshFollowStatusEvent,
  OnRefreshLoginStatusEvent,
  OnRefreshReddotEvent,
  OnWriteEvent,
} from '../eventbus/events';
import { Lifetime } from '../eventbus/lifetime';
import { ask } from '../http/ask';
import { DioManager } from '../http/dio_manager';
import { ServiceUrl } from '../http/service_url';
import { signedIn } from '../http/signed_in';
import { DailyTask } from '../model/daily_task';
import { UserInfo } from '../model/user_info';
import { agent } from '../platform/agent';
import { network } from '../platform/network';
import { SpUtil } from '../platform/sp_util';
import { CustomRoute, pageStack } from '../routers/page_stack';
import { LoginPage } from '../routers/pages';
import { ToastUtil } from './toast_util';

let asked = 0;
let taken = 0;
let todayTaken = 0;
/** The latest record couldn't be had. */
let isOutdated = false;
/** How often something was paid. */
let payments = 0;
/** Some backends book what was paid or won only some seconds later: the record is asked for again after so long (ms). */
const BOOKED_WITHIN = [3000, 10_000, 30_000];
const bookings = new Lifetime();
/** Balances from before what was paid in the last seconds: a record that tells one of them doesn't know all of it yet. */
const bygone = { gold: new Set<number>(), silver: new Set<number>() };

export const UserInfoUtil = {
  /** True when signed in; otherwise opens the sign-in page, and the caller gives up. */
  isLoginOrGotoLogin(): boolean {
    if (signedIn.user) return true;
    UserInfoUtil.gotoLogin();
    return false;
  },

  /** Opens a page that is for the signed-in only. */
  openOwn<P extends object>(page: ComponentType<P>, props: P): void {
    if (UserInfoUtil.isLoginOrGotoLogin()) pageStack.push(CustomRoute(page, props));
  },

  gotoLogin(): void {
    if (Constant.openLogin) return;
    runInAction(() => (Constant.openLogin = true));
    const login = pageStack.push(CustomRoute(LoginPage, {}));
    // At once: what closes with the user leaves together with it.
    when(
      () => login.isClosing,
      () => (Constant.openLogin = false),
    );
  },

  /** Whoever ends it: the user, the backend, or a sign-in on another phone. */
  exitLogin(showLogin: boolean): void {
    runInAction(() => {
      DioManager.getInstance().signOut();
      if (showLogin) UserInfoUtil.gotoLogin();
    });
    HotEventBusUtils.fire(new OnRefreshLoginStatusEvent(false, showLogin));
  },

  /** Fetches the user's record again: balances, counts, level, how today stands. False when it couldn't be had. */
  async refreshUser(): Promise<boolean> {
    const askedFor = signedIn.id;
    if (!askedFor) return false;
    const turn = ++asked;
    const known = payments;
    void refreshToday(askedFor);
    const user = await ask.get(ServiceUrl.DO_USER, {}, UserInfo.fromJson);
    if (turn === asked) isOutdated = !user.ok;
    // Two gifts in a row: the answer from between them may come last.
    if (!user.ok || turn < taken) return user.ok;
    // It may be older than the latest payment.
    if (known !== payments) return UserInfoUtil.refreshUser();
    taken = turn;
    const { value: told } = user;
    const { signIn, signInTimes, receive, ...shown } = signedIn.user ?? told;
    const gold = bygone.gold.has(told.gold) ? shown.gold : told.gold;
    const silver = bygone.silver.has(told.silver) ? shown.silver : told.silver;
    return signedIn.refresh(askedFor, { ...told, gold, silver, signIn, signInTimes, receive });
  },

  /** Shows at once what something has cost. `before` is the record as it was sent; who has followed it leaves it out. */
  spend(userId: string, currency: 'gold' | 'silver', amount: number, before = signedIn.user): void {
    payments += 1;
    const balance = signedIn.user?.[currency] ?? 0;
    // Until another record comes, `before` is the one that is shown. A lower balance is from one that knows the payment.
    if (before && balance < before[currency]) void UserInfoUtil.refreshUser();
    else {
      bygone[currency].add(balance);
      setTimeout(() => bygone[currency].delete(balance), BOOKED_WITHIN[0]);
      signedIn.spend(userId, currency, amount);
    }
    UserInfoUtil.awaitBooking();
  },

  /** Something was paid or won, and the next record may not know it yet. `won` are diamonds. */
  awaitBooking(won = 0): void {
    // They may make the balance as high again as it was before a payment.
    bygone.gold.delete((signedIn.user?.gold ?? 0) + won);
    bookings.end();
    for (const time of BOOKED_WITHIN) bookings.after(time, () => void UserInfoUtil.refreshUser());
  },

  /** As long as the app runs; returns what ends it. */
  watch(): () => void {
    const life = new Lifetime();
    life.add(() => bookings.end());
    const requests = DioManager.getInstance();
    requests.tellEndedSessions();
    life.add(network.onReturn(() => requests.tellEndedSessions()));
    life.on(OnRefreshFollowStatusEvent, UserInfoUtil.refreshUser);
    // What nobody knows, the user's record may tell as soon as there is a network.
    life.on(OnWriteEvent, async ({ answer }) => {
      const end = await answer;
      if (!end.ok && end.isLost) void UserInfoUtil.refreshUser();
    });
    life.add(
      network.onReturn(() => {
        if (isOutdated) void UserInfoUtil.refreshUser();
      }),
    );
    life.on(OnRefreshLoginStatusEvent, ({ showLogin, reason }) => {
      // The request that was refused may be one that nobody waits for.
      ToastUtil.show(reason);
      if (showLogin) {
        // The backend has ended the session; kept, it would be refused again and again.
        runInAction(() => {
          if (signedIn.user) DioManager.getInstance().signOut();
          UserInfoUtil.gotoLogin();
        });
      }
      void UserInfoUtil.refreshUser();
    });
    life.add(signedIn.onChange(() => HotEventBusUtils.fire(new OnRefreshReddotEvent())));
    return () => life.end();
  },

  /** Tells the backend, once an installation, which agent has brought the user, who reads nothing of it. */
  async doAgent(): Promise<void> {
    if (SpUtil.getBool('AGENT_USED')) return;
    const { id } = agent;
    if (id) {
      const options = { ifLost: 'repeat', isQuiet: true } as const;
      const told = await ask.post(ServiceUrl.POST_AGENT_USER, { id }, String, options);
      // Unless it is refused, the next sign-in tries again.
      if (!told.ok && (told.status ?? 500) >= 500) return;
    }
    SpUtil.putBool('AGENT_USED', true);
  },
};

/** The tasks know best whether the user has signed in today, and how many rewards wait. */
async function refreshToday(askedFor: string): Promise<void> {
  const turn = asked;
  const today = await ask.get(ServiceUrl.GET_DAILY_TASK, {}, DailyTask.fromJson);
  if (!today.ok || turn < todayTaken || !signedIn.user) return;
  todayTaken = turn;
  const { signIn, signInTimes, receive } = today.value;
  signedIn.refresh(askedFor, { ...signedIn.user, signIn, signInTimes, receive });
}
