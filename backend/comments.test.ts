/*
 * Checks comments and replies through requests to a test backend, started once for the three
 * tests. Members sign in and write with their own tokens; what comes back is read through the
 * app's models or as plain JSON. The first test compares counts with those it read before writing,
 * while the second needs a topic that has exactly 300 comments at the start.
 */
import { expect, it } from 'vitest';
import { Comment, ReplyList } from '../app/model/comment';
import { startTestBackend } from './client_for_test';

const { ask, signIn } = startTestBackend();
const get = async (path: string, token = '') => (await ask('GET', path, undefined, token)).json;

it.each([
  ['news', 'news', '400001'],
  ['story', 'story', '300001'],
] as const)('two people talk under a %s, and everybody counts the same', async (type, path, topicId) => {
  const [ann, bob] = [await signIn(0), await signIn(1)];
  // Only the comment itself raises this number: two replies follow, yet the total and the topic's
  // own record are both expected to be just one higher.
  const before = (await get(`${path}?id=${topicId}`)).comment;
  const say = (body: string) => ask('POST', `comment?type=${type}`, { topicId, body }, ann.token);
  expect((await say(' \n')).status).toBe(400);
  const comment = Comment.fromJson((await say('好球[足球]')).json);
  expect(comment).toMatchObject({ topicId, userId: ann.user.id, reply: 0, isGood: false });

  // Without `at` a reply addresses nobody: the nulls sent here come back as an empty `atUserId`.
  const answer = async (body: string, token: string, at?: ReplyList) => {
    const fields = {
      commentId: comment.id,
      body,
      atUserId: at?.userId ?? null,
      atReplyId: at?.id ?? null,
    };
    return ReplyList.fromJson((await ask('POST', `commentReply?type=${type}`, fields, token)).json);
  };
  const first = await answer('同意', bob.token);
  const second = await answer('谢谢', ann.token, first);
  expect([first.atUserId, second.atUserId, second.atUsername]).toEqual(['', bob.user.id, bob.user.username]);
  await ask('PUT', `comment/good?type=${type}`, { selectId: comment.id }, bob.token);
  await ask('PUT', `commentReply/good?type=${type}`, { selectId: first.id }, ann.token);

  expect(await get(`comment/total?type=${type}&topicId=${topicId}`)).toBe(String(before + 1));
  expect((await get(`${path}?id=${topicId}`)).comment).toBe(before + 1);
  const [top] = await get(`comment/list?type=${type}&topicId=${topicId}&commentId=`, bob.token);
  expect(top).toMatchObject({ id: comment.id, good: 1, isGood: true, reply: 2 });
  expect(top.replyList.map(({ id }: ReplyList) => id)).toEqual([second.id, first.id]);
  const replies = await get(`commentReply/list?type=${type}&commentId=${comment.id}`, ann.token);
  expect(replies).toMatchObject([{ id: second.id }, { id: first.id, good: 1, isGood: true }]);
});

it('comments that come while one reads move no page', async () => {
  const { token } = await signIn();
  const topicId = '400002';
  const ids: string[] = [];
  let page: Comment[];
  do {
    // The page stays 1, and the last id read tells where to go on. Were pages counted instead, the
    // comment posted in each round could push rows onto the next page and repeat their ids. 300
    // comments fill fifteen pages, so a sixteenth, empty one ends the loop.
    page = await get(`comment/list?type=news&topicId=${topicId}&num=20&page=1&commentId=${ids.at(-1) ?? ''}`);
    ids.push(...page.map(({ id }) => id));
    await ask('POST', 'comment?type=news', { topicId, body: '又来一条' }, token);
  } while (page.length === 20);
  expect([ids.length, new Set(ids).size]).toEqual([300, 300]);
});

it('whoever is blocked is refused', async () => {
  const [ann, bob] = [await signIn(0), await signIn(1)];
  const { json: comment } = await ask(
    'POST',
    'comment?type=news',
    { topicId: '400001', body: '我先说' },
    ann.token,
  );
  await ask('POST', 'blacklist', { selectId: bob.user.id }, ann.token);
  const answer = { commentId: comment.id, body: '我反对', atUserId: null, atReplyId: null };
  // The block also holds for a comment that was written before it.
  expect((await ask('POST', 'commentReply?type=news', answer, bob.token)).status).toBe(400);
});
