// Lines of the room chat.
import { always, int, record, text, truth, type RecordOf } from './codec';

/** A line of a room's chat (sender in `userid`), or an entry of its mute list (user in `userId`). */
export const RoomMessage = record('RoomMessage', {
  userid: text,
  username: text,
  face: text,
  sex: int,
  content: always(text),
  type: int,
  anchor: int,
  userGrade: int,
  anchorGrade: int,
  time: int,
  isBan: truth,
  id: text,
  roomId: text,
  createTime: int,
  userId: text,
});
export type RoomMessage = RecordOf<typeof RoomMessage>;

/** What the `content` of a gift line holds. */
export const RoomMessageGift = record('RoomMessageGift', {
  id: text,
  type: int,
  roomId: text,
  userId: text,
  giftId: int,
  giftName: text,
  giftGold: int,
  giftCount: int,
  anchor: text,
  createTime: int,
});
export type RoomMessageGift = RecordOf<typeof RoomMessageGift>;

/** Anchors mark their lines with 1, some older senders with 2. */
export function isAnchorLine(message: RoomMessage): boolean {
  return message.anchor === 1 || message.anchor === 2;
}
