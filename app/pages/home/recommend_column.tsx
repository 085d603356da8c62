// The recommended tab, from top to bottom: banner, news, current matches, live rooms, hot anchors.
import { observer } from 'mobx-react-lite';
import { type ReactNode, useDeferredValue, useRef } from 'react';
import type { AnchorEntity } from '../../model/anchor_entity';
import { usePageState } from '../../routers/page_context';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { NewsDetailPage } from '../../routers/pages';
import { AnchorListPage, HomeLivingRoomRecommendPage } from './pages';
import { ownPicture } from '../../utils/pictures';
import { StartPage } from '../../utils/start_live_room';
import { BannerWidget } from '../../widget/pictures/banner_widget';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { GameBeginItems } from '../game/game_begin_items';
import { FaceImage } from '../../widget/pictures/face_image';
import { ListPlaceholder } from '../../widget/lists/list_placeholder';
import { RefreshScroll } from '../../widget/lists/refresh_scroll';
import { Switcher } from '../../widget/texts/switcher';
import { Kept } from '../../widget/lists/kept';
import { useFresh } from '../../widget/lists/use_fresh';
import { useRetry } from '../../widget/lists/use_retry';
import { VideoItem } from './room_card';
import {
  type HomeLivingRoomListController,
  RECOMMENDED,
  controllerOf,
} from './home_living_room_list_controller';
import { ROOMS_LAST } from './live_rooms';
import { openRecommend } from './open_recommend';

interface Props {
  state: HomeLivingRoomListController;
}

export function RecommendColumn() {
  const state = usePageState(() => controllerOf(RECOMMENDED));
  const place = useRef<HTMLDivElement>(null);
  useRetry(state.fillGaps);
  useFresh(place, state.start, ROOMS_LAST);
  return (
    <RefreshScroll onRefresh={state.refresh} scrollRef={place}>
      <Banner state={state} />
      <NewsTicker state={state} />
      <Matches state={state} />
      <Heading
        title="新鲜直播抢先看"
        openMore={() => pageStack.push(CustomRoute(HomeLivingRoomRecommendPage, {}))}
      />
      <Rooms state={state} />
      <HotAnchors state={state} />
    </RefreshScroll>
  );
}

const Banner = observer(function Banner({ state: { recommendList, isAwaited } }: Props) {
  if (!recommendList) return isAwaited && <Kept className="mx-12 mt-8 h-150" />;
  if (recommendList.length === 0) return null;
  return (
    <div className="px-12 pt-8">
      <BannerWidget
        items={recommendList.map(({ cover }) => ({ imageUrl: cover }))}
        pointRadius={1}
        bannerPress={(index) => void openRecommend(recommendList[index])}
      />
    </div>
  );
});

const NewsTicker = observer(function NewsTicker({ state: { newsList, isAwaited } }: Props) {
  if (!newsList) return isAwaited && <Kept className="mx-12 my-12 h-16" />;
  if (newsList.length === 0) return null;
  return (
    <div className="mx-12 flex h-40 shrink-0 items-center border-b-[0.5px] border-line">
      <img src={ownPicture('home/news')} alt="资讯" className="h-15 w-31" />
      <i className="mx-10 h-16 w-1 bg-line" />
      <div className="h-full min-w-0 grow">
        <Switcher pause={3000}>
          {newsList.map((news) => (
            <button
              key={news.id}
              className="pressable flex size-full items-center text-left"
              onClick={() => pageStack.push(CustomRoute(NewsDetailPage, { news }))}
            >
              <img src={ownPicture('home/tab_new')} alt="新" className="mr-8 h-16 w-30 shrink-0" />
              <span className="truncate text-12">{news.title}</span>
            </button>
          ))}
        </Switcher>
      </div>
    </div>
  );
});

const Matches = observer(function Matches({ state: { matches, isAwaited } }: Props) {
  if (!matches.gameList) return isAwaited && <Kept className="mx-12 mt-12 mb-8 h-82" />;
  if (matches.gameList.length === 0) return null;
  return (
    <div className="shrink-0 pt-12 pl-12">
      <GameBeginItems body={matches} />
    </div>
  );
});

function Heading({ title, openMore }: { title: ReactNode; openMore: () => void }) {
  return (
    <div className="flex h-40 shrink-0 items-center justify-between px-12">
      <h2 className="text-14 font-semibold">{title}</h2>
      <button className="pressable h-full text-12 text-slate" onClick={openMore}>
        {' 更多>>'}
      </button>
    </div>
  );
}

interface CardsProps<T> {
  of: readonly T[];
  /** So many show at once; the others while nothing else is to be done. */
  inSight: number;
  children: (each: T) => ReactNode;
}

/** Stands there only once there is something to show: the first drawing decides what shows at once. */
function Cards<T>({ of: all, inSight, children }: CardsProps<T>) {
  return useDeferredValue(all, all.slice(0, inSight)).map(children);
}

const Rooms = observer(function Rooms({ state: { liveList, retry } }: Props) {
  if (liveList.isFirstLoad) {
    return (
      <div className="grid grid-cols-2 px-6">
        {Array.from({ length: 6 }, (_, index) => (
          <div key={index} className="flex aspect-[1.2] p-6">
            <Kept className="size-full" />
          </div>
        ))}
      </div>
    );
  }
  if (liveList.rows.length === 0) {
    // On a small phone the picture alone would push the words and the button out of sight.
    return (
      <div className="pb-30 [@media(height<650px)]:[&_img]:hidden">
        <ListPlaceholder
          list={liveList}
          empty={<EmptyWidget image="home/img_blank" text="暂无内容~" />}
          onRetry={retry}
        />
      </div>
    );
  }
  return (
    <div className="grid grid-cols-2 px-6">
      <Cards of={liveList.rows.slice()} inSight={6}>
        {(room) => <VideoItem key={room.id} room={room} />}
      </Cards>
    </div>
  );
});

const HotAnchors = observer(function HotAnchors({ state: { hotAnchorList } }: Props) {
  return (
    <>
      <Heading title="这些主播有猛料" openMore={() => pageStack.push(CustomRoute(AnchorListPage, {}))} />
      <div className="no-scrollbar mb-12 flex h-120 shrink-0 gap-8 overflow-x-auto px-12">
        {hotAnchorList && (
          <Cards of={hotAnchorList.slice()} inSight={0}>
            {(anchor) => <HotAnchor key={anchor.id} anchor={anchor} />}
          </Cards>
        )}
      </div>
    </>
  );
});

const HotAnchor = observer(function HotAnchor({ anchor }: { anchor: AnchorEntity }) {
  return (
    <button
      className="pressable relative size-120 shrink-0 overflow-hidden rounded-4 text-left"
      onClick={() => StartPage.startLiveRoom(anchor)}
    >
      <FaceImage src={anchor.face} className="size-full" />
      {anchor.playState && (
        <img
          src={ownPicture('home/animation_tab_live.gif')}
          alt="直播中"
          className="absolute top-0 left-4 h-16 w-43.5"
        />
      )}
      <span className="absolute inset-x-0 bottom-0 bg-linear-to-b from-transparent to-black/65 px-6 pt-16 pb-4 text-shadow-[0_0_3px_rgb(0_0_0/50%)]">
        <span className="block truncate text-12 text-white">{anchor.username}</span>
        <span className="block truncate text-10 text-white/80">{anchor.honor}</span>
      </span>
    </button>
  );
});
