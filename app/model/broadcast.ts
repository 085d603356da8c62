// An anchor's application, programmes and finished broadcasts.
import { always, int, readSettings, record, text, type RecordOf } from './codec';

/** Figures of a finished broadcast. */
export const LiveRecord = record('LiveRecord', {
  id: always(text),
  roomId: always(text),
  uv: always(int),
  comment: always(int),
  follow: always(int),
  remind: always(int),
  giftCount: always(int),
  giftGold: always(int),
  startTime: always(int),
  endTime: always(int),
  liveTime: always(int),
  avgTime: always(int),
  payTotal: always(int),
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
  id: always(text),
  roomTypeId: always(int),
  realname: always(text),
  idcard: always(text),
  cardFront: always(text),
  cardBack: always(text),
  cardHand: always(text),
  state: always(int),
  reason: always(text),
  createTime: always(int),
  updateTime: always(int),
});
export type ApplyInfo = RecordOf<typeof ApplyInfo>;

/** Null for who hasn't applied yet: that answer is empty, in one of several forms. */
export function readApplyInfo(answer: unknown): ApplyInfo | null {
  const application = readSettings(answer);
  return application && Object.keys(application).length > 0 ? ApplyInfo.fromJson(application) : null;
}
