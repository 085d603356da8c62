// What one tab of the home page shows. Every tab has live rooms; the recommended one also has a banner,
// news, the current matches and hot anchors.
import { makeAutoObservable, observable, runInAction } from 'mobx';
import { OnRefreshFollowStatusEvent } from '../../eventbus/events';
import { type Answer, askList, askOne } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { AnchorEntity } from '../../model/anchor_entity';
import { News } from '../../model/news';
import { Recommend } from '../../model/recommend';
import { Video } from '../../model/video';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { AnchorInfoPage, GoodLookingDetailPage, NewsDetailPage } from '../../routers/pages';
import { Lifetime } from '../../utils/lifetime';
import { PagedList } from '../../utils/paged_list';
import { StartPage } from '../../utils/start_live_room';
import { ToastUtil } from '../../utils/toast_util';
import { GameBeginItemsBody } from '../../widget/game_begin_items';
import { liveRooms } from './live_rooms';

/** Stands for the recommended tab where others have the id of their room type. */
export const RECOMMENDED = -1;

export class HomeLivingRoomListController {
  readonly liveList: PagedList<AnchorEntity>;
  readonly recommendList = observable.array<Recommend>();
  readonly newsList = observable.array<News>();
  readonly hotAnchorList = observable.array<AnchorEntity>();
  readonly matches = new GameBeginItemsBody();
  /** The first answers are on their way: places are kept for them, so that nothing jumps. */
  isStarting = true;
  private readonly life = new Lifetime();

  constructor(private readonly roomTypeId: number) {
    this.liveList = liveRooms(roomTypeId === RECOMMENDED ? undefined : roomTypeId);
    makeAutoObservable<this, 'life' | 'roomTypeId'>(
      this,
      {
        liveList: false,
        recommendList: false,
        newsList: false,
        hotAnchorList: false,
        matches: false,
        life: false,
        roomTypeId: false,
      },
      { autoBind: true },
    );
  }

  initState(): void {
    void this.refresh();
    if (this.roomTypeId === RECOMMENDED) {
      this.life.on(OnRefreshFollowStatusEvent, () => void this.getHotAnchor());
    }
  }

  dispose(): void {
    this.life.end();
  }

  async refresh(): Promise<void> {
    const rooms = this.liveList.refresh();
    if (this.roomTypeId === RECOMMENDED) void this.refreshBesideRooms();
    await rooms;
  }

  private async refreshBesideRooms(): Promise<void> {
    await Promise.all([this.getBannerList(), this.getNews(), this.getHotAnchor(), this.matches.update()]);
    runInAction(() => (this.isStarting = false));
  }

  async getBannerList(): Promise<void> {
    const answer = await askList(ServiceUrl.GET_RECOMMEND_LIST, { type: 'cover' }, Recommend);
    if (answer.ok) runInAction(() => this.recommendList.replace(answer.value));
    else ToastUtil.show(answer.message);
  }

  /** Without news there is no ticker, which is no reason to disturb anybody. */
  async getNews(): Promise<void> {
    const answer = await askList(ServiceUrl.GET_RECOMMEND_NEWS_DEFAULT, { num: 9 }, News);
    if (answer.ok) runInAction(() => this.newsList.replace(answer.value));
  }

  async getHotAnchor(): Promise<void> {
    const answer = await askList(ServiceUrl.GET_HOT_ANCHOR, {}, AnchorEntity);
    if (!answer.ok) ToastUtil.show(answer.message);
    else if (answer.value.length > 0) runInAction(() => this.hotAnchorList.replace(answer.value));
  }
}

/** Opens what a banner entry points to. */
export async function openRecommend({ type, linkId }: Recommend): Promise<void> {
  switch (type) {
    case 1:
      pageStack.push(CustomRoute(AnchorInfoPage, { anchor: AnchorEntity.create({ id: linkId }) }));
      break;
    case 2:
      await openAnswer(
        askOne(ServiceUrl.GET_LIVE, { roomId: linkId }, AnchorEntity),
        StartPage.startLiveRoom,
      );
      break;
    case 3:
      await openAnswer(askOne(ServiceUrl.GET_STORY, { id: linkId }, Video), (video) =>
        pageStack.push(CustomRoute(GoodLookingDetailPage, { video, initialTab: 0 })),
      );
  }
}

export function openNews(news: News): void {
  pageStack.push(CustomRoute(NewsDetailPage, { news }));
}

async function openAnswer<T>(asked: Promise<Answer<T>>, open: (value: T) => void): Promise<void> {
  const answer = await asked;
  if (answer.ok) open(answer.value);
  else ToastUtil.show(answer.message);
}
