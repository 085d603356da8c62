// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';
import { asked, backendAnswers } from '../../http/backend_for_test';
import { signedIn } from '../../http/signed_in';
import { Football, GameModel } from '../../model/game_model';
import { UserInfo } from '../../model/user_info';
import { SpUtil } from '../../platform/sp_util';
import { toasts } from '../../utils/toast_util';
import { followedMatches } from './followed_matches';
import { matches } from './matches';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

beforeEach(async () => {
  await SpUtil.getInstance();
  signedIn.save(UserInfo.create({ id: '7' }));
});

test.each([
  ['1', true, '关注成功'],
  ['-1', false, '取消关注成功'],
  ['0', true, '关注失败'],
])('the answer %s makes it %s in every list', async (answer, isFollowed, said) => {
  backendAnswers({ 'PUT ball/collect': answer });
  const football = matches.take(Football.create({ id: 5, collect: answer !== '1' }));
  await followedMatches.tap(
    GameModel.create({ football: Football.create({ id: 5, collect: answer !== '1' }) }),
  );
  expect(football.collect).toBe(isFollowed);
  expect(toasts.message).toBe(said);
  expect(asked.at(-1)?.body).toEqual({ type: 2, matchId: 5 });
});
