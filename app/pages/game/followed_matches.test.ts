// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';
import { DioManager, type Outcome } from '../../http/dio_manager';
import { signedIn } from '../../http/signed_in';
import { Football, GameModel } from '../../model/game_model';
import { UserInfo } from '../../model/user_info';
import { SpUtil } from '../../platform/sp_util';
import { toasts } from '../../utils/toast_util';
import { followedMatches } from './followed_matches';
import { matches } from './matches';

let answer: string;
const put = vi
  .spyOn(DioManager.prototype, 'put')
  .mockImplementation(() => ({ settled: Promise.resolve<Outcome>({ ok: true, text: answer }) }));

beforeEach(async () => {
  await SpUtil.getInstance();
  signedIn.save(UserInfo.create({ id: '7' }));
});

test.each([
  ['"1"', true, '关注成功'],
  ['"-1"', false, '取消关注成功'],
  ['"0"', true, '关注失败'],
])('the answer %s makes it %s in every list', async (text, isFollowed, said) => {
  answer = text;
  const football = matches.take(Football.create({ id: 5, collect: text !== '"1"' }));
  await followedMatches.tap(
    GameModel.create({ football: Football.create({ id: 5, collect: text !== '"1"' }) }),
  );
  expect(football.collect).toBe(isFollowed);
  expect(toasts.message).toBe(said);
  expect(put.mock.lastCall![1]).toEqual({ type: 2, matchId: 5 });
});
