// What one tab of the home page shows. Every tab has live rooms; the recommended one also has a banner,
// news, the current matches and hot anchors.
import { makeAutoObservable, observableRef, runInAction, when } from 'mobx';
import { OnRefreshFollowStatusEvent } from '../../eventbus/events';
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { AnchorEntity } from '../../model/anchor_entity';
import { News } from '../../model/news';
import { Recommend } from '../../model/recommend';
import { Lifetime } from '../../eventbus/lifetime';
import { PagedList } from '../../utils/paged_list';
import { fetchAhead } from '../../utils/pictures';
import { ToastUtil } from '../../utils/toast_util';
import { GameBeginItemsBody } from '../game/game_begin_items_body';
import { lastVisit } from './last_visit';
import { liveRooms } from './live_rooms';

/** Stands for the recommended tab where others have the id of their room type. */
export const RECOMMENDED = -1;

export class HomeLivingRoomListController {
  readonly liveList: PagedList<AnchorEntity>;
  private isAsking = true;
  // Null until the first answer, as the matches are.
  recommendList: Recommend[] | null = null;
  newsList: News[] | null = null;
  hotAnchorList: AnchorEntity[] | null = null;
  readonly matches = new GameBeginItemsBody();
  #besideRooms: Promise<string> | null = null;
  readonly #life = new Lifetime();
  readonly #roomTypeId: number;

  constructor(roomTypeId: number) {
    this.#roomTypeId = roomTypeId;
    this.liveList = liveRooms(roomTypeId === RECOMMENDED ? undefined : roomTypeId);
    makeAutoObservable(
      this,
      {
        liveList: false,
        // Replaced as wholes only: nothing watches single fields.
        recommendList: observableRef,
        newsList: observableRef,
        matches: false,
      },
      { autoBind: true },
    );
  }

  /**
   * Places are kept for the first answers, so that nothing jumps. A part that has failed gives its place up, but only
   * once there are rooms: until then, the rooms' place says why nothing is there.
   */
  get isAwaited(): boolean {
    return this.isAsking || this.liveList.page === 0;
  }

  initState(): void {
    if (this === askedAhead) askedAhead = null;
    else void this.start();
    if (this.#roomTypeId === RECOMMENDED) {
      this.#life.on(OnRefreshFollowStatusEvent, () => void this.getHotAnchor());
    }
  }

  dispose(): void {
    this.#life.end();
  }

  /** Shows what was there the last time, until the answers come. False when nothing is known of it. */
  recall(): boolean {
    const rooms = lastVisit.read('lastRooms', AnchorEntity);
    this.liveList.standIn(rooms);
    const banners = lastVisit.read('lastBanners', Recommend);
    if (banners.length > 0) this.recommendList = banners;
    return rooms.length > 0;
  }

  /** Should nothing come, the rooms' place says why, and what is there stays. */
  async start(): Promise<void> {
    const rooms = this.liveList.reload();
    if (this.#roomTypeId === RECOMMENDED) void this.refreshBesideRooms();
    await rooms;
  }

  /** For somebody who waits for it, and hears when it fails. */
  async refresh(): Promise<void> {
    const rooms = this.liveList.refresh();
    if (this.#roomTypeId === RECOMMENDED) void this.refreshBesideRooms().then(ToastUtil.show);
    await rooms;
  }

  /** With a network again; while there are no rooms, their place asks for them itself. */
  fillGaps(): void {
    void this.liveList.retryRefresh();
    const isWhole = this.recommendList && this.newsList && this.hotAnchorList && this.matches.gameList;
    if (!isWhole) void this.refreshBesideRooms();
  }

  /** The rooms have failed, and perhaps more. */
  async retry(): Promise<void> {
    this.fillGaps();
    await this.liveList.retry();
  }

  /** The answer is why it failed, if it did. With a network again, more than one asks for it. */
  private refreshBesideRooms(): Promise<string> {
    return (this.#besideRooms ??= this.askBesideRooms().finally(() => (this.#besideRooms = null)));
  }

  private async askBesideRooms(): Promise<string> {
    this.isAsking = this.isAwaited;
    const [banners, anchors, matches] = await Promise.all([
      this.getBannerList(),
      this.getHotAnchor(),
      this.matches.reload(),
      this.getNews(),
    ]);
    runInAction(() => (this.isAsking = false));
    return banners || anchors || matches;
  }

  private async getBannerList(): Promise<string> {
    const { id: userId } = signedIn;
    const answer = await ask.get(ServiceUrl.GET_RECOMMEND_LIST, { type: 'cover' }, rowsOf(Recommend));
    if (!answer.ok) return answer.message;
    runInAction(() => (this.recommendList = answer.value));
    lastVisit.keep('lastBanners', Recommend, answer.value, userId);
    return '';
  }

  /** Without news there is no ticker, which is no reason to disturb anybody. */
  private async getNews(): Promise<void> {
    const answer = await ask.get(ServiceUrl.GET_RECOMMEND_NEWS_DEFAULT, { num: 9 }, rowsOf(News));
    if (answer.ok) runInAction(() => (this.newsList = answer.value));
  }

  private async getHotAnchor(): Promise<string> {
    const answer = await ask.get(ServiceUrl.GET_HOT_ANCHOR, {}, rowsOf(AnchorEntity));
    if (!answer.ok) return answer.message;
    // An empty answer takes nobody away.
    if (answer.value.length > 0 || !this.hotAnchorList)
      runInAction(() => (this.hotAnchorList = answer.value));
    return '';
  }
}

let askedAhead: HomeLivingRoomListController | null = null;

/** The first tab's answers come while the launch picture is shown. True when there is something to see before. */
export function askForHomeAhead(): boolean {
  const home = new HomeLivingRoomListController(RECOMMENDED);
  askedAhead = home;
  const isKnown = home.recall();
  void home.start();
  // The largest picture of the first screen.
  const cover = () => home.recommendList?.[0]?.cover ?? '';
  when(
    () => cover() !== '',
    () => fetchAhead(cover()),
  );
  return isKnown;
}

export function controllerOf(roomTypeId: number): HomeLivingRoomListController {
  return roomTypeId === RECOMMENDED && askedAhead ? askedAhead : new HomeLivingRoomListController(roomTypeId);
}
