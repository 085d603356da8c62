// The way to a video of one's own.
import { ownPicture } from '../../../utils/pictures';
import { startCreating } from '../video_creation';

export function CreateButton() {
  return (
    <button
      className="pressable absolute right-26 bottom-[27.5px] size-55"
      aria-label="发布视频"
      onClick={startCreating}
    >
      <img src={ownPicture('video_message/button')} alt="" />
    </button>
  );
}
