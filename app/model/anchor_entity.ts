// Live rooms.
import { int, record, text, truth, type RecordOf } from './codec';

/** A live room together with its anchor; `id` is the room. */
export const AnchorEntity = record('AnchorEntity', {
  name: text,
  roomTypeId: int,
  rtmp: text,
  flv: text,
  pullHls: text,
  pv: int,
  onLine: int,
  tags: text,
  description: text,
  cover: text,
  notice: text,
  noticeState: truth,
  playState: truth,
  chatState: truth,
  giftState: truth,
  startTime: int,
  endTime: int,
  updateTime: int,
  id: text,
  username: text,
  phone: text,
  face: text,
  sex: int,
  userExp: int,
  anchorExp: int,
  follow: int,
  fans: int,
  intro: text,
  honor: text,
  roomType: text,
  isFollow: truth,
  certName: text,
  goldSend: int,
  goldReceive: int,
  anchorGrade: int,
  isRemind: truth,
  pushUrl: text,
  isBan: truth,
  prophesy: truth,
  layout: int,
  mPushUrl: text,
  ballType: int,
  matchId: int,
});
export type AnchorEntity = RecordOf<typeof AnchorEntity>;

/** Rooms come as a bare list. */
export const AnchorEntityList = { fromJson: AnchorEntity.listFromJson };
