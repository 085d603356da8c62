// The articles of one type. The first tab has them all, below a banner and the current matches.
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { Recommend } from '../../model/recommend';
import { usePageState } from '../../routers/page_context';
import { KeySingle } from '../../utils/key_single';
import { Loaded } from '../../utils/loaded';
import { ToastUtil } from '../../utils/toast_util';
import { BannerWidget } from '../../widget/pictures/banner_widget';
import { Kept } from '../../widget/lists/kept';
import { useRetry } from '../../widget/lists/use_retry';
import { GameBeginItems } from '../game/game_begin_items';
import { GameBeginItemsBody } from '../game/game_begin_items_body';
import { openRecommend } from '../home/open_recommend';
import { newsList } from './articles';
import { NewsRows } from './news_rows';

/**
 * Gives a tab its own state with a paged list of articles, which NewsRows draws; the first tab
 * also has a banner and matches, drawn by Highlights as the header of that list. Tabs of a single
 * type load their articles in initState. The first one only fetches its matches there and puts
 * itself into newsRecommendKey, so that whoever holds the key can call getData and getBannerList
 * later.
 */
export const ALL_TYPES = 0;
const { newsRecommendKey } = KeySingle.instance;

export class NewsRecommendPageState {
  readonly news;
  readonly banner = new Loaded(() =>
    ask.get(ServiceUrl.GET_RECOMMEND_LIST, { type: 'appNewsCover' }, rowsOf(Recommend)),
  );
  readonly matches = new GameBeginItemsBody();

  constructor(readonly typeId: number) {
    this.news = newsList({ typeId });
    // autoBind keeps `this` in place where refresh and fillGaps are handed over as bare functions,
    // as NewsRecommendPage does.
    makeAutoObservable(
      this,
      { news: false, banner: false, matches: false, typeId: false },
      { autoBind: true },
    );
  }

  get isFirst(): boolean {
    return this.typeId === ALL_TYPES;
  }

  initState(): void {
    if (!this.isFirst) {
      this.getData();
      return;
    }
    // The main screen has the first tab loaded when it is first looked at.
    newsRecommendKey.currentState = this;
    void this.matches.update();
  }

  dispose(): void {
    // Another first tab may have taken the key meanwhile, so a state clears only its own entry and
    // leaves a newer one alone.
    if (newsRecommendKey.currentState === this) newsRecommendKey.currentState = null;
  }

  getData(): void {
    void this.news.refresh();
  }

  getBannerList(): void {
    void this.banner.load();
  }

  /**
   * Only the articles are waited for: banner and matches load beside them, so a slow one doesn't
   * hold up the end of the refresh.
   */
  async refresh(): Promise<void> {
    if (this.isFirst) {
      void this.banner.load().then(ToastUtil.show);
      void this.matches.update();
    }
    await this.news.refresh();
  }

  /** What couldn't be had without a network. */
  fillGaps(): void {
    void this.banner.retry();
    // Matches that are already there aren't fetched again; an update runs only while gameList is
    // still missing.
    if (this.isFirst && !this.matches.gameList) void this.matches.update();
  }
}

export function NewsRecommendPage({ typeId }: { typeId: number }) {
  const state = usePageState(() => new NewsRecommendPageState(typeId));
  useRetry(state.fillGaps);
  return (
    <NewsRows
      news={state.news}
      onRefresh={state.refresh}
      header={state.isFirst ? <Highlights state={state} /> : undefined}
    />
  );
}

const Highlights = observer(function Highlights({ state }: { state: NewsRecommendPageState }) {
  const { banner, matches } = state;
  // The two placeholders stand for the banner and the matches together, so matches that come first
  // stay hidden until the banner is no longer pending.
  if (banner.isPending)
    return (
      <>
        <Kept className="h-150" />
        <Kept className="mt-12 mb-8 h-82" />
      </>
    );
  // Without a value the list is empty, which drops the banner with its padding but keeps the
  // matches. The banner's items have the same order as this list, so the index of a press finds
  // its record here.
  const recommended = banner.value ?? [];
  return (
    <>
      {recommended.length > 0 && (
        <div className="pb-12">
          <BannerWidget
            items={recommended.map(({ cover }) => ({ imageUrl: cover }))}
            bannerPress={(index) => void openRecommend(recommended[index])}
          />
        </div>
      )}
      <GameBeginItems body={matches} />
    </>
  );
});
