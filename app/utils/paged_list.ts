// A list that grows page by page. The page number rises on success only; an answer from before
// a refresh is dropped; rows are changed and removed by id.
import { makeAutoObservable, observable, runInAction } from 'mobx';
import type { Answer } from '../http/ask';
import type { Answered } from '../platform/transport';
import { ToastUtil } from './toast_util';

type Id = string | number;

interface Options<T> {
  /** Asks for one page, counted from 1; `last` is the row before it, for backends that go on from there. */
  load: (page: number, last?: T) => Promise<Answer<T[]>>;
  id: (row: T) => Id | null;
  /** A shorter page is the last one; `Infinity` for a list of one page. Left out: only an empty page is. */
  pageSize?: number;
  /** For a list without an order to read by: whether a row keeps its place when all are read again. Others follow. */
  keepsPlace?: (row: T) => boolean;
}

export class PagedList<T extends object> {
  readonly rows = observable.array<T>();
  /** Pages that have arrived. */
  page = 0;
  isLoading = false;
  isRefreshing = false;
  hasMore = true;
  /** Why the next page isn't there; empty once it is, or while it is asked for again. */
  failure = '';
  /** Whether the first row is in sight, which whatever draws the list knows. */
  isAtTop = () => true;
  #generation = 0;
  #longestPage = 0;
  /** Pages in a row that brought no new row. */
  #repeated = 0;
  /** On screen, but no longer among the backend's rows. */
  #outlived = new Set<Id>();
  /** Removed since the last refresh: a page that overlaps must not bring them back. */
  #removed = new Set<Id>();
  /** Made by the user since the last refresh began, which therefore may not know them. */
  #made = new Set<Id>();
  /** The rows are from another time. */
  #areStandIns = false;
  /** They couldn't be refreshed. */
  #isOld = false;
  /** They tell what holds for another user. */
  #areOthers = false;
  readonly #options: Options<T>;

  constructor(options: Options<T>) {
    this.#options = options;
    makeAutoObservable(this, { rows: false, isAtTop: false }, { autoBind: true });
  }

  /** Nothing to show, and nothing on its way. */
  get isEmpty(): boolean {
    return this.rows.length === 0 && !this.isLoading && this.page > 0;
  }

  /** Not a page has arrived yet, and one is on its way. */
  get isFirstLoad(): boolean {
    return this.page === 0 && this.rows.length === 0 && this.isLoading;
  }

  /** Rows of another time, which the first answer brings up to date where they stand, or takes away. */
  standIn(rows: T[]): void {
    this.rows.replace(rows);
    this.#areStandIns = true;
  }

  /** Begins again at page 1, or with all pages for who has read on by then. Rows stay until the new ones are there. */
  async refresh(): Promise<void> {
    this.#generation += 1;
    this.isRefreshing = true;
    this.#removed.clear();
    this.#made.clear();
    await this.loadPage(1);
  }

  /** For another user, or as rows are old: asks again for all pages that are here, so that one stays where one was. */
  async reload(): Promise<void> {
    this.#areOthers = true;
    if (this.page === 0 || this.rows.length === 0) await this.refresh();
    else await this.readAll();
  }

  private async readAll(): Promise<void> {
    const generation = ++this.#generation;
    this.isLoading = true;
    // Should one of the pages fail.
    this.#isOld = true;
    // No refresh that was under way comes to its end.
    this.isRefreshing = false;
    this.#removed.clear();
    this.#made.clear();
    const pages: Answered<T[]>[] = [];
    // After a removal the last page counts as not read yet, though most of its rows are here.
    const begun = this.hasMore && this.#longestPage > 0 ? this.rows.length / this.#longestPage : 0;
    const wanted = Math.max(this.page, Math.ceil(begun));
    while (pages.length < wanted) {
      const answer = await this.ask(pages.length + 1, pages.at(-1)?.value.at(-1));
      if (generation !== this.#generation) return;
      if (!answer.ok) break;
      pages.push(answer);
    }
    runInAction(() => {
      this.isLoading = false;
      if (pages.length < wanted) return;
      this.failure = '';
      const shown = [...this.rows];
      pages.forEach((answer, index) => this.take(index + 1, answer, index === 0));
      if (this.#options.keepsPlace) this.rows.replace(this.inTheirPlaces(shown, this.rows));
    });
  }

  async loadMore(): Promise<void> {
    if (this.isLoading || !this.hasMore) return;
    await this.loadPage(this.page + 1);
  }

  /** Asks again for the page that didn't come, or for what holds for the present user. */
  async retry(): Promise<void> {
    if (this.failure) await this.loadMore();
    else if (this.#areOthers && !this.isLoading) await this.readAll();
  }

  /** Asks again for rows that couldn't be refreshed. Who isn't at their top would lose the place. */
  async retryRefresh(): Promise<void> {
    if (this.#isOld && !this.isLoading && this.isAtTop()) await this.readAll();
  }

  /** For a new keyword, month or user: the old rows are wrong at once. */
  async restart(): Promise<void> {
    this.clear();
    await this.refresh();
  }

  clear(): void {
    this.#generation += 1;
    this.rows.clear();
    this.page = 0;
    this.hasMore = true;
    this.isLoading = false;
    this.isRefreshing = false;
    this.failure = '';
    this.#areStandIns = false;
    this.#isOld = false;
    this.#areOthers = false;
  }

  idOf(row: T): Id | null {
    return this.#options.id(row);
  }

  find(id: Id): T | undefined {
    return this.rows.find((row) => this.idOf(row) === id);
  }

  /** Puts a row that the user has just made on top. */
  prepend(row: T): void {
    const id = this.idOf(row);
    if (id !== null) {
      // A refresh may have brought it already.
      if (this.find(id)) return;
      this.#removed.delete(id);
      this.#made.add(id);
    }
    this.rows.unshift(row);
  }

  remove(id: Id): void {
    this.#removed.add(id);
    const rest = this.rows.filter((row) => this.idOf(row) !== id);
    if (rest.length === this.rows.length) return;
    this.rows.replace(rest);
    if ((!this.hasMore && !this.isRefreshing) || this.#longestPage === 0) return;
    this.readAgain();
    if (rest.length > 0 && !this.isLoading) return;
    // A page on its way may have been counted before the rows moved.
    this.#generation += 1;
    void this.loadPage(this.isRefreshing ? 1 : this.page + 1);
  }

  /** The backend has dropped a row, or taken it back, that stays on screen either way. */
  outlive(id: Id, isGone: boolean): void {
    if (!this.find(id) || this.#longestPage === 0) return;
    if (isGone) this.#outlived.add(id);
    else this.#outlived.delete(id);
    if (this.hasMore) this.readAgain();
  }

  /** The backend's rows have moved up: the page that now holds the next one has been read before. */
  private readAgain(): void {
    const known = this.rows.length - this.#outlived.size;
    this.page = Math.min(this.page, Math.floor(known / this.#longestPage));
  }

  private async loadPage(page: number): Promise<void> {
    const generation = this.#generation;
    const isKnownToFail = this.failure !== '' && !this.isRefreshing;
    this.isLoading = true;
    this.failure = '';
    const answer = await this.ask(page, page > 1 ? this.rows.at(-1) : undefined);
    if (generation !== this.#generation) return;
    if (this.isRefreshing && answer.ok && this.isReadBeyond(answer.value)) return this.readAll();
    runInAction(() => {
      const isNew = this.isRefreshing;
      this.isLoading = false;
      this.isRefreshing = false;
      if (answer.ok) this.take(page, answer, isNew);
      else this.fail(page, answer.message);
    });
    // Where rows would stand, the list itself says why there are none. What is tried again is told of already.
    if (!answer.ok && this.rows.length > 0 && !isKnownToFail) ToastUtil.show(answer.message);
  }

  private isReadBeyond(firstPage: readonly T[]): boolean {
    return this.page > 1 && this.rows.length > firstPage.length && !this.isAtTop();
  }

  private fail(page: number, message: string): void {
    if (this.#areStandIns) this.rows.clear();
    this.#areStandIns = false;
    // Rows on screen stay good when they can't be refreshed. That there are none was true once.
    if (this.rows.length === 0) [this.page, this.hasMore] = [0, true];
    else if (page === 1) this.#isOld = true;
    if (page > this.page) this.failure = message || '加载失败';
  }

  private isUnheard(row: T, known: ReadonlySet<Id | null>): boolean {
    const id = this.idOf(row);
    return id !== null && this.#made.has(id) && !known.has(id);
  }

  private ask(page: number, last?: T): Promise<Answer<T[]>> {
    return this.#options.load(page, last).then(
      (answer) => (page > 1 ? passOverUnreadable(answer) : answer),
      (fault: unknown) => {
        console.error(fault);
        return { ok: false, message: '加载失败' };
      },
    );
  }

  /** A first page that is only read again brings what had moved up into it. */
  private take(page: number, { value: rows, rowsSent = rows.length }: Answered<T[]>, isNew: boolean): void {
    if (page === 1) [this.#isOld, this.#areOthers] = [false, false];
    this.page = page;
    this.#longestPage = Math.max(this.#longestPage, rowsSent);
    // Rows move down while one reads, so that a page repeats the end of the one before.
    const known = new Set<Id | null>([...this.#removed, ...(isNew ? [] : this.rows.map(this.idOf))]);
    const fresh = rows.filter((row) => {
      const id = this.idOf(row);
      if (id === null) return true;
      return !known.has(id) && known.add(id);
    });
    // So many may have moved down that one page is known. After a second one the backend only repeats itself.
    this.#repeated = isNew || fresh.length > 0 ? 0 : this.#repeated + 1;
    this.hasMore = rowsSent > 0 && rowsSent >= (this.#options.pageSize ?? 1) && this.#repeated < 2;
    if (isNew) this.#outlived.clear();
    if (this.#areStandIns) this.rows.replace(this.inTheirPlaces(this.rows, fresh));
    else if (isNew) this.rows.replace([...this.rows.filter((row) => this.isUnheard(row, known)), ...fresh]);
    else this.rows.push(...fresh);
    this.#areStandIns = false;
  }

  /** Somebody may be about to tap one of them. */
  private inTheirPlaces(before: readonly T[], fresh: readonly T[]): T[] {
    const { keepsPlace = () => true } = this.#options;
    const staying = fresh.filter(keepsPlace);
    const shown = new Set(before.map(this.idOf));
    const byId = new Map(staying.map((row) => [this.idOf(row), row]));
    const others = staying.filter((row) => !shown.has(this.idOf(row)));
    const placed = before.flatMap((row) => byId.get(this.idOf(row)) ?? others.shift() ?? []);
    return [...placed, ...others, ...fresh.filter((row) => !keepsPlace(row))];
  }
}

/** Asked for again, such rows would only come again: nobody would get to what follows them, or to the end. */
function passOverUnreadable<T>(answer: Answer<T[]>): Answer<T[]> {
  const { rowsSent } = answer;
  return answer.ok || !rowsSent ? answer : { ok: true, value: [], rowsSent };
}
