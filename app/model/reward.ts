// What users gave and paid.
import { int, record, text, truth, type RecordOf } from './codec';

/** An entry of the gift history or of the recharge history. `rechargePrice` is in fen. */
export const Reward = record('Reward', {
  id: text,
  type: int,
  roomId: text,
  userId: text,
  giftId: int,
  giftName: text,
  giftGold: int,
  giftCount: int,
  anchor: text,
  room: text,
  remark: text,
  createTime: int,
  tradeNo: text,
  tradeType: text,
  rechargeId: int,
  rechargeName: text,
  rechargePrice: int,
  rechargeHour: int,
  rechargeGold: int,
  rechargeGiveHour: int,
  rechargeGiveGold: int,
  state: truth,
  updateTime: int,
  giftSilver: int,
});
export type Reward = RecordOf<typeof Reward>;

/** A row of a room's gift ranking. */
export const RewardRank = record('RewardRank', {
  userId: text,
  username: text,
  userFace: text,
  userSex: int,
  userLevel: int,
  gold: int,
});
export type RewardRank = RecordOf<typeof RewardRank>;
