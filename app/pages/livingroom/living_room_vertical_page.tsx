// The portrait room: the stream over the whole screen, and over it the title, the chat and the controls.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import type { AnchorEntity } from '../../model/anchor_entity';
import { usePageState } from '../../routers/page_context';
import { RoomChatList } from './chat/chat_list';
import { Cover } from '../../widget/video_controls/cover';
import { IconButton } from '../../widget/buttons/icon_button';
import { isBesideControls } from '../../widget/buttons/taps';
import { OffAirScreen } from './off_air_screen';
import { VerticalRoomBottom } from './room_bottom';
import { RoomSession } from './room_session';
import { RoomTitle } from './room_title';
import { PlayButton, RoomVideo, SoundButton } from './room_video';

export const LivingRoomVerticalPage = observer(function LivingRoomVerticalPage(props: {
  anchor: AnchorEntity;
}) {
  const session = usePageState((page) => new RoomSession(page, props.anchor, 'portrait'));
  const { live } = session;
  return (
    <div className="relative h-full overflow-hidden bg-midnight" data-look="night">
      <div className={clsx(!live.isOn && 'invisible')}>
        <RoomVideo player={session.player} fit={session.isFullScreen ? 'whole' : 'height'} />
      </div>
      {live.isOff ? (
        <OffAirScreen session={session} />
      ) : (
        !session.isFullScreen && <Overlay session={session} />
      )}
    </div>
  );
});

const Overlay = observer(function Overlay({ session }: { session: RoomSession }) {
  const { name } = session.anchorEntity;
  const [cover] = useState(() => new Cover(5000));
  useEffect(() => cover.dispose, [cover]);
  return (
    <div
      className="absolute inset-0 flex flex-col bg-linear-to-b from-black/60 via-transparent via-25% to-black/40 pt-safe pb-safe text-white"
      onPointerDown={cover.follow}
      onPointerMove={cover.follow}
      onClick={(event) => isBesideControls(event) && cover.hideCover()}
    >
      <RoomTitle session={session} />
      {name && (
        <p className="truncate px-12 pb-6 text-14 font-semibold text-white text-shadow-[0_1px_3px_rgb(0_0_0/70%)]">
          {name}
        </p>
      )}
      {session.live.isPause && (
        <p className="pt-60 pb-40 text-center text-14 font-semibold text-white">
          直播暂停中~主播正在赶来的路上
        </p>
      )}
      <RoomChatList session={session} isOverVideo />
      <div className="relative">
        <div className="absolute right-12 bottom-full mb-6 flex items-center gap-12" {...cover.touch}>
          <SoundButton player={session.player} />
          {cover.showCover && (
            <IconButton
              icon="live/icon_fullscreen"
              label="全屏"
              size="size-36"
              onClick={() => {
                cover.dispose();
                session.openFullScreen();
              }}
            />
          )}
        </div>
        <VerticalRoomBottom session={session} />
      </div>
      <PlayButton player={session.player} />
    </div>
  );
});
