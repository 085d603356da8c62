// The conversations, under what stands above them.
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { VList } from 'virtua';
import { EmptyWidget } from '../../../widget/lists/empty_widget';
import { LoadingWidget } from '../../../widget/lists/loading_widget';
import { ConversationRow } from './conversation_row';
import { nameOf } from '../engine/message_types';
import type { Messenger } from '../messenger';

interface Props {
  messenger: Messenger;
  /** Rows of their own kind. */
  above?: readonly ReactNode[];
  /** Over a live room chats open as sheets. */
  isInRoom?: boolean;
}

export const ConversationList = observer(function ConversationList({
  messenger,
  above = [],
  isInRoom,
}: Props) {
  const { conversations, groups } = messenger;
  const rows = conversations.conversations;
  if (!conversations.isLoaded) return <LoadingWidget />;
  if (rows.length + above.length === 0) {
    return <EmptyWidget image="video_message/blank_message" text="您还没有消息哦~" />;
  }
  return (
    <VList className="no-scrollbar h-full overscroll-contain">
      {above}
      {rows.map((conversation) => (
        <ConversationRow
          key={nameOf(conversation.key)}
          conversation={conversation}
          group={conversation.key.isGroup ? groups.find(conversation.key.id) : undefined}
          isGroupKnown={groups.isComplete}
          conversations={conversations}
          isInRoom={isInRoom}
        />
      ))}
    </VList>
  );
});
