// Remarks that a page lists, newest first: the comments on a topic, or the replies to a comment.
import { makeAutoObservable } from 'mobx';
import { OnRefreshCommentEvent } from '../../eventbus/events';
import { Lifetime } from '../../eventbus/lifetime';
import type { Answer } from '../../http/ask';
import { signedIn } from '../../http/signed_in';
import type { Comment, ReplyList } from '../../model/comment';
import { PagedList } from '../../utils/paged_list';
import { ToastUtil } from '../../utils/toast_util';
import { PAGE_SIZE, type TopicType, talks } from './talk';
import type { Topic } from './topic';

interface Source<T> {
  /** Those behind the one of that id. */
  load: (after: string) => Promise<Answer<T[]>>;
  count: () => Promise<Answer<unknown>>;
  /** The remark that belongs here, if this one does. */
  pick: (event: OnRefreshCommentEvent) => T | undefined;
}

export class Thread<T extends { id: string }> {
  readonly remarks: PagedList<T>;
  /** Rises with each that the user adds, unless they have read on since sending it: the page then shows the newest. */
  added = 0;
  private isOver = false;
  #readOnAt = -Infinity;
  readonly #source: Source<T>;
  readonly #life = new Lifetime();

  constructor(source: Source<T>) {
    this.#source = source;
    this.remarks = new PagedList({
      load: (_page, last) => source.load(last?.id ?? ''),
      id: ({ id }) => id,
      pageSize: PAGE_SIZE,
    });
    makeAutoObservable(this, { remarks: false }, { autoBind: true });
  }

  initState(): void {
    void this.refresh();
    this.#life.on(OnRefreshCommentEvent, this.hear);
    this.#life.add(signedIn.onChange(() => void this.remarks.reload()));
  }

  dispose(): void {
    this.isOver = true;
    this.#life.end();
  }

  async refresh(): Promise<void> {
    void this.count();
    await this.remarks.refresh();
  }

  /** The reader has taken the page into the hand. */
  readOn(): void {
    this.#readOnAt = performance.now();
  }

  private async count(): Promise<void> {
    const counted = await this.#source.count();
    if (!counted.ok && !this.isOver) ToastUtil.show(counted.message);
  }

  private hear(event: OnRefreshCommentEvent): void {
    const remark = this.#source.pick(event);
    if (!remark) return;
    this.remarks.prepend(remark);
    if (event.sentAt > this.#readOnAt) this.added += 1;
  }
}

export function commentsOn({ type, id, count }: Topic): Thread<Comment> {
  return new Thread({
    load: (after) => talks[type].loadComments(id, after),
    count,
    pick: (event) =>
      event.type === type && event.comment.topicId === id && !event.reply ? event.comment : undefined,
  });
}

export function repliesTo({ id }: Comment, type: TopicType): Thread<ReplyList> {
  return new Thread({
    load: (after) => talks[type].loadReplies(id, after),
    count: () => talks[type].countReplies(id),
    pick: (event) => (event.type === type && event.comment.id === id ? event.reply : undefined),
  });
}
