// The chats as others open them: with a partner or in a group, as a page or over a live room.
import type { Group } from '../../../model/group';
import type { PrivateMessage } from '../../../model/private_message';
import { ChatView } from './chat_view';

interface PartnerProps {
  /** The partner: `userId`, `nickname` and `face`. */
  privateMessage: PrivateMessage;
}

interface GroupProps {
  group: Group;
  isNew: boolean;
}

export function ChatRoomPage({ privateMessage }: PartnerProps) {
  return <ChatView chat={{ partner: privateMessage }} />;
}

export function ChatRoomGroupPage({ group, isNew }: GroupProps) {
  return <ChatView chat={{ group }} isNew={isNew} />;
}

export function PrivatemessageChatroomWidget({ privateMessage }: PartnerProps) {
  return <ChatView chat={{ partner: privateMessage }} isSheet />;
}

export function PrivatemessageGroupChatroomWidget({ group }: GroupProps) {
  return <ChatView chat={{ group }} isSheet />;
}
