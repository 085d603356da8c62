// The main screen: five tabs that stay alive above a bottom bar, and the banner about a finished task.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { createPortal } from 'react-dom';
import { MainTab } from '../eventbus/events';
import type { Page } from '../routers/lazy_page';
import { useBack, usePageState } from '../routers/page_context';
import { PageLoader } from '../routers/page_loader';
import { GamePageNew, GoodLookingPage, HomePage, MessagePage, MinePage } from '../routers/pages';
import { ownPicture } from '../utils/pictures';
import { ToastUtil } from '../utils/toast_util';
import { IndexPageState } from './index_page_state';

/** As `MainTab` numbers them. */
const TABS: readonly { title: string; icon: string; page: Page }[] = [
  { title: '首页', icon: 'home/tabar_home', page: HomePage },
  { title: '赛事', icon: 'competition/tabar_game', page: GamePageNew },
  { title: '好看', icon: 'home/tabar_video', page: GoodLookingPage },
  { title: '消息', icon: 'home/tabar_message', page: MessagePage },
  { title: '我的', icon: 'home/tabar_mine', page: MinePage },
];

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
        {/* Moved aside too, so that what a hidden tab shows doesn't count as being in view. Not by a translation: after
            the phone was turned, WebKit would leave parts of the tab blank. */}
        {TABS.map(({ title, page: Tab }, index) => (
          <div
            key={title}
            className={clsx('absolute inset-0', index !== state.tab && 'invisible -right-full left-full')}
            inert={index !== state.tab}
          >
            {state.built.has(index) && (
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
              {index === MainTab.MESSAGES && state.showsReddot && (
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
    <div className="absolute inset-x-16 bottom-[calc(80px+var(--safe-bottom))] z-40 flex h-36 items-center rounded-2 bg-black/59 px-12 text-12 backdrop-blur-md">
      <img src={ownPicture('sign_in/status_finished')} alt="" className="mr-10 size-28" />
      <span className="min-w-0 grow truncate text-white">完成{state.finishedTask}</span>
      <button className="pressable shrink-0 pl-8 font-semibold text-gold" onClick={state.openTasks}>
        领取奖励&gt;
      </button>
    </div>,
    document.getElementById('app') ?? document.body,
  );
});
