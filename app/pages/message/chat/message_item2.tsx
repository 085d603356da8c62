// A message in a chat with a partner.
import { RoomUserInfo } from '../../../model/user_info';
import { showSheet } from '../../../routers/page_stack';
import { PersonPageWidget } from '../../../routers/pages';
import { ROOM_BARRIER } from '../open_conversation';
import { type ItemProps, MessageRow } from './message_row';

export function MessageItem2(props: ItemProps) {
  return <MessageRow {...props} face={props.session.partner?.face ?? null} onFace={openCard} />;
}

function openCard(userid: string): void {
  showSheet(PersonPageWidget, { roomUserInfo: RoomUserInfo.create({ userid }), ban: false }, ROOM_BARRIER);
}
