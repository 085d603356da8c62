// The third tab: articles, short clips by category, and the feed of longer videos.
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { OnRefreshScrollEvent } from '../../eventbus/events';
import { usePageState } from '../../routers/page_context';
import { PageLoader } from '../../routers/page_loader';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { GoodLookingDetailPage, HomeSearchPage, NewsPage } from '../../routers/pages';
import { KeySingle } from '../../utils/key_single';
import { TabHeader } from '../../widget/bars/tab_header';
import { TabBar, TabPager } from '../../widget/bars/tabs';
import { GoodLookingVideoPage } from './good_looking_video_page';
import { NewGoodLookingPage } from './new_good_looking_page';
import { PublishBars } from './create/publish_bars';
import { FullVideoVerticalPage } from './pages';

const TITLES = ['资讯', '即刻', '视频'];
const { goodLookingTabKey } = KeySingle.instance;

class GoodLookingPageState {
  tab = 0;

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  initState(): void {
    goodLookingTabKey.currentState = this;
  }

  dispose(): void {
    if (goodLookingTabKey.currentState === this) goodLookingTabKey.currentState = null;
  }

  showTab(index: number): void {
    this.tab = index;
    if (index > 0) {
      void FullVideoVerticalPage.preload();
      void GoodLookingDetailPage.preload();
    }
    // Nothing plays beside the page that is seen.
    HotEventBusUtils.fire(new OnRefreshScrollEvent(-1));
  }
}

const openSearch = () => pageStack.push(CustomRoute(HomeSearchPage, {}));

export const GoodLookingPage = observer(function GoodLookingPage() {
  const { tab, showTab } = usePageState(() => new GoodLookingPageState());
  return (
    <div className="flex h-full flex-col bg-white">
      <TabHeader onSearch={openSearch} className="border-b border-line">
        <TabBar
          titles={TITLES}
          index={tab}
          onSelect={showTab}
          hasUnderline={false}
          className="ml-12 h-40 w-[3.8rem] items-center"
          tabClassName={(isSelected) =>
            isSelected
              ? 'h-[0.52rem] rounded-4 bg-linear-to-r from-[#ffdf9b] to-gold text-[0.28rem] font-bold'
              : 'h-[0.52rem] text-[0.28rem]'
          }
        />
      </TabHeader>
      <TabPager index={tab} onSettle={showTab}>
        <PageLoader>
          <NewsPage />
        </PageLoader>
        <GoodLookingVideoPage />
        <NewGoodLookingPage />
      </TabPager>
      <PublishBars />
    </div>
  );
});
