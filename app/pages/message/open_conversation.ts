// Opens the chat with a partner or a group, as a page or, over a live room, as a sheet.
import type { Group } from '../../model/group';
import { PrivateMessage } from '../../model/private_message';
import { CustomRoute, pageStack, showSheet } from '../../routers/page_stack';
import {
  ChatRoomGroupPage,
  ChatRoomPage,
  PrivatemessageChatroomWidget,
  PrivatemessageGroupChatroomWidget,
} from '../../routers/pages';

/** Of the barrier under sheets over a live room. */
export const ROOM_BARRIER = 'rgb(0 0 0 / 19%)';

export function openPartnerChat(partner: PrivateMessage, isInRoom = false): void {
  const { userId, nickname, face } = partner;
  const privateMessage = PrivateMessage.create({ userId, nickname, face });
  if (isInRoom) showSheet(PrivatemessageChatroomWidget, { privateMessage }, ROOM_BARRIER);
  else pageStack.push(CustomRoute(ChatRoomPage, { privateMessage }));
}

export function openGroupChat(group: Group, isInRoom = false): void {
  const props = { group, isNew: false };
  if (isInRoom) showSheet(PrivatemessageGroupChatroomWidget, props, ROOM_BARRIER);
  else pageStack.push(CustomRoute(ChatRoomGroupPage, props));
}
