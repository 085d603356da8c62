// Other rooms, offered while the opened one is off the air.
import { observer } from 'mobx-react-lite';
import type { AnchorEntity } from '../../model/anchor_entity';
import { ownPicture } from '../../utils/pictures';
import { LiveBadge } from '../../widget/texts/live_badge';
import { NetImage } from '../../widget/pictures/net_image';
import type { RoomSession } from './room_session';

interface Props {
  session: RoomSession;
  /** Sizes of a card's picture. */
  coverClass: string;
}

export const RecommendedRooms = observer(function RecommendedRooms({ session, coverClass }: Props) {
  return (
    <div className="no-scrollbar flex w-full gap-6 overflow-x-auto px-12" data-swiped>
      {session.recommendRooms.map((room) => (
        <RoomCard key={room.id} room={room} coverClass={coverClass} open={() => session.leave(room)} />
      ))}
    </div>
  );
});

function RoomCard(props: { room: AnchorEntity; coverClass: string; open: () => void }) {
  const { room, coverClass, open } = props;
  return (
    <button className={`pressable shrink-0 text-left text-white ${coverClass.split(' ')[0]}`} onClick={open}>
      <div className={`relative overflow-hidden rounded-4 bg-night ${coverClass}`}>
        <NetImage src={room.cover} fallback="cover.jpg" className="size-full" />
        <LiveBadge isLive={room.playState} size="h-16 w-47" />
        <div className="absolute inset-x-0 bottom-0 flex items-center justify-between gap-6 bg-linear-to-t from-black/60 px-5 pt-12 pb-3 text-10">
          <span className="truncate">{room.username}</span>
          <span className="flex shrink-0 items-center gap-3">
            <img src={ownPicture('home/icon_user')} alt="" className="size-8" />
            {room.fans}
          </span>
        </div>
      </div>
      <p className="mt-6 truncate text-12">{room.name}</p>
    </button>
  );
}
