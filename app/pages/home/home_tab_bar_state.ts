// The home tab's header: its room types, and the hint that rotates through the hot keywords.
import { makeAutoObservable, observableRef } from 'mobx';
import { RoomType } from '../../model/config';
import { Recommend } from '../../model/recommend';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { HomeSearchPage } from '../../routers/pages';
import { SpUtil } from '../../platform/sp_util';
import { RECOMMENDED } from './home_living_room_list_controller';
import { SEARCH_INSTRUCTION, askHotKeywords, titlesOf } from './hot_keywords';

const HINT_SHOWN_FOR = 15_000;

export class HomeTabBarState {
  tab = 0;
  private typesAtStart: ReturnType<typeof SpUtil.getObjectList> = null;
  /** Null until the first answer. */
  #keywords: string[] | null = null;
  #offeredSince = 0;

  constructor() {
    makeAutoObservable<this, 'typesAtStart'>(
      this,
      { hint: false, typesAtStart: observableRef },
      { autoBind: true },
    );
  }

  /** The tabs can be seen from now on. */
  show(): void {
    this.typesAtStart = SpUtil.getObjectList('roomType');
  }

  /**
   * As they were at the start, so that no tab moves away under the user. Only on a slow first launch they
   * arrive while one is already here.
   */
  get roomTypes(): RoomType[] {
    return [
      RoomType.create({ id: RECOMMENDED, name: '推荐' }),
      ...(this.typesAtStart ?? SpUtil.getObjectList('roomType') ?? []).map(RoomType.fromJson),
    ];
  }

  /** Another one every 15 seconds. It shows on the search page only, so nothing has to tick meanwhile. */
  get hint(): string {
    const keywords = this.#keywords ?? [];
    const turns = Math.floor((Date.now() - this.#offeredSince) / HINT_SHOWN_FOR);
    return keywords[turns % keywords.length] ?? SEARCH_INSTRUCTION;
  }

  initState(): void {
    void this.getRecommend();
  }

  /** What failed without a network. */
  fillGaps(): void {
    if (!this.#keywords) void this.getRecommend();
  }

  showTab(index: number): void {
    this.tab = index;
  }

  openSearch(): void {
    pageStack.push(CustomRoute(HomeSearchPage, { hint: this.hint }));
  }

  async getRecommend(): Promise<void> {
    const answer = await askHotKeywords();
    if (!answer.ok) return;
    SpUtil.putObjectList('searchHotKey', answer.value.map(Recommend.toJson));
    this.#keywords = titlesOf(answer.value);
    this.#offeredSince = Date.now();
  }
}
