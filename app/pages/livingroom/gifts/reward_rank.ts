// Who has given a room's anchor most.
import { type Answer, ask, rowsOf } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { RewardRank } from '../../../model/reward';

export function loadRewardRank(roomId: string): Promise<Answer<RewardRank[]>> {
  return ask.get(ServiceUrl.GET_ROOM_RANK_REWARD, { roomId }, rowsOf(RewardRank));
}

export function giverOf({ username, userFace: face, userLevel: userGrade }: RewardRank) {
  return { username, face, userGrade };
}
