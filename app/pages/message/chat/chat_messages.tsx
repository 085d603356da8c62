// The messages of a chat. Older ones come before the reader reaches them, and nothing moves when they do.
import { observer } from 'mobx-react-lite';
import { useLayoutEffect, useRef } from 'react';
import { VList } from 'virtua';
import type { PrivateMessage } from '../../../model/private_message';
import type { ChatState } from './chat_state';
import { GroupMessageItem } from './group_message_item';
import { MessageItem2 } from './message_item2';

/** So far from the beginning the next older messages are fetched. */
const AHEAD = 2000;

export const ChatMessages = observer(function ChatMessages({ state }: { state: ChatState }) {
  const { session, scroller } = state;
  const messages = session.messages.slice();
  // Messages that are read anew are other objects.
  const oldest = messages[0]?.id;
  const newest = messages.at(-1);
  const shownOldest = useRef<string | null>(undefined);
  // The list keeps its place from the end while it changes at its beginning.
  const changesAtFront = shownOldest.current !== undefined && shownOldest.current !== oldest;
  useLayoutEffect(() => {
    shownOldest.current = oldest;
  });
  useLayoutEffect(scroller.follow, [scroller, newest]);
  return (
    <VList
      ref={(list) => {
        scroller.list = list;
      }}
      role="log"
      aria-label="聊天记录"
      className="no-scrollbar min-h-0 grow overscroll-contain"
      data={messages}
      bufferSize={400}
      shift={changesAtFront}
      {...scroller.hand}
      onScroll={(offset) => {
        scroller.scrolled();
        if (offset < AHEAD) void session.loadOlder();
      }}
      onResize={scroller.resized}
    >
      {(message, index) => {
        const item = { session, message };
        return (
          <div key={keyOf(message)} className={index === messages.length - 1 ? 'pb-12' : undefined}>
            {session.group ? (
              <GroupMessageItem {...item} group={session.group} />
            ) : (
              <MessageItem2 {...item} />
            )}
          </div>
        );
      }}
    </VList>
  );
});

const keys = new WeakMap<PrivateMessage, number>();
let lastKey = 0;

/** The service gives a message another id once it knows it. */
function keyOf(message: PrivateMessage): number {
  const key = keys.get(message) ?? ++lastKey;
  keys.set(message, key);
  return key;
}
