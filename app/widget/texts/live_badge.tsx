// Says on a room's cover whether it is on the air.
import { ownPicture } from '../../utils/pictures';

export function LiveBadge({ isLive, size }: { isLive: boolean | null; size: string }) {
  return (
    <img
      src={ownPicture(isLive ? 'home/animation_tab_live2.gif' : 'home/tab_live_not_start')}
      alt={isLive ? '直播中' : '未开播'}
      className={`absolute top-3 right-5 ${size}`}
    />
  );
}
