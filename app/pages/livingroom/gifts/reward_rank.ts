// Who has given a room's anchor most.
import { type Answer, askList } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { RewardRank } from '../../../model/reward';
import { RoomUserInfo } from '../../../model/user_info';

export function loadRewardRank(roomId: string): Promise<Answer<RewardRank[]>> {
  return askList(ServiceUrl.GET_ROOM_RANK_REWARD, { roomId }, RewardRank);
}

export function giverOf({ userId: userid, username, userFace: face, userLevel: userGrade }: RewardRank) {
  return RoomUserInfo.create({ userid, username, face, userGrade });
}
