// The chat of a room: its lines, and over them the gifts that have just come.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { useEffect, useLayoutEffect, useState } from 'react';
import { VList } from 'virtua';
import type { AnchorEntity } from '../../../model/anchor_entity';
import { type ChatLine, LineKind } from './chat_line';
import { ChatRow } from './chat_row';
import { ChatScroller } from '../../../widget/lists/chat_scroller';
import { GiftPanels } from '../gifts/gift_panels';
import type { TalkingRoom } from './talking_room';

interface Props {
  session: TalkingRoom;
  /** Lines in pills, legible over the picture; the topmost fade out. */
  isOverVideo?: boolean;
}

export const RoomChatList = observer(function RoomChatList({ session, isOverVideo = false }: Props) {
  const { anchorEntity, chat } = session;
  const lines = chat.mListMessages.filter((line) => isShown(line, anchorEntity));
  const [scroller] = useState(() => new ChatScroller());
  const [isScrolled, setScrolled] = useState(false);
  useLayoutEffect(scroller.follow, [scroller, lines.length]);
  useEffect(() => () => scroller.stop(), [scroller]);
  return (
    <div
      className={clsx('relative min-h-0 grow', !isOverVideo && 'bg-paper pb-9 night:bg-midnight')}
      {...scroller.hand}
    >
      <VList
        ref={(list) => {
          scroller.list = list;
        }}
        role="log"
        aria-label="聊天"
        // Lines come faster than a screen reader speaks, or than the Tab key would step through them.
        aria-live="off"
        tabIndex={0}
        // Lines gather over the controls.
        className={clsx('no-scrollbar', isOverVideo && 'flex! flex-col *:mt-auto *:shrink-0')}
        style={isOverVideo ? { ...LOWER_HALF, ...(isScrolled && FADE) } : undefined}
        data={lines}
        bufferSize={60}
        onScroll={(offset) => {
          scroller.scrolled();
          setScrolled(offset > 10);
        }}
        onResize={scroller.follow}
      >
        {(line, index) => (
          <ChatRow
            key={line.id}
            line={line}
            session={session}
            isOverVideo={isOverVideo}
            isFirst={index === 0}
          />
        )}
      </VList>
      <GiftPanels session={session} isOverVideo={isOverVideo} />
    </div>
  );
});

/** Leaves the anchor's face free. */
const LOWER_HALF = { position: 'absolute', bottom: 0, height: '45%' } as const;
const FADE = { maskImage: 'linear-gradient(transparent, black 15%)' };

function isShown({ message, gift }: ChatLine, room: AnchorEntity): boolean {
  switch (message.type) {
    case LineKind.GIFT:
      return gift !== null;
    case LineKind.NOTICE:
      return Boolean(room.notice);
    case LineKind.OWN_MUTE:
    case LineKind.FOLLOW:
      return room.chatState;
    case LineKind.WELCOME:
    case LineKind.CHAT:
    case LineKind.ROOM_MUTE:
    case LineKind.ANCHOR_BAN:
      return true;
    default:
      return false;
  }
}
