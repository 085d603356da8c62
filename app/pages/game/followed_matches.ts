// Which matches the viewer follows: the hearts in the lists.
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { GameModel, ballTypeOf, matchOf } from '../../model/game_model';
import { Mark, standsAs } from '../../utils/mark';
import { ToastUtil } from '../../utils/toast_util';
import { matches } from './matches';

export const followedMatches = new Mark<GameModel>({
  id: (game) => `${ballTypeOf(game)} ${matchOf(game)?.id}`,
  // Where the backend tells guests nothing of it, the record still has what held for who has signed out.
  isOn: (game) => signedIn.id !== '' && (matchOf(game)?.collect ?? null),
  async send(game, on) {
    const type = ballTypeOf(game);
    const matchId = matchOf(game)?.id;
    const read = async () => {
      const own = await ask.get(ServiceUrl.PUT_GAME_BOOK, { ballType: type }, rowsOf(GameModel));
      return own.ok
        ? { ok: true as const, value: own.value.some((each) => matchOf(each)?.id === matchId) }
        : own;
    };
    const readAnswer = (answer: unknown) => (answer === '1' || answer === '-1' ? answer === '1' : null);
    const answer = await ask.put(ServiceUrl.PUT_GAME_BOOK, { type, matchId }, readAnswer, {
      ifLost: standsAs(on, read),
    });
    if (!answer.ok) return answer;
    return answer.value === null ? { ok: false, message: '关注失败' } : { ok: true, value: answer.value };
  },
  take(game, isFollowed) {
    const match = matchOf(game);
    if (match) matches.change(match, { collect: isFollowed });
    ToastUtil.show(isFollowed ? '关注成功' : '取消关注成功');
  },
});
