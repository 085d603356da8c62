// The controls at the lower edge of the full-screen room.
import { observer } from 'mobx-react-lite';
import { Constant } from '../../../constant/constant';
import { IconButton } from '../../../widget/buttons/icon_button';
import { RemindButton } from '../remind_button';
import { writeLine } from '../room_bottom';
import { RoomSheets } from '../sheets/room_sheets';
import type { FullRoomState } from './full_living_room_page';

export const FullRoomBottom = observer(function FullRoomBottom({ state }: { state: FullRoomState }) {
  const { session, cover, showBarrage } = state;
  const mayComment = !session.chat.isBan && session.anchorEntity.chatState;
  return (
    <div className="flex items-center gap-12">
      <RemindButton session={session} size="size-36" cover={cover} />
      <IconButton
        icon="live/icon_extra"
        label="更多"
        size="size-36"
        onClick={cover.keeping(() => RoomSheets.more(session, false))}
      />
      <IconButton
        icon={mayComment ? 'live/icon_comment' : 'live/icon_comment_forbbid'}
        label={mayComment ? '发弹幕' : '发弹幕（已禁言）'}
        size="size-36"
        onClick={() => {
          cover.dispose();
          writeLine(session, { isPortrait: false, isBlack: true });
        }}
      />
      <IconButton
        icon={showBarrage ? 'live/icon_bulletscreen' : 'live/icon_bulletscreen_off'}
        label="弹幕开关"
        isPressed={showBarrage}
        size="size-36"
        onClick={cover.keeping(state.toggleBarrage)}
      />
      {!Constant.check && (
        <IconButton
          icon="live/icon_present"
          label="礼物"
          size="size-45"
          onClick={cover.keeping(state.gifts.open)}
        />
      )}
    </div>
  );
});
