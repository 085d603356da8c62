// Comments and their replies.
import { always, int, listOf, record, text, truth, type RecordOf } from './codec';

export const Comment = record('Comment', {
  id: always(text),
  topicId: always(text),
  userId: always(text),
  body: always(text),
  good: always(int),
  reply: always(int),
  addTime: always(int),
  isGood: always(truth),
  username: always(text),
  userface: always(text),
  replyList: always(listOf(() => ReplyList)),
});
export type Comment = RecordOf<typeof Comment>;

/** One reply to a comment. */
export const ReplyList = record('ReplyList', {
  id: always(text),
  commentId: always(text),
  userId: always(text),
  atUserId: always(text),
  body: always(text),
  good: always(int),
  reply: always(int),
  addTime: always(int),
  isGood: always(truth),
  username: always(text),
  userface: always(text),
  atUsername: always(text),
  atUserface: always(text),
});
export type ReplyList = RecordOf<typeof ReplyList>;
