// Which matches the viewer follows: the hearts in the lists.
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { type GameModel, ballTypeOf, matchOf } from '../../model/game_model';
import { Mark } from '../../utils/mark';
import { ToastUtil } from '../../utils/toast_util';
import { matches } from './matches';

export const followedMatches = new Mark<GameModel>({
  id: (game) => `${ballTypeOf(game)} ${matchOf(game)?.id}`,
  isOn: (game) => matchOf(game)?.collect ?? null,
  async send(game) {
    const match = { type: ballTypeOf(game), matchId: matchOf(game)?.id };
    const answer = await ask.put(ServiceUrl.PUT_GAME_BOOK, match, String, { ifLost: 'tell' });
    if (!answer.ok) return answer;
    if (answer.value !== '1' && answer.value !== '-1') return { ok: false, message: '关注失败' };
    return { ok: true, value: answer.value === '1' };
  },
  take(game, isFollowed) {
    const match = matchOf(game);
    if (match) matches.change(match, { collect: isFollowed });
    ToastUtil.show(isFollowed ? '关注成功' : '取消关注成功');
  },
});
