// The search page: the text being typed, the term that was searched, and the searches before it.
import { makeAutoObservable, observable, runInAction } from 'mobx';
import { OnRefreshFollowStatusEvent } from '../../eventbus/events';
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { AnchorEntity } from '../../model/anchor_entity';
import { int, record } from '../../model/codec';
import { Recommend } from '../../model/recommend';
import { RoomUserInfo } from '../../model/user_info';
import { Video } from '../../model/video';
import { FollowUtil } from '../../utils/follow_util';
import { Lifetime } from '../../eventbus/lifetime';
import { SpUtil } from '../../platform/sp_util';
import { signedIn } from '../../http/signed_in';
import { SEARCH_INSTRUCTION, askHotKeywords, titlesOf } from './hot_keywords';
import { SearchResults } from './search_results';

/** Everybody sees what they searched themselves. */
const historyKey = () => `search_history ${signedIn.id}`;
const SearchTotal = record('SearchTotal', { live: int, video: int, anchor: int });

export class HomeSearchPageState {
  /** What stands in the field. */
  text = '';
  /** What was searched; empty while one chooses. */
  term = '';
  tab = 0;
  counts = SearchTotal.create();
  readonly hotKeywords = observable.array<string>();
  readonly rooms = new SearchResults({
    url: ServiceUrl.GET_SEARCH_ROOM,
    recommendUrl: ServiceUrl.GET_SEARCH_RECOMMEND_ROOM,
    record: AnchorEntity,
  });
  readonly videos = new SearchResults({
    url: ServiceUrl.GET_SEARCH_VIDEO,
    recommendUrl: ServiceUrl.GET_SEARCH_RECOMMEND_VIDEO,
    record: Video,
  });
  readonly users = new SearchResults({
    url: ServiceUrl.GET_SEARCH_ANCHOR,
    recommendUrl: ServiceUrl.GET_SEARCH_RECOMMEND_ANCHOR,
    record: RoomUserInfo,
  });
  readonly #life = new Lifetime();
  /** Who has typed; empty for a guest. */
  #owner = '';

  constructor(readonly hint = SEARCH_INSTRUCTION) {
    makeAutoObservable(
      this,
      {
        hint: false,
        hotKeywords: false,
        rooms: false,
        videos: false,
        users: false,
      },
      { autoBind: true },
    );
  }

  get newestFirst(): string[] {
    return SpUtil.getStringList(historyKey()).toReversed();
  }

  get tabTitles(): string[] {
    const { live, video, anchor } = this.counts;
    return [`直播${counted(live)}`, `视频${counted(video)}`, `用户${counted(anchor)}`];
  }

  initState(): void {
    this.hotKeywords.replace(titlesOf((SpUtil.getObjectList('searchHotKey') ?? []).map(Recommend.fromJson)));
    void this.getRecommend();
    this.#life.on(OnRefreshFollowStatusEvent, this.takeFollow);
    this.#life.add(signedIn.onChange(this.changeUser));
  }

  dispose(): void {
    this.#life.end();
  }

  /** What failed without a network; the results ask for themselves. */
  fillGaps(): void {
    if (this.hotKeywords.length === 0) void this.getRecommend();
    if (this.term && this.counts.live === null) void this.getCount();
  }

  type(text: string): void {
    this.text = text;
    this.#owner = signedIn.id;
    if (text === '') this.endSearch();
  }

  /** An empty field searches its hint, unless that only says what the field is for. */
  submit(): void {
    const term = this.text.trim() || (this.hint === SEARCH_INSTRUCTION ? '' : this.hint);
    if (term) this.search(term);
  }

  search(term: string): void {
    if (term !== this.term) this.counts = SearchTotal.create();
    this.type(term);
    this.term = term;
    this.tab = 0;
    storeHistory([...historyWithout(term), term]);
    // Tabs that haven't been opened yet wait until they are.
    for (const { keyword, search } of [this.videos, this.users]) if (keyword) search(term);
    this.rooms.search(term);
    void this.getCount();
  }

  showTab(index: number): void {
    this.tab = index;
    if (this.term) [this.rooms, this.videos, this.users][index]?.search(this.term);
  }

  removeFromHistory(term: string): void {
    storeHistory(historyWithout(term));
  }

  clearHistory(): void {
    storeHistory([]);
  }

  /** What a guest has typed goes on with whoever signs in. */
  private changeUser(): void {
    const { id } = signedIn;
    if (id && this.#owner && id !== this.#owner) this.type('');
    else if (this.users.keyword) void this.users.results.reload();
    if (id) this.#owner = id;
  }

  private endSearch(): void {
    this.term = '';
    for (const results of [this.rooms, this.videos, this.users]) results.clear();
  }

  private async getRecommend(): Promise<void> {
    const answer = await askHotKeywords();
    if (answer.ok) runInAction(() => this.hotKeywords.replace(titlesOf(answer.value)));
  }

  private async getCount(): Promise<void> {
    const key = this.term;
    const answer = await ask.get(ServiceUrl.GET_SEARCH_TOTAL, { key }, SearchTotal.fromJson);
    if (answer.ok && key === this.term) runInAction(() => (this.counts = answer.value));
  }

  private takeFollow({ userId, isFollow }: OnRefreshFollowStatusEvent): void {
    for (const list of [this.users.results.rows, this.users.recommendations]) {
      FollowUtil.take(
        list.find(({ id }) => id === userId),
        isFollow,
      );
    }
  }
}

/** Read anew each time: another search page may have written. Newest last, as it is stored. */
function historyWithout(term: string): string[] {
  return SpUtil.getStringList(historyKey()).filter((each) => each !== term);
}

function storeHistory(terms: string[]): void {
  SpUtil.putStringList(historyKey(), terms);
}

function counted(count: number | null): string {
  if (!count) return '';
  return count > 99 ? '(99+)' : `(${count})`;
}
