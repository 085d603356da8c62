// The results of one kind for the current keyword, and what is recommended beside them when they are few.
import { makeAutoObservable, observable, runInAction } from 'mobx';
import { ask, rowsOf } from '../../http/ask';
import type { Reader } from '../../platform/host';
import { PagedList } from '../../utils/paged_list';
import { ToastUtil } from '../../utils/toast_util';

const PAGE_SIZE = 10;

interface Source<T> {
  url: string;
  recommendUrl: string;
  record: Reader<T>;
}

export interface Found {
  id: string | null;
}

export class SearchResults<T extends Found> {
  /** What the rows belong to; empty while nothing is searched. */
  keyword = '';
  readonly results: PagedList<T>;
  readonly recommendations = observable.array<T>();
  readonly #source: Source<T>;

  constructor(source: Source<T>) {
    this.#source = source;
    this.results = new PagedList({
      load: (page) => this.getData(page),
      id: (row) => row.id,
      pageSize: PAGE_SIZE,
    });
    makeAutoObservable(this, { results: false, recommendations: false }, { autoBind: true });
  }

  get showsRecommendations(): boolean {
    return !this.results.hasMore && this.recommendations.length > 0;
  }

  search(keyword: string): void {
    if (keyword === this.keyword && !this.results.failure) return;
    this.recommendations.clear();
    this.keyword = keyword;
    void this.results.restart();
  }

  clear(): void {
    this.keyword = '';
    this.results.clear();
    this.recommendations.clear();
  }

  private async getData(page: number) {
    const key = this.keyword;
    const answer = await ask.get(
      this.#source.url,
      { page, num: PAGE_SIZE, key },
      rowsOf(this.#source.record),
    );
    if (answer.ok && (answer.rowsSent ?? 0) < PAGE_SIZE) void this.getRecommend(key);
    return answer;
  }

  private async getRecommend(key: string): Promise<void> {
    if (key !== this.keyword) return;
    const answer = await ask.get(this.#source.recommendUrl, { key }, rowsOf(this.#source.record));
    if (key !== this.keyword) return;
    if (answer.ok) runInAction(() => this.recommendations.replace(answer.value));
    else ToastUtil.show(answer.message);
  }
}
