// What the main screen decides: which tab shows, and what the banner about a finished task says.
import { makeAutoObservable, observable, reaction, when } from 'mobx';
import {
  MainTab,
  OnRefreshReddotEvent,
  OnRefreshScrollEvent,
  OnRefreshTaskEvent,
  OnRefreshVideoStopEvent,
  OnSwitchHomeTabEvent,
} from '../eventbus/events';
import { CustomRoute, pageStack } from '../routers/page_stack';
import { MyTaskPage } from '../routers/pages';
import { HotEventBusUtils } from '../eventbus/event_bus_util';
import { KeySingle } from '../utils/key_single';
import { Lifetime } from '../eventbus/lifetime';
import { roomLook } from '../utils/room_look';
import { SpUtil } from '../platform/sp_util';
import { signedIn } from '../http/signed_in';
import { UserInfoUtil } from '../utils/user_info_util';
import { AppDuties } from './app_duties';
import { praiseOf } from './tasks/task_kinds';

const { newsRecommendKey, goodLookingTabKey } = KeySingle.instance;
/** Which tab of the videos' page has them. */
const CLIPS = 1;
const BETWEEN_TABS = 400;
const BANNER_SHOWN_FOR = 3000;

export class IndexPageState {
  tab: number = MainTab.HOME;
  /** Name of the task that the banner praises; empty while there is none. */
  finishedTask = '';
  hasUnread = false;
  /** The tabs that stand. One follows the other once the first has been drawn: a tap in between needn't wait for all. */
  readonly built = observable.set<number>([MainTab.HOME]);
  readonly #life = new Lifetime();
  readonly #duties = new AppDuties();
  #endBanner = () => {};
  /** The launch picture has gone. */
  readonly #isShown: () => boolean;

  constructor(isShown = () => true) {
    this.#isShown = isShown;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get showsReddot(): boolean {
    return this.hasUnread && signedIn.user !== null;
  }

  /** The short clips are in sight, and not just open below another page. */
  get showsClips(): boolean {
    return this.tab === MainTab.VIDEOS && goodLookingTabKey.currentState?.tab === CLIPS && this.#isShown();
  }

  initState(): void {
    KeySingle.instance.indexPageKey.currentState = this;
    const hour = new Date().getHours();
    roomLook.isBlack = hour < 6 || hour > 18;
    this.#duties.start();
    this.#life.add(when(this.#isShown, this.begin));
    this.#life.on(OnSwitchHomeTabEvent, ({ index }) => this.showTab(index));
    this.#life.on(OnRefreshReddotEvent, this.readReddot);
    this.#life.on(OnRefreshTaskEvent, ({ type }) => this.praiseTask(type));
    this.#life.add(
      when(() => this.tab === MainTab.VIDEOS && newsRecommendKey.currentState !== null, this.loadNews),
    );
    // Also after a page that lay above it, where the user may have won or spent something.
    this.#life.add(
      reaction(
        () => this.tab === MainTab.MINE && this.#isShown(),
        (showsMine) => showsMine && void UserInfoUtil.refreshUser(),
      ),
    );
    this.readReddot();
  }

  dispose(): void {
    if (KeySingle.instance.indexPageKey.currentState === this) {
      KeySingle.instance.indexPageKey.currentState = null;
    }
    this.#duties.end();
    this.#life.end();
  }

  private begin(): void {
    this.#duties.goOn();
    this.#life.after(1500, this.buildNextTab);
  }

  changePage(): void {
    this.tab = MainTab.VIDEOS;
  }

  tapTab(index: number): void {
    if (index === this.tab) return;
    if (index === MainTab.MESSAGES && !UserInfoUtil.isLoginOrGotoLogin()) return;
    this.showTab(index);
  }

  showTab(index: number): void {
    this.built.add(index);
    this.tab = index;
    if (index !== MainTab.VIDEOS) HotEventBusUtils.fire(new OnRefreshScrollEvent(-1));
    HotEventBusUtils.fire(new OnRefreshVideoStopEvent());
    if (index === MainTab.MESSAGES) void this.#duties.startMessaging();
  }

  /** The recommended news don't load by themselves: they wait for their tab's first showing. */
  private loadNews(): void {
    const news = newsRecommendKey.currentState;
    news?.getData();
    if (news?.typeId === 0) news.getBannerList();
  }

  praiseTask(kind: number): void {
    this.#endBanner();
    this.finishedTask = praiseOf(kind);
    this.#endBanner = this.#life.after(BANNER_SHOWN_FOR, this.hideBanner);
  }

  openTasks(): void {
    this.#endBanner();
    this.hideBanner();
    pageStack.push(CustomRoute(MyTaskPage, {}));
  }

  private hideBanner(): void {
    this.finishedTask = '';
  }

  private buildNextTab(): void {
    const next = Object.values(MainTab).find((tab) => !this.built.has(tab));
    if (next === undefined) return;
    this.built.add(next);
    this.#life.after(BETWEEN_TABS, this.buildNextTab);
  }

  private readReddot(): void {
    this.hasUnread = SpUtil.getInt('showReddot') > 0;
  }
}
