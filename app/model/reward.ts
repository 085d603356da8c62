// What users gave and paid.
import { always, int, record, text, truth, type RecordOf } from './codec';

/** An entry of the gift history or of the recharge history. `rechargePrice` is in fen. */
export const Reward = record('Reward', {
  id: always(text),
  type: always(int),
  roomId: always(text),
  userId: always(text),
  giftId: always(int),
  giftName: always(text),
  giftGold: always(int),
  giftCount: always(int),
  anchor: always(text),
  room: always(text),
  remark: always(text),
  createTime: always(int),
  tradeNo: always(text),
  tradeType: always(text),
  rechargeId: always(int),
  rechargeName: always(text),
  rechargePrice: always(int),
  rechargeHour: always(int),
  rechargeGold: always(int),
  rechargeGiveHour: always(int),
  rechargeGiveGold: always(int),
  state: always(truth),
  updateTime: always(int),
  giftSilver: always(int),
});
export type Reward = RecordOf<typeof Reward>;

/** A row of a room's gift ranking. */
export const RewardRank = record('RewardRank', {
  userId: always(text),
  username: always(text),
  userFace: always(text),
  userSex: always(int),
  userLevel: always(int),
  gold: always(int),
});
export type RewardRank = RecordOf<typeof RewardRank>;
