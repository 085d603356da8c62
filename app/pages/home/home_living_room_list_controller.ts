// What one tab of the home page shows. Every tab has live rooms; the recommended one also has a banner,
// news, the current matches and hot anchors.
import { makeAutoObservable, observable, runInAction, when } from 'mobx';
import { OnRefreshFollowStatusEvent } from '../../eventbus/events';
import { type Answer, ask, rowsOf } from '../../http/ask';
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
  // Replaced as wholes only: nothing watches single fields.
  readonly recommendList = observable.array<Recommend>([], { deep: false });
  readonly newsList = observable.array<News>([], { deep: false });
  readonly hotAnchorList = observable.array<AnchorEntity>();
  readonly matches = new GameBeginItemsBody();
  /** The first answers are on their way: places are kept for them, so that nothing jumps. */
  isStarting = true;
  #besideRooms: Promise<unknown> | null = null;
  /** Somebody waits for it, and hears when it fails. */
  #isAwaited = true;
  readonly #life = new Lifetime();
  readonly #roomTypeId: number;

  constructor(roomTypeId: number) {
    this.#roomTypeId = roomTypeId;
    this.liveList = liveRooms(roomTypeId === RECOMMENDED ? undefined : roomTypeId);
    makeAutoObservable(
      this,
      {
        liveList: false,
        recommendList: false,
        newsList: false,
        hotAnchorList: false,
        matches: false,
      },
      { autoBind: true },
    );
  }

  initState(): void {
    if (this === askedAhead) askedAhead = null;
    else void this.refresh();
    if (this.#roomTypeId === RECOMMENDED) {
      this.#life.on(OnRefreshFollowStatusEvent, () => void this.loadHotAnchor());
    }
  }

  dispose(): void {
    this.#life.end();
  }

  /** Shows what was there the last time, until the answers come. False when nothing is known of it. */
  recall(): boolean {
    const rooms = lastVisit.read('lastRooms', AnchorEntity);
    this.liveList.standIn(rooms);
    this.recommendList.replace(lastVisit.read('lastBanners', Recommend));
    return rooms.length > 0;
  }

  async refresh(): Promise<void> {
    const rooms = this.liveList.refresh();
    if (this.#roomTypeId === RECOMMENDED) void this.refreshBesideRooms(true);
    await rooms;
  }

  /** With a network again; the rooms ask for themselves. */
  fillGaps(): void {
    const isWhole = this.recommendList.length > 0 && this.newsList.length > 0 && this.matches.gameList;
    if (!isWhole) void this.refreshBesideRooms(false);
  }

  private async refreshBesideRooms(isAwaited: boolean): Promise<void> {
    this.#isAwaited = isAwaited;
    // With a network again, more than one asks for them.
    this.#besideRooms ??= Promise.all([
      this.getBannerList(),
      this.getNews(),
      this.getHotAnchor(),
      isAwaited ? this.matches.update() : this.matches.reload(),
    ]);
    await this.#besideRooms;
    this.#besideRooms = null;
    runInAction(() => (this.isStarting = false));
  }

  async getBannerList(): Promise<void> {
    const { id: userId } = signedIn;
    const answer = await ask.get(ServiceUrl.GET_RECOMMEND_LIST, { type: 'cover' }, rowsOf(Recommend));
    if (!answer.ok) return this.complain(answer.message);
    runInAction(() => this.recommendList.replace(answer.value));
    lastVisit.keep('lastBanners', Recommend, answer.value, userId);
  }

  /** Without news there is no ticker, which is no reason to disturb anybody. */
  async getNews(): Promise<void> {
    const answer = await ask.get(ServiceUrl.GET_RECOMMEND_NEWS_DEFAULT, { num: 9 }, rowsOf(News));
    if (answer.ok) runInAction(() => this.newsList.replace(answer.value));
  }

  async getHotAnchor(): Promise<void> {
    const answer = await this.loadHotAnchor();
    if (!answer.ok) this.complain(answer.message);
  }

  /** Says nothing of a failure: the user may be elsewhere, and wait for something else. */
  private async loadHotAnchor(): Promise<Answer<AnchorEntity[]>> {
    const answer = await ask.get(ServiceUrl.GET_HOT_ANCHOR, {}, rowsOf(AnchorEntity));
    if (answer.ok && answer.value.length > 0) runInAction(() => this.hotAnchorList.replace(answer.value));
    return answer;
  }

  /** At the start the rooms' place says why nothing came. */
  private complain(message: string): void {
    if (!this.isStarting && this.#isAwaited) ToastUtil.show(message);
  }
}

let askedAhead: HomeLivingRoomListController | null = null;

/** The first tab's answers come while the launch picture is shown. True when there is something to see before. */
export function askForHomeAhead(): boolean {
  const home = new HomeLivingRoomListController(RECOMMENDED);
  askedAhead = home;
  const isKnown = home.recall();
  void home.refresh();
  // The largest picture of the first screen.
  when(
    () => home.recommendList.length > 0,
    () => fetchAhead(home.recommendList[0].cover),
  );
  return isKnown;
}

export function controllerOf(roomTypeId: number): HomeLivingRoomListController {
  return roomTypeId === RECOMMENDED && askedAhead ? askedAhead : new HomeLivingRoomListController(roomTypeId);
}
