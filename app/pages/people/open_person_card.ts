// Opens the card of a user whom a list or a chat shows; nameless ones have none.
import { RoomUserInfo } from '../../model/user_info';
import { showLightSheet } from '../../routers/page_stack';
import { PersonPageWidget } from './pages';

/** `ban`: the viewer may mute in the own room. */
export function openPersonCard(userid: string | null, ban = false): void {
  if (userid) showLightSheet(PersonPageWidget, { roomUserInfo: RoomUserInfo.create({ userid }), ban });
}
