import { beforeEach, expect, test, vi } from 'vitest';
import { DioManager, type Outcome } from '../../http/dio_manager';
import { UserInfo } from '../../model/user_info';
import { SpUtil } from '../../platform/sp_util';
import { toasts } from '../../utils/toast_util';
import { followedMatches } from './followed_matches';
import { signedIn } from '../../http/signed_in';

const answers: ((outcome: Outcome) => void)[] = [];
const put = vi.spyOn(DioManager.prototype, 'put').mockImplementation(() => ({
  settled: new Promise((resolve) => answers.push(resolve)),
}));
const answer = async (text: string) => {
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  answers.pop()!({ ok: true, text });
};

beforeEach(async () => {
  await SpUtil.getInstance();
  signedIn.save(UserInfo.create({ id: '7' }));
  put.mockClear();
});

test('two quick taps follow and leave again, one after the other', async () => {
  const match = { rowType: 2, matchId: 5, collect: false };
  const taps = Promise.all([followedMatches.toggle(match), followedMatches.toggle(match)]);
  await answer('"1"');
  await vi.waitFor(() => expect(put).toHaveBeenCalledTimes(2));
  expect(followedMatches.isFollowed(match)).toBe(true);
  await answer('"-1"');
  await taps;
  expect(followedMatches.isFollowed(match)).toBe(false);
  expect(followedMatches.isWaiting(match)).toBe(false);
  expect(put.mock.calls[0]![1]).toEqual({ type: 2, matchId: 5 });
});

test('every list shows the new state, until one that was asked for later says otherwise', async () => {
  const match = { rowType: 1, matchId: 6, collect: false };
  const before = Date.now() - 1;
  const tap = followedMatches.toggle(match);
  await answer('"1"');
  await tap;
  followedMatches.learn([match], before);
  expect(followedMatches.isFollowed({ ...match })).toBe(true);
  followedMatches.learn([match], Date.now() + 1);
  expect(followedMatches.isFollowed(match)).toBe(false);
});

test('an answer that says neither changes nothing', async () => {
  const match = { rowType: 1, matchId: 8, collect: true };
  const tap = followedMatches.toggle(match);
  await answer('"0"');
  await tap;
  expect(followedMatches.isFollowed(match)).toBe(true);
  expect(toasts.message).toBe('关注失败');
});
