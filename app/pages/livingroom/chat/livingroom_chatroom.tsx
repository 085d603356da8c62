// The tab "聊天" of the tabbed room.
import { RoomChatList } from './chat_list';
import { ChatTabBottom } from '../room_bottom';
import type { RoomSession } from '../room_session';

export function LivingroomChatroom(props: { session: RoomSession; showProphesy: () => void }) {
  return (
    <div className="flex h-full flex-col">
      <RoomChatList session={props.session} />
      <ChatTabBottom {...props} />
    </div>
  );
}
