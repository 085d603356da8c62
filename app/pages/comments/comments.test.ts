// @vitest-environment jsdom
// Comments and replies as several open lists see them, with a backend that answers by hand.
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Comment, ReplyList } from '../../model/comment';
import { News } from '../../model/news';
import { articles } from '../news/articles';
import { signedIn } from '../../http/signed_in';
import { UNCONFIRMED, send } from '../../platform/transport';
import { LoginPage } from '../../routers/pages';
import {
  asked,
  backendAnswers,
  later,
  openPages,
  signInAnn,
  startPhone,
  told,
  wait,
} from '../phone_for_test';
import { talks } from './talk';
import { commentsOn, repliesTo } from './thread';
import { articleTopic } from './topic';
import { writeComment, writeReply } from './writing';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

const remark = (id: number) => ({
  id: String(id),
  userId: 'bob',
  username: '阿宝',
  body: `第${id}条`,
  addTime: 0,
});
const comment = (id: number, more: object = {}) => ({
  ...remark(id),
  topicId: '7',
  reply: 0,
  good: 3,
  ...more,
});
const lastAsked = (request: string) => asked.findLast((each) => each.request.startsWith(request));
const ids = (rows: readonly { id: string }[]) => rows.map(({ id }) => Number(id));

let article: News;
const threads: { dispose: () => void }[] = [];
function opened<T extends { initState: () => void; dispose: () => void }>(thread: T): T {
  threads.push(thread);
  thread.initState();
  return thread;
}

beforeEach(async () => {
  await startPhone();
  signInAnn();
  article = articles.take(News.create({ id: '7', comment: 2 }));
});
afterEach(() => {
  for (const thread of threads.splice(0)) thread.dispose();
  vi.useRealTimers();
});

test('pages go on behind the last comment, and one written meanwhile is on top of every list, once', async () => {
  const page = Array.from({ length: 20 }, (_, i) => comment(100 - i));
  const first = 'GET comment/list?type=news&topicId=7&num=20&page=1&commentId=';
  backendAnswers({
    [first]: [200, page],
    [`${first}81`]: [200, [comment(81), comment(80)]],
    'GET comment/total?type=news&topicId=7': '22',
    // What it is on stands in the request.
    'POST comment?type=news': comment(101, { userId: 'ann', topicId: undefined }),
  });
  const [list, other] = [
    opened(commentsOn(articleTopic(article))),
    opened(commentsOn(articleTopic(article))),
  ];
  await wait();
  expect([list.remarks.hasMore, article.comment]).toEqual([true, 22]);
  const more = list.remarks.loadMore();
  const writing = writeComment(articleTopic(article));
  writing.type('我来了');
  await Promise.all([writing.send(), more, wait()]);
  expect(ids(list.remarks.rows)).toEqual([101, ...ids(page), 80]);
  expect(ids(other.remarks.rows)).toEqual([101, ...ids(page)]);
  expect([list.remarks.hasMore, list.added, writing.text]).toEqual([false, 1, '']);
});

test('a comment that is answered late leaves alone who reads or writes on by then', async () => {
  const thread = opened(commentsOn(articleTopic(article)));
  const writing = writeComment(articleTopic(article));
  const post = async (id: number, meanwhile: () => void) => {
    backendAnswers({ 'POST comment?type=news': later(comment(id)) });
    writing.type('先这样');
    const isLeft = writing.send();
    await wait(100);
    meanwhile();
    await wait();
    return [await isLeft, writing.text, thread.added];
  };
  thread.readOn();
  await wait(1);
  expect(await post(31, () => {})).toEqual([true, '', 1]);
  expect(await post(32, thread.readOn)).toEqual([true, '', 1]);
  expect(await post(33, () => writing.type('先这样吧'))).toEqual([false, '先这样吧', 2]);
  expect(ids(thread.remarks.rows)).toEqual([33, 32, 31]);
  writing.type('');
});

test('a count that fails says so, but not to who has left', async () => {
  backendAnswers({ 'GET comment/total?type=news&topicId=7': [400, { message: '服务器忙' }] });
  opened(commentsOn(articleTopic(article)));
  opened(commentsOn(articleTopic(article))).dispose();
  await wait();
  expect([told(), article.comment]).toEqual([['服务器忙'], 2]);
});

test('what is typed stays until it is posted, and is posted once', async () => {
  backendAnswers({ 'POST comment?type=news': [400, { message: '服务器忙' }] });
  const writing = writeComment(articleTopic(article));
  writing.type('  ');
  await writing.send();
  expect(asked).toEqual([]);
  writing.type('好球 ');
  await writing.send();
  expect([writing.text, told()]).toEqual(['好球 ', ['服务器忙']]);
  backendAnswers({ 'POST comment?type=news': comment(5) });
  const again = writeComment(articleTopic(article));
  expect(again.text).toBe('好球 ');
  await Promise.all([writing.send(), again.send(), wait()]);
  expect(asked.filter(({ request }) => request.startsWith('POST'))).toHaveLength(2);
  expect([again.text, article.comment]).toEqual(['', 3]);
});

test.each([
  ['phone', null, 50],
  ['host', [502, ''], 60],
])('what has arrived although the %s lost its answer is not posted again', async (_who, lost, id) => {
  const post = 'POST comment?type=news';
  const list = 'GET comment/list?type=news&topicId=7&num=20&page=1&commentId=';
  const [older, arrived] = [id, id + 1].map((each) => comment(each, { userId: 'ann', body: '进了！' }));
  const shown = talks.news.comments.take(Comment.fromJson(older));
  backendAnswers({ 'GET comment/total?type=news&topicId=7': '1' });
  const thread = opened(commentsOn(articleTopic(article)));
  const writing = writeComment(articleTopic(article));
  writing.type('进了！');
  backendAnswers({ [post]: lost, [list]: null });
  await Promise.all([writing.send(), wait(15_000)]);
  expect([writing.text, told().length]).toEqual(['进了！', 1]);
  backendAnswers({ [post]: comment(id + 2), [list]: [200, [arrived, older]] });
  await Promise.all([writing.send(), wait()]);
  expect(asked.filter(({ request }) => request === post)).toHaveLength(1);
  expect([writing.text, ids(thread.remarks.rows)]).toEqual(['', [Number(arrived.id)]]);
  // The same words once more are meant.
  writing.type(shown.body);
  await Promise.all([writing.send(), wait()]);
  expect(asked.filter(({ request }) => request === post)).toHaveLength(2);
});

test('comments that nobody can read keep no other from being written', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const post = 'POST comment?type=news';
  backendAnswers({ 'GET comment/list': [{ id: 80 }], [post]: comment(81) });
  // None of this article is known.
  const writing = writeComment(articleTopic(articles.take(News.create({ id: '8' }))));
  writing.type('好球');
  await Promise.all([writing.send(), wait()]);
  expect([writing.text, told()]).toEqual(['', []]);
});

test('words that the user said long ago are said again, also after a failure', async () => {
  const reply = (id: number) => ({ ...remark(id), commentId: '9', userId: 'ann', body: '好' });
  const replyList = [remark(13), remark(12), remark(11)];
  const own = talks.news.comments.take(Comment.fromJson(comment(9, { reply: 4, replyList })));
  const writing = writeReply(own, 'news');
  writing.type('好');
  const list = 'GET commentReply/list?type=news&commentId=9&num=20&page=1&replyId=';
  const answers = { [list]: [200, [...replyList, reply(10)]] };
  backendAnswers({ ...answers, 'POST commentReply?type=news': [502, ''] });
  const [isPosted] = await Promise.all([writing.send(), wait(15_000)]);
  expect([isPosted, writing.text]).toEqual([false, '好']);
  backendAnswers({ ...answers, 'POST commentReply?type=news': reply(14) });
  expect((await Promise.all([writing.send(), wait(15_000)]))[0]).toBe(true);
  expect(ids(own.replyList)).toEqual([14, 13, 12]);
});

test('what the backend took as the app was closed is not said again by the next run of the app', async () => {
  backendAnswers({ 'POST comment?type=news': new Promise(() => {}) });
  writeComment(articleTopic(article)).type('重启');
  void writeComment(articleTopic(article)).send();
  await wait();
  const backend = vi.mocked(send).getMockImplementation()!;
  vi.resetModules();
  vi.mocked((await import('../../platform/transport')).send).mockImplementation(backend);
  const { SpUtil } = await import('../../platform/sp_util');
  await SpUtil.getInstance();
  (await import('../../http/signed_in')).signedIn.reload();
  backendAnswers({ 'GET comment/list': [200, [comment(70, { userId: 'ann', body: '重启' })]] });
  const { writeComment: write } = await import('./writing');
  const again = write(articleTopic(article));
  expect([again.text, await again.send(), again.text]).toEqual(['重启', true, '']);
  expect(asked.filter(({ request }) => request.startsWith('POST'))).toHaveLength(1);
});

test('what is posted is no draft any more, although its writer has signed out', async () => {
  backendAnswers({ 'POST comment?type=news': comment(5) });
  const writing = writeComment(articleTopic(article));
  writing.type('走前说的');
  const posted = writing.send();
  await vi.waitFor(() => expect(lastAsked('POST comment')).toBeDefined());
  signedIn.forget();
  await posted;
  signInAnn();
  expect(writing.text).toBe('');
});

test('who has to sign in first finds the text again', async () => {
  localStorage.clear();
  await startPhone();
  const writing = writeComment(articleTopic(article));
  writing.type('先写再登录');
  await writing.send();
  expect(openPages()).toEqual([LoginPage]);
  signInAnn();
  expect(writing.text).toBe('先写再登录');
  writing.type('');
  expect(writing.text).toBe('');
});

test('what was typed before signing in is newer than what its user left there, and nobody else’s', () => {
  const writing = writeComment(articleTopic(article));
  writing.type('昨天没说完');
  signedIn.forget();
  writing.type('先写再登录');
  const seen = ['ann', 'ben', 'ann'].map((id) => {
    signInAnn({ id });
    return writing.text;
  });
  expect(seen).toEqual(['先写再登录', '', '先写再登录']);
  writing.type('');
});

test('a reply is under its comment and on its page, and counted once', async () => {
  const talk = talks.story;
  const own = talk.comments.take(
    Comment.fromJson(comment(9, { reply: 3, replyList: [remark(1), remark(2), remark(3)] })),
  );
  const reply = { ...remark(4), commentId: '9' };
  backendAnswers({
    'GET commentReply/total?type=story&commentId=9': 3,
    'GET commentReply/list?type=story&commentId=9&num=20&page=1&replyId=': [
      200,
      [remark(3), remark(2), remark(1)],
    ],
    'POST commentReply?type=story': reply,
  });
  const replies = opened(repliesTo(own, 'story'));
  await wait();
  expect(ids(own.replyList)).toEqual([3, 2, 1]);
  backendAnswers({
    'GET commentReply/total?type=story&commentId=9': '6',
    'POST commentReply?type=story': reply,
  });
  const writing = writeReply(own, 'story', ReplyList.create({ id: '2', userId: 'bob' }));
  writing.type('同意');
  await Promise.all([writing.send(), wait()]);
  expect(lastAsked('POST')?.body).toEqual({ commentId: '9', body: '同意', atUserId: 'bob', atReplyId: '2' });
  expect([ids(own.replyList), own.reply, ids(replies.remarks.rows)]).toEqual([[4, 3, 2], 6, [4, 3, 2, 1]]);
  const toComment = writeReply(own, 'story');
  toComment.type('再说一句');
  await Promise.all([toComment.send(), wait()]);
  expect(lastAsked('POST')?.body).toMatchObject({ atUserId: null, atReplyId: null });
});

test('a like counts once the backend has it, and can be taken back whatever that answers', async () => {
  const own = talks.news.comments.take(Comment.fromJson(comment(8)));
  const like = 'PUT comment/good?type=news';
  backendAnswers({ [like]: [400, { message: '稍后再试' }] });
  await talks.news.commentLikes.tap(own);
  expect([own.good, own.isGood, told()]).toEqual([3, false, ['稍后再试']]);
  backendAnswers({ [like]: '1' });
  await talks.news.commentLikes.tap(own);
  expect([own.good, own.isGood]).toEqual([4, true]);
  await talks.news.commentLikes.tap(own);
  expect([own.good, own.isGood]).toEqual([3, false]);
});

test('a lost like is looked up in a list that always begins anew, and the search ends', async () => {
  vi.useFakeTimers();
  const own = talks.news.comments.take(Comment.fromJson(comment(8)));
  backendAnswers({
    'PUT comment/good?type=news': null,
    'GET comment/list': [200, Array.from({ length: 20 }, (_, i) => comment(100 - i))],
  });
  const tap = talks.news.commentLikes.tap(own);
  await vi.advanceTimersByTimeAsync(60_000);
  await tap;
  expect([own.good, told()]).toEqual([3, [UNCONFIRMED]]);
});
