// The JSON frames of the rooms' chat service, named by `id`.
import type { Json } from '../../app/model/codec';
import { RoomMessageGift } from '../../app/model/room_message';
import { anchorGrade } from '../answers';
import { userGrade, type Member } from '../world/members';
import type { GivenGift } from '../world/orders';

/**
 * Values must be JSON, as a frame is sent as text.
 */
export type Frame = { id: string } & Record<string, Json>;

/** Kinds of the frame "im.receive". */
const LINE = 1;
const GIFT = 2;
const FOLLOWER = 3;
/**
 * The keys are also the events that `RoomChat.happen` takes, so a new event needs its number here
 * first.
 */
export const happenings: Record<string, number> = {
  live: 8,
  end: 9,
  ban: 10,
  unban: 11,
  pause: 12,
  mute: 13,
  unmute: 14,
};

export const line = (uid: string, content: string, isAnchor: boolean): Frame => ({
  id: 'im.receive',
  type: LINE,
  content,
  anchor: isAnchor ? 1 : 0,
  uid,
});

/**
 * The grades are worked out at each call, so a card sent after a gift shows the level that the
 * gift has raised.
 */
export const card = (uid: string, member: Member) => ({
  uid,
  userid: member.id,
  username: member.username,
  face: member.face,
  userGrade: userGrade(member),
  anchorGrade: anchorGrade(member),
});

/**
 * The news is JSON within JSON: `body` is a string that the client parses once more.
 */
export const followerNews = ({ id: userid }: Member): Frame => ({
  id: 'im.receive',
  type: FOLLOWER,
  body: JSON.stringify({ userid }),
});

/**
 * As with followers, the details travel as a string, here in `content`, where a chat line has its
 * text. The `uid` tells clients which connection gave it.
 */
export function giftNews(gift: GivenGift, anchor: string, uid: string): Frame {
  const content = RoomMessageGift.toJson({
    id: gift.id,
    type: 1,
    roomId: gift.roomId,
    userId: gift.memberId,
    giftId: gift.giftId,
    giftName: gift.name,
    giftGold: gift.gold,
    giftCount: gift.count,
    anchor,
    createTime: gift.createdAt,
  });
  return { id: 'im.receive', type: GIFT, content: JSON.stringify(content), anchor: 0, uid };
}
