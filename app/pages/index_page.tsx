// The main screen: five tabs that stay alive above a bottom bar, and the app-wide duties that last as
// long as the app runs: notices, updates, the network, the task banner, leaving by Back.
import { clsx } from 'clsx';
import { makeAutoObservable, runInAction, when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { createPortal } from 'react-dom';
import { Constant } from '../constant/constant';
import {
  OnRefreshReddotEvent,
  OnRefreshScrollEvent,
  OnRefreshTaskEvent,
  OnRefreshVideoStopEvent,
  OnSwitchHomeTabEvent,
} from '../eventbus/events';
import { ask } from '../http/ask';
import { ServiceUrl } from '../http/service_url';
import { readSettings } from '../model/codec';
import { VerisonInfo, isNewerRelease } from '../model/config';
import { device } from '../platform/device';
import { type NetworkKind, network } from '../platform/network';
import { registerPush } from '../platform/push';
import type { PushMessage } from '../platform/push_notice';
import type { Page } from '../routers/lazy_page';
import { useBack, usePageState } from '../routers/page_context';
import { PageLoader } from '../routers/page_loader';
import { CustomRoute, FunctionUtil, pageStack } from '../routers/page_stack';
import {
  GameDetailPage,
  GamePageNew,
  GoodLookingPage,
  HomePage,
  MessagePage,
  MinePage,
  MyTaskPage,
} from '../routers/pages';
import { HotEventBusUtils } from '../eventbus/event_bus_util';
import { ownPicture } from '../utils/pictures';
import { KeySingle } from '../utils/key_single';
import { Lifetime } from '../eventbus/lifetime';
import { roomLook } from '../utils/room_look';
import { SpUtil } from '../platform/sp_util';
import { StartPage } from '../utils/start_live_room';
import { ToastUtil } from '../utils/toast_util';
import { signedIn } from '../http/signed_in';
import { UserInfoUtil } from '../utils/user_info_util';
import { tryLostPictures } from '../widget/pictures/net_image';
import { UpdateDialog } from '../widget/dialogs/update_dialog';

const TABS: readonly { title: string; icon: string; page: Page }[] = [
  { title: '首页', icon: 'home/tabar_home', page: HomePage },
  { title: '赛事', icon: 'competition/tabar_game', page: GamePageNew },
  { title: '好看', icon: 'home/tabar_video', page: GoodLookingPage },
  { title: '消息', icon: 'home/tabar_message', page: MessagePage },
  { title: '我的', icon: 'home/tabar_mine', page: MinePage },
];
const { newsRecommendKey } = KeySingle.instance;
const VIDEOS = 2;
const MESSAGES = 3;
const MINE = 4;

const TASKS: Readonly<Record<number, string>> = {
  400: '关注主播',
  401: '发布评论',
  402: '打赏钻石礼物',
  403: '分享直播（客户端）',
  404: '分享视频（客户端）',
  405: '分享资讯（客户端）',
};
const NETWORK_TYPES: Record<NetworkKind, number> = { mobile: 0, wifi: 1, none: 2 };
const BANNER_SHOWN_FOR = 3000;
const ASK_AGAIN_AFTER = 5000;

export class IndexPageState {
  tab = 0;
  /** Name of the task that the banner praises; empty while there is none. */
  finishedTask = '';
  hasUnread = false;
  /** The other tabs wait until the first one has been drawn. */
  areAllTabsBuilt = false;
  readonly #life = new Lifetime();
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

  initState(): void {
    KeySingle.instance.indexPageKey.currentState = this;
    const hour = new Date().getHours();
    roomLook.isBlack = hour < 6 || hour > 18;
    this.getMinWager();
    this.#life.add(UserInfoUtil.watch());
    this.#life.add(when(this.#isShown, this.begin));
    this.#life.on(OnSwitchHomeTabEvent, ({ index }) => this.showTab(index));
    this.#life.on(OnRefreshReddotEvent, this.readReddot);
    this.#life.on(OnRefreshTaskEvent, ({ type }) => this.praiseTask(type));
    this.#life.add(when(() => this.tab === VIDEOS && newsRecommendKey.currentState !== null, this.loadNews));
    this.takeNetwork(network.current());
    this.#life.add(network.onChange(this.takeNetwork));
    this.#life.add(network.onReturn(tryLostPictures));
    this.readReddot();
  }

  dispose(): void {
    if (KeySingle.instance.indexPageKey.currentState === this) {
      KeySingle.instance.indexPageKey.currentState = null;
    }
    this.#life.end();
  }

  /** What would delay the first screen, or speak before it. */
  private begin(): void {
    this.#life.add(registerPush(this.takeNotice));
    this.#life.after(1500, this.buildAllTabs);
    this.#life.after(1500, () => void this.startMessaging());
    this.#life.after(1000, this.offerUpdate);
    this.#life.after(3000, StartPage.preload);
    this.#life.after(3000, () => void GameDetailPage.preload());
    this.#life.after(2000, () => void UserInfoUtil.refreshUser());
  }

  changePage(): void {
    this.tab = VIDEOS;
  }

  tapTab(index: number): void {
    if (index === this.tab) return;
    if (index === MESSAGES && !UserInfoUtil.isLoginOrGotoLogin()) return;
    this.showTab(index);
  }

  showTab(index: number): void {
    this.areAllTabsBuilt = true;
    this.tab = index;
    if (index !== VIDEOS) HotEventBusUtils.fire(new OnRefreshScrollEvent(-1));
    HotEventBusUtils.fire(new OnRefreshVideoStopEvent());
    if (index === MINE) void UserInfoUtil.refreshUser();
  }

  /** The recommended news don't load by themselves: they wait for their tab's first showing. */
  private loadNews(): void {
    const news = newsRecommendKey.currentState;
    news?.getData();
    if (news?.typeId === 0) news.getBannerList();
  }

  praiseTask(kind: number): void {
    this.#endBanner();
    this.finishedTask = TASKS[kind] ?? '关注主播';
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

  private buildAllTabs(): void {
    this.areAllTabsBuilt = true;
  }

  private readReddot(): void {
    this.hasUnread = SpUtil.getInt('showReddot') > 0;
  }

  /** Loaded once there is something to see, since it brings a database along. */
  private async startMessaging(): Promise<void> {
    try {
      const { messaging } = await import('./message/messenger');
      this.#life.add(messaging.start());
    } catch {
      this.#life.after(ASK_AGAIN_AFTER, () => void this.startMessaging());
    }
  }

  private takeNetwork(kind: NetworkKind): void {
    Constant.networkType = NETWORK_TYPES[kind];
  }

  private getMinWager(): void {
    void ask.get(ServiceUrl.GET_DICT, { key: 'prophesy' }, readSettings).then((settings) => {
      const minWager = settings.ok && settings.value?.minWager;
      if (typeof minWager === 'number') runInAction(() => (Constant.minWager = minWager));
      if (!settings.ok) ToastUtil.show(settings.message);
    });
  }

  private offerUpdate(): void {
    const stored = SpUtil.getObject('verisonInfo');
    if (!stored) return;
    const release = VerisonInfo.fromJson(stored);
    if (isNewerRelease(release, Number(device.buildNumber)))
      FunctionUtil.popDialog(UpdateDialog, { release });
  }

  private takeNotice(notice: PushMessage): void {
    if (notice.type === '1' && notice.tapped && notice.id) void StartPage.openRoom(notice.id);
    if (notice.type === '2' && notice.userId && notice.userId === signedIn.id) {
      ToastUtil.show('您的帐号在其它设备登录');
      UserInfoUtil.exitLogin(true);
    }
  }
}

/** Leaves this press of Back to the browser, which lets the next one out of the app. */
function warnBeforeLeaving(): boolean {
  ToastUtil.show('再按一次退出应用');
  return false;
}

export const IndexPage = observer(function IndexPage() {
  const state = usePageState((page) => new IndexPageState(() => !page.isCovered));
  useBack(warnBeforeLeaving);
  return (
    <div className="flex h-full flex-col bg-white">
      <div className="relative grow">
        {TABS.map(({ title, page: Tab }, index) => (
          <div
            key={title}
            className={clsx('absolute inset-0', index !== state.tab && 'invisible')}
            inert={index !== state.tab}
          >
            {(index === state.tab || state.areAllTabsBuilt) && (
              <PageLoader>
                <Tab />
              </PageLoader>
            )}
          </div>
        ))}
      </div>
      <BottomBar state={state} />
      <TaskBanner state={state} />
    </div>
  );
});

const BottomBar = observer(function BottomBar({ state }: { state: IndexPageState }) {
  return (
    <nav className="flex shrink-0 border-t-[0.5px] border-line bg-white pb-safe" aria-label="主导航">
      {TABS.map(({ title, icon }, index) => {
        const isShown = index === state.tab;
        return (
          <button
            key={title}
            className="pressable flex h-50 flex-1 flex-col items-center justify-center gap-3"
            aria-current={isShown ? 'page' : undefined}
            onClick={() => state.tapTab(index)}
          >
            <span className="relative mx-4 size-24">
              <img
                src={ownPicture(`${icon}_${isShown ? 'selected' : 'normal'}`)}
                alt=""
                className="size-full"
              />
              {index === MESSAGES && state.showsReddot && (
                <i className="absolute -top-1 -right-1 size-8 rounded-full border border-white bg-alert" />
              )}
            </span>
            <span
              className={clsx('text-10 leading-none', isShown ? 'font-semibold text-bronze' : 'text-ink')}
            >
              {title}
            </span>
          </button>
        );
      })}
    </nav>
  );
});

/** Lies over whatever page is open: tasks are finished in rooms and articles. */
const TaskBanner = observer(function TaskBanner({ state }: { state: IndexPageState }) {
  if (!state.finishedTask) return null;
  return createPortal(
    <div className="absolute inset-x-16 bottom-80 z-40 flex h-36 items-center rounded-2 bg-black/59 px-12 text-12">
      <img src={ownPicture('sign_in/status_finished')} alt="" className="mr-10 size-28" />
      <span className="grow text-white">完成{state.finishedTask}</span>
      <button className="pressable font-semibold text-gold" onClick={state.openTasks}>
        领取奖励&gt;
      </button>
    </div>,
    document.getElementById('app') ?? document.body,
  );
});
