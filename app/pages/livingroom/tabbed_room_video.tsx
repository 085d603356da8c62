// The upper part of the tabbed room: the stream, or what stands in for it, and the controls over it.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { network } from '../../platform/network';
import { showLightSheet } from '../../routers/page_stack';
import { ChooseLineWidget, ChooseMoreModeWidget, ScreenProjectionWidget } from './pages';
import { ownPicture } from '../../utils/pictures';
import type { Cover } from '../../widget/video_controls/cover';
import { CoverButton } from '../../widget/video_controls/cover_button';
import { IconButton } from '../../widget/buttons/icon_button';
import { isBesideControls } from '../../widget/buttons/taps';
import { RecommendedRooms } from './recommended_rooms';
import { RemindButton } from './remind_button';
import type { RoomSession } from './room_session';
import { RoomSheets } from './sheets/room_sheets';
import { PlayButton, RoomVideo, SoundButton } from './room_video';
import { HIGH_DEFINITION } from './stream_address';

interface Props {
  session: RoomSession;
  cover: Cover;
}

export const TabbedRoomVideo = observer(function TabbedRoomVideo({ session, cover }: Props) {
  const { live, player } = session;
  const casting = session.cast.running;
  const isWatching = live.isOn && !casting;
  const hasPicture = isWatching && !player.isStarting;
  return (
    <div
      className={clsx(
        'overflow-hidden bg-black text-white',
        session.isFullScreen ? 'absolute inset-0 z-10' : 'relative aspect-video w-full shrink-0',
      )}
      data-look="night"
      {...cover.touch}
      onClick={(event) => isBesideControls(event) && cover.hideCover()}
    >
      <div className={isWatching ? undefined : 'invisible'}>
        <RoomVideo player={player} fit="whole" />
      </div>
      {casting && <CastingView session={session} cover={cover} />}
      {!casting && !live.isOn && <OffAirView session={session} />}
      {!session.isFullScreen && <CoverButton cover={cover} />}
      {!session.isFullScreen &&
        (cover.showCover && (hasPicture || !isWatching) ? (
          <Controls session={session} cover={cover} isWatching={isWatching} />
        ) : (
          // With nothing to watch, the way out stays in sight.
          !hasPicture && (
            <div className="absolute top-8 left-8">
              <BackButton session={session} />
            </div>
          )
        ))}
      {isWatching && !session.isFullScreen && (
        <>
          <PlayButton player={player} />
          <div className="absolute bottom-10 left-10">
            <SoundButton player={player} />
          </div>
        </>
      )}
    </div>
  );
});

const Controls = observer(function Controls(props: Props & { isWatching: boolean }) {
  const { session, cover, isWatching } = props;
  const { anchorEntity, definition, isBlack, chat } = session;
  return (
    <div
      className={clsx(
        'pointer-events-none absolute inset-0 flex animate-[fade-in_.2s] flex-col justify-between p-8 *:pointer-events-auto',
        isWatching && 'bg-linear-to-b from-black/55 via-transparent to-black/45',
      )}
    >
      <div className="text-shadow-md">
        <div className="flex items-center gap-8">
          <BackButton session={session} />
          <p className="min-w-0 grow truncate text-14 font-semibold">{anchorEntity.name}</p>
          {isWatching && (
            <button
              className="pressable shrink-0 rounded-4 bg-black/30 px-8 py-4 text-12"
              onClick={cover.keeping(() => showLightSheet(ChooseLineWidget, { definition }))}
            >
              {definition === HIGH_DEFINITION ? '高清' : '标清'}
            </button>
          )}
          <IconButton
            icon="live_Horizontal/icon_share"
            label="分享"
            size="size-28"
            onClick={cover.keeping(() => RoomSheets.share(session, session.cast.running !== null || isBlack))}
          />
          <IconButton
            icon="live_Horizontal/icon_more"
            label="更多"
            size="size-28"
            onClick={cover.keeping(() => showLightSheet(ChooseMoreModeWidget, { anchorEntity }))}
          />
        </div>
        {isWatching && (
          <p className="mt-4 flex items-center gap-4 pl-36 text-10" aria-label="观众">
            <img src={ownPicture('home/icon_user')} alt="" className="size-10" />
            {chat.mListUsers.length}
          </p>
        )}
      </div>
      <div className="flex justify-end gap-8">
        {isWatching && (
          <IconButton
            icon="live_Horizontal/icon_TV"
            label="投屏"
            size="size-32"
            onClick={cover.keeping(() => cast(session))}
          />
        )}
        <RemindButton session={session} size="size-32" folder="live_Horizontal" cover={cover} />
        {isWatching && (
          <IconButton
            icon="live_Horizontal/icon_fullscreen"
            label="全屏"
            size="size-32"
            onClick={session.openFullScreen}
          />
        )}
      </div>
    </div>
  );
});

function BackButton({ session }: { session: RoomSession }) {
  return (
    <IconButton
      icon="live_Horizontal/icon_return"
      label="返回"
      size="size-28"
      onClick={() => session.leave()}
    />
  );
}

function cast({ anchorEntity }: RoomSession): void {
  showLightSheet(ScreenProjectionWidget, { anchorEntity });
}

const Middle = ({ children }: { children: ReactNode }) => (
  <div className="absolute inset-0 flex flex-col items-center justify-center gap-6 pt-8">{children}</div>
);

const CastingView = observer(function CastingView({ session, cover }: Props) {
  const tv = session.cast.running;
  return (
    <Middle>
      <div
        className="flex h-70 w-300 flex-col items-center justify-center gap-4 bg-size-[100%_100%] px-12"
        style={{ backgroundImage: `url(${ownPicture('live_Horizontal/TV_bg')})` }}
      >
        <p className="max-w-full truncate text-14 font-semibold">正在“{tv?.name}”电视投屏中...</p>
        <p className="max-w-full truncate text-12 text-mist">
          {/* Without a name it is a hint. */}
          {network.wifiName() && '当前Wi-Fi：'}
          {tv?.wifiName}
        </p>
      </div>
      <div className="flex gap-12">
        <IconButton
          icon="live_Horizontal/button_change_equipment"
          label="更换设备"
          size="h-32"
          onClick={cover.keeping(() => cast(session))}
        />
        <IconButton
          icon="live_Horizontal/button_quit"
          label="退出投屏"
          size="h-32"
          onClick={session.cast.stop}
        />
      </div>
    </Middle>
  );
});

const OffAirView = observer(function OffAirView({ session }: { session: RoomSession }) {
  return (
    <Middle>
      <p className="text-12">Oh，主播不在，先看看其他的吧...</p>
      <RecommendedRooms session={session} coverClass="w-139 h-78" />
    </Middle>
  );
});
