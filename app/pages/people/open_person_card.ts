// Opens the card of a user whom a list or a chat shows.
import { RoomUserInfo } from '../../model/user_info';
import { showLightSheet } from '../../routers/page_stack';
import { PersonPageWidget } from '../../routers/pages';

export function openPersonCard(userid: string | null): void {
  showLightSheet(PersonPageWidget, { roomUserInfo: RoomUserInfo.create({ userid }), ban: false });
}
