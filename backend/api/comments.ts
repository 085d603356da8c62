// Comments under videos and articles, and the replies to them.
import { unixNow, Refusal, type Api, type Call } from '../api';
import type { Member } from '../world/members';
import type { Remark } from '../world/comments';
import { find, toggle } from './marks';

/**
 * Answers requests about comments and replies on articles and short videos: counting, listing,
 * writing and liking them. Every route resolves the request's type through kindOf, directly or by
 * way of commentOf, to choose the conversation store it works on. Writing passes the checks of
 * topic, blacklist and text before the store changes, and credits the author's task afterwards.
 * Missing remarks end in a Refusal from there, and lists are cut by after, which continues behind
 * a named row.
 */
const LONGEST = 500;

export function commentRoutes(api: Api) {
  const { world } = api;

  // The topic is looked up only when a route calls topic(), so counting and listing don't depend
  // on the article or video still being found.
  function kindOf({ fields }: Call) {
    const type = fields.text('type');
    if (type !== 'news' && type !== 'story') throw new Refusal('参数错误！');
    return {
      conversations: world.conversations[type],
      topic: (id: string) =>
        find<{ id: string; userId: string }>(world[type === 'news' ? 'articles' : 'stories'], id),
    };
  }

  function commentOf(call: Call, field = 'commentId') {
    return there(kindOf(call).conversations.comment(call.fields.text(field)));
  }

  /** Some backends don't repeat what it was said to. */
  function briefly(remark: unknown) {
    if (!api.switches.liberties.has('writes')) return remark;
    // Works on a copy, so the answer object passed in keeps its ids; keys set to undefined drop
    // out when the copy is written as JSON.
    return Object.assign({}, remark, { topicId: undefined, commentId: undefined });
  }

  /** Whoever is blocked may not speak where the other one is at home. */
  function refuseBlocked(author: Member, ...others: string[]) {
    // An id without a member counts as not blocking, because the optional chain yields undefined.
    const blocks = others.some((id) => world.members.find(id)?.blacklist.has(author.id));
    if (blocks) throw new Refusal('对方已将你加入黑名单');
  }

  api.get('comment/total', (call) =>
    String(kindOf(call).conversations.about(call.fields.text('topicId')).length),
  );

  api.get('comment/list', (call) => {
    const all = kindOf(call).conversations.about(call.fields.text('topicId'));
    return after(all, call, 'commentId').map((comment) => call.answers.comment(comment));
  });

  api.post('comment', (call) => {
    const author = call.member();
    const { conversations, topic } = kindOf(call);
    const { id, userId } = topic(call.fields.text('topicId'));
    refuseBlocked(author, userId);
    // said(call) is evaluated before say runs, so a blank or overlong text is refused with nothing
    // stored and no task credited.
    const comment = conversations.say(id, author.id, said(call), unixNow());
    api.world.tasks.did(author, 'comment');
    return briefly(call.answers.comment(comment));
  });

  // Nobody reads what likes are answered with.
  api.put('comment/good', (call) => void toggle(commentOf(call, 'selectId').likes, call));

  api.get('commentReply/total', (call) => String(commentOf(call).replies.length));

  api.get('commentReply/list', (call) => {
    const comment = commentOf(call);
    return after(comment.replies, call, 'replyId').map((reply) => call.answers.reply(reply, comment));
  });

  api.post('commentReply', (call) => {
    const author = call.member();
    const { conversations, topic } = kindOf(call);
    const comment = commentOf(call);
    const { fields } = call;
    const at = fields.has('atReplyId') ? there(conversations.reply(fields.text('atReplyId'))) : undefined;
    // Reply ids are looked up across the whole store, so a reply that belongs to another comment
    // has to be refused here.
    if (at && at.commentId !== comment.id) throw new Refusal('参数错误！');
    // The topic's owner is checked in either case; the second person is the author of the reply
    // being answered, or else of the comment itself.
    refuseBlocked(author, topic(comment.topicId).userId, at?.userId ?? comment.userId);
    const reply = conversations.answer(comment, author.id, said(call), unixNow(), at);
    api.world.tasks.did(author, 'comment');
    return briefly(call.answers.reply(reply, comment));
  });

  api.put(
    'commentReply/good',
    (call) => void toggle(there(kindOf(call).conversations.reply(call.fields.text('selectId'))).likes, call),
  );
}

function there<T>(found: T | undefined): T {
  if (!found) throw new Refusal('评论不存在或已删除');
  return found;
}

function said({ fields }: Call): string {
  const body = fields.text('body');
  if (body.trim() === '') throw new Refusal('评论内容不能为空');
  // Counts UTF-16 units of the untrimmed text, so an emoji outside the basic plane takes two; 500
  // pass, 501 don't.
  if (body.length > LONGEST) throw new Refusal('评论内容过长');
  return body;
}

/** The next ones behind the row that the request names last, or from the beginning. */
function after<T extends Remark>(list: readonly T[], { fields }: Call, cursor: string): T[] {
  const last = fields.text(cursor, '');
  // Adding 1 turns findIndex's -1 into 0, which the next line tells apart from a real start. With
  // the cursor at index 19 and num 20, rows 20 to 39 follow.
  const start = last === '' ? 0 : list.findIndex(({ id }) => id === last) + 1;
  if (last !== '' && start === 0) return [];
  return list.slice(start, start + Math.min(Math.max(fields.int('num', 20), 1), 100));
}
