// One line of a room's chat. What its drawing needs is worked out once.
import { type RoomMessage, RoomMessageGift } from '../../../model/room_message';

export const LineKind = {
  WELCOME: 0,
  CHAT: 1,
  GIFT: 2,
  /** Stands where the room's notice is shown. */
  NOTICE: 5,
  OWN_MUTE: 6,
  ROOM_MUTE: 7,
  FOLLOW: 8,
  ANCHOR_BAN: 9,
} as const;

let serial = 0;

export class ChatLine {
  /** Null for other kinds, and for a gift that can't be read. */
  readonly gift: RoomMessageGift | null;

  constructor(
    readonly message: RoomMessage,
    /** Rises from line to line. */
    readonly id = ++serial,
  ) {
    this.gift = message.type === LineKind.GIFT ? readGift(message.content ?? '') : null;
  }
}

function readGift(content: string): RoomMessageGift | null {
  try {
    return RoomMessageGift.fromText(content);
  } catch {
    return null;
  }
}
