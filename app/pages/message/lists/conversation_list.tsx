// The conversations, under what stands above them.
import { reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useRef } from 'react';
import { Virtualizer } from 'virtua';
import { isAppHidden } from '../../../platform/app_visibility';
import { usePage } from '../../../routers/page_context';
import { EmptyWidget } from '../../../widget/lists/empty_widget';
import { LoadingWidget } from '../../../widget/lists/loading_widget';
import { SteadyScroll } from '../../../widget/lists/steady_scroll';
import { useInView } from '../../../widget/lists/use_in_view';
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

export const ConversationList = observer(function ConversationList(props: Props) {
  const { friends } = props.messenger;
  const place = useRef<HTMLDivElement>(null);
  const isInView = useInView(place);
  const page = usePage();
  useEffect(() => {
    const isSeen = () => isInView() && !page.isCovered && !isAppHidden();
    return reaction(isSeen, (isSeenNow) => isSeenNow && friends.refresh(), { fireImmediately: true });
  }, [friends, isInView, page]);
  return (
    <div ref={place} className="h-full">
      <Rows {...props} />
    </div>
  );
});

const Rows = observer(function Rows({ messenger, above = [], isInRoom }: Props) {
  const { conversations, groups, friends } = messenger;
  const rows = conversations.conversations;
  if (!conversations.isLoaded) return <LoadingWidget />;
  if (rows.length + above.length === 0) {
    return <EmptyWidget image="video_message/blank_message" text="您还没有消息哦~" />;
  }
  return (
    <SteadyScroll className="no-scrollbar h-full">
      <Virtualizer>
        {above}
        {rows.map((conversation) => (
          <ConversationRow
            key={nameOf(conversation.key)}
            conversation={conversation}
            group={conversation.key.isGroup ? groups.find(conversation.key.id) : undefined}
            isGroupKnown={groups.isComplete}
            friend={conversation.key.isGroup ? undefined : friends.find(conversation.key.id)}
            conversations={conversations}
            isInRoom={isInRoom}
          />
        ))}
      </Virtualizer>
    </SteadyScroll>
  );
});
