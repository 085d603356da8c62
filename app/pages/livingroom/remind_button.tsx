// Asks to be told when the room's next broadcast begins.
import { observer } from 'mobx-react-lite';
import type { Cover } from '../../widget/video_controls/cover';
import { IconButton } from '../../widget/buttons/icon_button';
import type { RoomSession } from './room_session';

interface Props {
  session: RoomSession;
  size: string;
  /** Where its icons lie. */
  folder?: 'live' | 'live_Horizontal';
  /** The controls among which it stands, if they go by themselves. */
  cover?: Cover;
}

export const RemindButton = observer(function RemindButton({ session, size, folder = 'live', cover }: Props) {
  const isRemind = session.anchorEntity.isRemind;
  const remind = () => void session.doRemindOrDelete();
  return (
    <IconButton
      icon={`${folder}/${isRemind ? 'icon_alert_press' : 'icon_alert'}`}
      label="开播提醒"
      isPressed={isRemind}
      size={size}
      onClick={cover ? cover.keeping(remind) : remind}
    />
  );
});
