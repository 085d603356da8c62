// The row of a short video in lists of findings, and of what one keeps.
import { observer } from 'mobx-react-lite';
import type { Video } from '../../model/video';
import { DateUtil } from '../../utils/date_util';
import { ownPicture } from '../../utils/pictures';
import { IconButton } from '../../widget/buttons/icon_button';
import { NetImage } from '../../widget/pictures/net_image';
import { openVideo } from './videos';

interface Props {
  video: Video;
  /** Can be played, whatever its record says. */
  isAvailable?: boolean;
  /** In place of opening its page. */
  onOpen?: (video: Video) => void;
  /** Without one there is no menu. */
  onMenu?: () => void;
}

export const VideoRecordItem = observer(function VideoRecordItem({
  video,
  isAvailable = video.state,
  onOpen = openVideo,
  onMenu,
}: Props) {
  return (
    <div className="relative border-b-[0.5px] border-line bg-white">
      <button
        className="pressable flex w-full gap-12 px-16 py-12 text-left"
        onClick={() => isAvailable && onOpen(video)}
      >
        <span className="relative h-62 w-110 shrink-0">
          {isAvailable ? (
            <>
              <NetImage src={video.videoCover} fallback="cover.jpg" className="size-full rounded-4" />
              <img src={ownPicture('home/icon_play2')} alt="" className="absolute inset-0 m-auto size-28" />
            </>
          ) : (
            <img
              src={ownPicture('personal_center/BG_no_effect')}
              alt="视频已失效"
              className="size-full rounded-4"
            />
          )}
        </span>
        <span className="flex min-w-0 grow flex-col justify-between">
          <span className="line-clamp-2 text-14 leading-20 font-semibold wrap-anywhere">{video.title}</span>
          <span className="flex items-center gap-4 text-12 text-slate">
            <img src={ownPicture('live/icon_time')} alt="时长" className="size-12" />
            {DateUtil.durationTransform(video.videoLen)}
            <img src={ownPicture('live/icon_play3')} alt="播放" className="ml-12 size-12" />
            {video.pv}
          </span>
        </span>
      </button>
      {onMenu && (
        <span className="absolute right-12 bottom-8 flex">
          <IconButton icon="video_message/icon_more" label="更多" size="m-4 size-24" onClick={onMenu} />
        </span>
      )}
    </div>
  );
});
