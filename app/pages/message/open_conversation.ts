// Opens the chat with a partner or a group, as a page or, over a live room, as a sheet.
import type { Group } from '../../model/group';
import { PrivateMessage } from '../../model/private_message';
import { CustomRoute, pageStack, showLightSheet } from '../../routers/page_stack';
import { ChatRoomPage } from '../../routers/pages';
import { ChatRoomGroupPage, PrivatemessageChatroomWidget, PrivatemessageGroupChatroomWidget } from './pages';

type Partner = Pick<PrivateMessage, 'userId' | 'nickname' | 'face'>;

export function openPartnerChat({ userId, nickname, face }: Partner, isInRoom = false): void {
  const privateMessage = PrivateMessage.create({ userId, nickname, face });
  if (isInRoom) showLightSheet(PrivatemessageChatroomWidget, { privateMessage });
  else pageStack.push(CustomRoute(ChatRoomPage, { privateMessage }));
}

export function openGroupChat(group: Group, isInRoom = false): void {
  const props = { group, isNew: false };
  if (isInRoom) showLightSheet(PrivatemessageGroupChatroomWidget, props);
  else pageStack.push(CustomRoute(ChatRoomGroupPage, props));
}
