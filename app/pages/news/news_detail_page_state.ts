// An article that is read: its newest record, what else fits, and how much reading counts towards silver.
import { makeAutoObservable } from 'mobx';
import { Lifetime } from '../../eventbus/lifetime';
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { News } from '../../model/news';
import type { PageEntry } from '../../routers/page_stack';
import { FollowUtil, type Followable } from '../../utils/follow_util';
import { Loaded } from '../../utils/loaded';
import { ToastUtil } from '../../utils/toast_util';
import { READING, SilverReward } from '../tasks/silver_reward';
import { articles, authorOf, readArticle } from './articles';

const RECOMMENDED = 3;
/** Seconds that count before one has scrolled. */
const FIRST_LOOK = 2;

export class NewsDetailPageState {
  readonly news: News;
  readonly author: Followable;
  readonly answer: Loaded<News>;
  readonly recommended: Loaded<News[]>;
  readonly reward: SilverReward;
  /** Seconds that may count so far. */
  #readBudget = FIRST_LOOK;
  #hasSwiped = false;
  readonly #partSeen: () => number;
  readonly #life = new Lifetime();

  /** `partSeen` tells how much of the article has been in sight, as a part of 1. */
  constructor(page: PageEntry, known: News, partSeen: () => number) {
    this.#partSeen = partSeen;
    // Home's ticker keeps records of its own, which may be older.
    this.news = articles.take(known, 0);
    this.author = authorOf(this.news);
    const { id, typeId } = this.news;
    this.answer = new Loaded(() => readArticle(id));
    this.recommended = new Loaded(() =>
      articles.list(
        ask.get(ServiceUrl.GET_RECOMMEND_NEWS_DETAIL, { newsId: id, typeId, num: RECOMMENDED }, rowsOf(News)),
      ),
    );
    this.reward = new SilverReward(
      READING,
      (seconds) => this.answer.value !== null && !page.isCovered && this.mayCount(seconds),
    );
    makeAutoObservable(
      this,
      { news: false, author: false, answer: false, recommended: false, reward: false },
      { autoBind: true },
    );
  }

  initState(): void {
    void this.load();
    void this.recommended.load();
    this.reward.initState();
    this.#life.add(signedIn.onChange(() => void this.load()));
    FollowUtil.hear(this.#life, (id) => (id === this.news.uid ? this.author : undefined));
  }

  dispose(): void {
    this.reward.dispose();
    this.#life.end();
  }

  async load(): Promise<void> {
    await this.answer.load();
    // Where there is no text, the page says why itself.
    if (this.answer.failure && this.news.content) ToastUtil.show(this.answer.failure);
  }

  /** What couldn't be had without a network. */
  fillGaps(): void {
    void this.answer.retry();
    void this.recommended.retry();
  }

  /** Also where the article is too short to move. */
  swipe(): void {
    this.#hasSwiped = true;
  }

  /** Reading counts for as long as one gets on with the article. */
  private mayCount(seconds: number): boolean {
    const seen = this.#hasSwiped ? READING.goal * this.#partSeen() : 0;
    if (seen > this.#readBudget) this.#readBudget = seen;
    return seconds < this.#readBudget;
  }
}
