// Comments on articles and on short videos, and the replies to them: one record each in the app, the marks on
// them, and what the user adds. The backend keeps the two kinds of topic apart.
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { OnRefreshCommentEvent } from '../../eventbus/events';
import { type Answer, ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import type { Truth } from '../../http/write';
import { readNumber } from '../../model/codec';
import { Comment, ReplyList } from '../../model/comment';
import type { Reader } from '../../platform/host';
import { likesOf } from '../../utils/likes';
import type { Mark } from '../../utils/mark';
import { SharedRecords } from '../../utils/shared_records';
import { ToastUtil } from '../../utils/toast_util';

export type TopicType = 'news' | 'story';

/** What the backend gives at a time; fewer are the last ones. */
export const PAGE_SIZE = 20;
/** Replies that stand under their comment in a list. */
const PREVIEWED = 3;

class Talk {
  readonly comments = new SharedRecords<Comment>(({ id }) => id);
  readonly replies = new SharedRecords<ReplyList>(({ id }) => id);
  readonly commentLikes: Mark<Comment>;
  readonly replyLikes: Mark<ReplyList>;
  readonly #type: TopicType;

  constructor(type: TopicType) {
    this.#type = type;
    this.commentLikes = likesOf(
      `${ServiceUrl.DO_COMMENT_GOOD}?type=${type}`,
      ({ id, topicId }) => among((after) => this.loadComments(topicId, after), id),
      (comment, changes) => this.comments.change(comment, changes),
    );
    this.replyLikes = likesOf(
      `${ServiceUrl.DO_COMMENT_REPLY_GOOD}?type=${type}`,
      ({ id, commentId }) => among((after) => this.loadReplies(commentId, after), id),
      (reply, changes) => this.replies.change(reply, changes),
    );
  }

  /** Those behind the one of that id, newest first; with an empty id the newest. */
  loadComments(topicId: string, commentId: string): Promise<Answer<Comment[]>> {
    const fields = { type: this.#type, topicId, num: PAGE_SIZE, page: 1, commentId };
    const comments = rowsOf(belonging(Comment, { topicId }));
    return this.comments.list(ask.get(ServiceUrl.GET_COMMENT_LIST, fields, comments));
  }

  loadReplies(commentId: string, replyId: string): Promise<Answer<ReplyList[]>> {
    const fields = { type: this.#type, commentId, num: PAGE_SIZE, page: 1, replyId };
    const replies = rowsOf(belonging(ReplyList, { commentId }));
    const answer = this.replies.list(ask.get(ServiceUrl.GET_COMMENT_REPLY_LIST, fields, replies));
    if (replyId === '') void this.comments.one(answer.then((newest) => preview(commentId, newest)));
    return answer;
  }

  countComments(topicId: string): Promise<Answer<number>> {
    return ask.get(ServiceUrl.GET_COMMENT_TOTAL, { type: this.#type, topicId }, readNumber);
  }

  /** The comment's record takes it. */
  countReplies(id: string): Promise<Answer<Comment>> {
    const count = ask.get(ServiceUrl.GET_COMMENT_REPLY_TOTAL, { type: this.#type, commentId: id }, (total) =>
      Comment.create({ id, reply: readNumber(total) }),
    );
    return this.comments.one(count);
  }

  /** False when it couldn't be had: the text is still to be sent. `onDone` as in `write.ts`. */
  async comment(topicId: string, body: string, onDone: () => void): Promise<boolean> {
    const url = `${ServiceUrl.DO_COMMENT}?type=${this.#type}`;
    const known = () => [...this.comments].filter((each) => each.topicId === topicId);
    const ifLost = amongNewest(body, known, () => this.loadComments(topicId, ''));
    const sentAt = performance.now();
    const posted = await this.comments.one(
      ask.post(url, { topicId, body }, belonging(Comment, { topicId }).fromJson, { ifLost, onDone }),
    );
    if (posted.ok) HotEventBusUtils.fire(new OnRefreshCommentEvent(this.#type, sentAt, posted.value));
    else ToastUtil.show(posted.message);
    return posted.ok;
  }

  /** `to` is the reply that is answered; without one it is the comment itself. */
  async reply(
    comment: Comment,
    body: string,
    to: ReplyList | undefined,
    onDone: () => void,
  ): Promise<boolean> {
    const url = `${ServiceUrl.DO_COMMENT_REPLY}?type=${this.#type}`;
    const fields = { commentId: comment.id, body, atUserId: to?.userId ?? null, atReplyId: to?.id ?? null };
    const known = () => [
      ...[...this.replies].filter(({ commentId }) => commentId === comment.id),
      ...comment.replyList,
    ];
    const ifLost = amongNewest(body, known, () => this.loadReplies(comment.id, ''));
    const { fromJson } = belonging(ReplyList, { commentId: comment.id });
    const sentAt = performance.now();
    const posted = await this.replies.one(ask.post(url, fields, fromJson, { ifLost, onDone }));
    if (posted.ok) this.#takeReply(comment, posted.value, sentAt);
    else ToastUtil.show(posted.message);
    return posted.ok;
  }

  #takeReply(comment: Comment, reply: ReplyList, sentAt: number): void {
    const others = comment.replyList.filter(({ id }) => id !== reply.id);
    this.comments.change(comment, {
      reply: comment.reply + 1,
      replyList: [reply, ...others].slice(0, PREVIEWED),
    });
    // Others have replied too, and a list that was fetched meanwhile may have counted this one.
    void this.countReplies(comment.id);
    HotEventBusUtils.fire(new OnRefreshCommentEvent(this.#type, sentAt, comment, reply));
  }
}

/** What they are said to stands in the request; the answer needn't repeat it. */
function belonging<T extends object>(record: Reader<T>, to: Partial<T>): Reader<T> {
  return { fromJson: (json) => Object.assign(record.fromJson(json), to) };
}

/** The backend has no way to ask for a single one: the list is gone through, newest first. */
async function among<T extends { id: string }>(
  load: (after: string) => Promise<Answer<T[]>>,
  id: string,
): Promise<Answer<T>> {
  for (let after = ''; ;) {
    const page = await load(after);
    if (!page.ok) return page;
    const found = page.value.find((remark) => remark.id === id);
    if (found) return { ok: true, value: found };
    const last = page.value.at(-1)?.id;
    // Some backends repeat their last page.
    if (!last || last === after || (page.rowsSent ?? 0) < PAGE_SIZE) return { ok: false, message: '' };
    after = last;
  }
}

/** What the comment itself shows of its replies. */
function preview(id: string, newest: Answer<ReplyList[]>): Answer<Comment> {
  if (!newest.ok) return newest;
  return { ok: true, value: Comment.create({ id, replyList: newest.value.slice(0, PREVIEWED) }) };
}

interface Remark {
  id: string;
  userId: string;
  body: string;
}

/** After a lost answer: what the user has said since then stands in front of all that the app knew before. */
function amongNewest<T extends Remark>(
  body: string,
  known: () => readonly { id: string }[],
  loadNewest: () => Promise<Answer<T[]>>,
): Truth<T> {
  const author = signedIn.id;
  return {
    async before() {
      const there = known();
      const before = there.length > 0 ? { ok: true as const, value: there } : await loadNewest();
      return before.ok ? { ok: true, value: before.value.map(({ id }) => id) } : before;
    },
    async find(before) {
      const newest = await loadNewest();
      if (!newest.ok) return newest;
      // Behind a known one stand older ones, in which the user may have said the same.
      const end = newest.value.findIndex(({ id }) => before.includes(id));
      const fresh = end < 0 ? newest.value : newest.value.slice(0, end);
      return { ok: true, value: fresh.find((remark) => remark.userId === author && remark.body === body) };
    },
  };
}

export const talks: Record<TopicType, Talk> = { news: new Talk('news'), story: new Talk('story') };
