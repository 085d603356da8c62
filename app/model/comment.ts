// Comments and their replies.
import { int, listOf, record, text, truth, type RecordOf } from './codec';

export const Comment = record('Comment', {
  id: text,
  topicId: text,
  userId: text,
  body: text,
  good: int,
  reply: int,
  addTime: int,
  isGood: truth,
  username: text,
  userface: text,
  replyList: listOf(() => ReplyList),
});
export type Comment = RecordOf<typeof Comment>;

/** One reply to a comment. */
export const ReplyList = record('ReplyList', {
  id: text,
  commentId: text,
  userId: text,
  atUserId: text,
  body: text,
  good: int,
  reply: int,
  addTime: int,
  isGood: truth,
  username: text,
  userface: text,
  atUsername: text,
  atUserface: text,
});
export type ReplyList = RecordOf<typeof ReplyList>;
