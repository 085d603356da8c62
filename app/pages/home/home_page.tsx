// The first tab: a header with the room types, and under it a page for each of them.
import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { usePage, usePageState } from '../../routers/page_context';
import { ownPicture } from '../../utils/pictures';
import { signedIn } from '../../http/signed_in';
import { FaceImage } from '../../widget/pictures/face_image';
import { TabBar, TabPager } from '../../widget/bars/tabs';
import { HomeTabBarState } from './home_tab_bar_state';
import { LivingRoomListPage } from './living_room_list_page';

export const HomePage = observer(function HomePage() {
  const state = usePageState(() => new HomeTabBarState());
  const page = usePage();
  useEffect(() => when(() => !page.isCovered, state.show), [page, state]);
  return (
    <div className="flex h-full flex-col bg-white">
      <header
        className="shrink-0 bg-cover bg-bottom pt-safe"
        style={{ backgroundImage: `url(${ownPicture('home/BG2')})` }}
      >
        <div className="mt-5 flex h-50 items-center gap-12 pr-16">
          <div className="min-w-0 grow mask-[linear-gradient(to_left,transparent,black_30%)]">
            <TabBar
              titles={state.roomTypes.map(({ name }) => name)}
              index={state.tab}
              onSelect={state.showTab}
              isScrollable
              // The last title must be able to leave the part that fades out.
              className="h-40 pr-[25%]"
            />
          </div>
          <button className="pressable size-28 shrink-0" aria-label="搜索" onClick={state.openSearch}>
            <img src={ownPicture('home/home_icon_search2')} alt="" />
          </button>
          <button className="pressable size-28 shrink-0" aria-label="我的" onClick={state.openMine}>
            <FaceImage src={signedIn.user?.face ?? null} className="size-full rounded-full" />
          </button>
        </div>
      </header>
      <TabPager index={state.tab} onSettle={state.showTab}>
        {state.roomTypes.map(({ id }) => (
          <LivingRoomListPage key={id} roomTypeId={id ?? 0} />
        ))}
      </TabPager>
    </div>
  );
});
