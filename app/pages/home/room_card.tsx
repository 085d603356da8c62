// The card of a live room in every grid of rooms.
import { observer } from 'mobx-react-lite';
import type { AnchorEntity } from '../../model/anchor_entity';
import { ownPicture } from '../../utils/pictures';
import { StartPage } from '../../utils/start_live_room';
import { LiveBadge } from '../../widget/texts/live_badge';
import { NetImage } from '../../widget/pictures/net_image';

export const VideoItem = observer(function VideoItem({ room }: { room: AnchorEntity }) {
  return (
    <button
      className="pressable flex aspect-[1.2] w-full p-6 text-left [content-visibility:auto]"
      onClick={() => StartPage.startLiveRoom(room)}
    >
      <span className="flex w-full flex-col overflow-hidden rounded-4 bg-white shadow-[0_1.5px_7.5px_rgb(0_0_0/8%)]">
        <span className="relative min-h-0 grow">
          <NetImage src={room.cover} fallback="cover.jpg" className="absolute size-full" />
          <LiveBadge isLive={room.playState} size="h-17 w-47.5" />
          <span className="absolute inset-x-0 bottom-0 flex items-center bg-linear-to-b from-transparent to-black/65 px-6 pt-14 pb-4 text-10 text-white text-shadow-[0_0_3px_rgb(0_0_0/50%)]">
            <span className="grow truncate">{room.username}</span>
            <img src={ownPicture('home/icon_user')} alt="粉丝" className="ml-8 size-8" />
            <span className="ml-3">{room.fans}</span>
          </span>
        </span>
        <span className="block h-40 shrink-0 truncate px-8 text-14 leading-40">{room.name}</span>
      </span>
    </button>
  );
});
