// The first tab: a header with the room types, and under it a page for each of them.
import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { usePage, usePageState } from '../../routers/page_context';
import { PageLoader } from '../../routers/page_loader';
import { TabHeader } from '../../widget/bars/tab_header';
import { TabBar, TabPager } from '../../widget/bars/tabs';
import { useRetry } from '../../widget/lists/use_retry';
import { HomeTabBarState } from './home_tab_bar_state';
import { RECOMMENDED } from './home_living_room_list_controller';
import { LivingRoomListPage } from './pages';
import { RecommendColumn } from './recommend_column';

export const HomePage = observer(function HomePage() {
  const state = usePageState(() => new HomeTabBarState());
  const page = usePage();
  useEffect(() => when(() => !page.isCovered, state.show), [page, state]);
  useRetry(state.fillGaps);
  return (
    <div className="flex h-full flex-col bg-white">
      <TabHeader onSearch={state.openSearch} className="mt-5">
        <div className="mask-[linear-gradient(to_left,transparent,black_30%)]">
          <TabBar
            titles={state.roomTypes.map(({ name }) => name)}
            index={state.tab}
            onSelect={state.showTab}
            isScrollable
            // The last title must be able to leave the part that fades out.
            className="h-40 pr-[25%]"
          />
        </div>
      </TabHeader>
      <TabPager index={state.tab} onSettle={state.showTab}>
        {state.roomTypes.map(({ id }) =>
          id === RECOMMENDED ? (
            <RecommendColumn key={id} />
          ) : (
            <PageLoader key={id}>
              <LivingRoomListPage roomTypeId={id} />
            </PageLoader>
          ),
        )}
      </TabPager>
    </div>
  );
});
