// A list that grows page by page. The page number rises on success only; an answer from before
// a refresh is dropped; rows are changed and removed by id.
import { makeAutoObservable, observable, runInAction } from 'mobx';
import type { Answer } from '../http/ask';
import { ToastUtil } from './toast_util';

interface Options<T> {
  /** Asks for one page, counted from 1. */
  load: (page: number) => Promise<Answer<T[]>>;
  id: (row: T) => string | number | null;
  /** A shorter page is the last one. Left out: only an empty page is. */
  pageSize?: number;
}

export class PagedList<T extends object> {
  readonly rows = observable.array<T>();
  /** Pages that have arrived. */
  page = 0;
  isLoading = false;
  isRefreshing = false;
  hasMore = true;
  /** Why the latest page didn't come; empty once one does. */
  failure = '';
  private generation = 0;

  constructor(private readonly options: Options<T>) {
    makeAutoObservable<this, 'options' | 'generation'>(
      this,
      { rows: false, options: false, generation: false },
      { autoBind: true },
    );
  }

  /** Nothing to show, and nothing on its way. */
  get isEmpty(): boolean {
    return this.rows.length === 0 && !this.isLoading && this.page > 0;
  }

  /** Not a page has arrived yet, and one is on its way. */
  get isFirstLoad(): boolean {
    return this.page === 0 && this.isLoading;
  }

  /** Begins again at page 1. Rows stay on screen until the new ones are there. */
  async refresh(): Promise<void> {
    this.generation += 1;
    this.isRefreshing = true;
    await this.loadPage(1);
  }

  async loadMore(): Promise<void> {
    if (this.isLoading || !this.hasMore) return;
    await this.loadPage(this.page + 1);
  }

  /** For a new keyword, month or user: the old rows are wrong at once. */
  async restart(): Promise<void> {
    this.clear();
    await this.refresh();
  }

  clear(): void {
    this.generation += 1;
    this.rows.clear();
    this.page = 0;
    this.hasMore = true;
    this.isLoading = false;
    this.isRefreshing = false;
    this.failure = '';
  }

  find(id: string | number): T | undefined {
    return this.rows.find((row) => this.options.id(row) === id);
  }

  remove(id: string | number): void {
    this.rows.replace(this.rows.filter((row) => this.options.id(row) !== id));
  }

  private async loadPage(page: number): Promise<void> {
    const generation = this.generation;
    this.isLoading = true;
    const answer = await this.options.load(page);
    if (generation !== this.generation) return;
    runInAction(() => {
      this.isLoading = false;
      this.isRefreshing = false;
      if (answer.ok) this.take(page, answer.value);
      else this.failure = answer.message || '加载失败';
    });
    if (!answer.ok) ToastUtil.show(answer.message);
  }

  private take(page: number, rows: T[]): void {
    this.failure = '';
    this.page = page;
    this.hasMore = rows.length >= (this.options.pageSize ?? 1);
    // Rows move down while one reads, so that a page repeats the end of the one before.
    const known = new Set(page === 1 ? [] : this.rows.map(this.options.id));
    const fresh = rows.filter((row) => {
      const id = this.options.id(row);
      if (id === null) return true;
      return !known.has(id) && known.add(id);
    });
    if (page === 1) this.rows.replace(fresh);
    else this.rows.push(...fresh);
  }
}
