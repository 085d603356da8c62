// An anchor's application, programmes and finished broadcasts.
import { int, record, text, type RecordOf } from './codec';

/** Figures of a finished broadcast. */
export const LiveRecord = record('LiveRecord', {
  id: text,
  roomId: text,
  uv: int,
  comment: int,
  follow: int,
  remind: int,
  giftCount: int,
  giftGold: int,
  startTime: int,
  endTime: int,
  liveTime: int,
  avgTime: int,
  payTotal: int,
});
export type LiveRecord = RecordOf<typeof LiveRecord>;

/** A scheduled programme of a room. */
export const Programme = record('Programme', {
  id: text,
  roomId: text,
  title: text,
  cover: text,
  startTime: int,
  addTime: int,
});
export type Programme = RecordOf<typeof Programme>;

/** An application to become an anchor; `state` 1 is approved. */
export const ApplyInfo = record('ApplyInfo', {
  id: text,
  roomTypeId: int,
  realname: text,
  idcard: text,
  cardFront: text,
  cardBack: text,
  cardHand: text,
  state: int,
  reason: text,
  createTime: int,
  updateTime: int,
});
export type ApplyInfo = RecordOf<typeof ApplyInfo>;
