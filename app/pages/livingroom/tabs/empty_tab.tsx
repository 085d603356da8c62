// What a tab of a live room shows when there is nothing in it.
import { observer } from 'mobx-react-lite';
import { EmptyWidget } from '../../../widget/lists/empty_widget';
import type { RoomSession } from '../room_session';

export const EmptyTab = observer(function EmptyTab({ session }: { session: RoomSession }) {
  return (
    <EmptyWidget image={session.isBlack ? 'live_Horizontal/blank' : 'home/img_blank'} text="什么也没有呀~" />
  );
});
