// What the large cards of short videos are made of: the cover with its texts, and the row of marks below it.
import { observer } from 'mobx-react-lite';
import type { Video } from '../../model/video';
import { DateUtil } from '../../utils/date_util';
import { ownPicture } from '../../utils/pictures';
import { CountMark } from './count_mark';
import { collections, likes } from './videos';

/** On the cover. */
export const CoverTexts = observer(function CoverTexts({
  video,
  onPlay,
}: {
  video: Video;
  onPlay: () => void;
}) {
  const { title, pv, videoLen } = video;
  return (
    <>
      <VideoTitle video={video} />
      <button
        className="pressable absolute inset-0 m-auto size-60"
        aria-label={`播放${title}`}
        onClick={onPlay}
      >
        <img src={ownPicture('home/icon_play2')} alt="" className="m-auto size-55" />
      </button>
      <p className="pointer-events-none absolute inset-x-0 bottom-0 flex items-center justify-between bg-linear-to-b from-transparent to-black/45 px-16 pt-16 pb-10 text-12 text-white">
        <span>{pv}观看</span>
        <span className="rounded-2 bg-black/50 px-6 text-10 leading-18">
          {DateUtil.durationTransform(videoLen)}
        </span>
      </p>
    </>
  );
});

/** Along the upper edge. */
export function VideoTitle({ video }: { video: Video }) {
  return (
    <h3 className="pointer-events-none absolute inset-x-0 top-0 bg-linear-to-b from-black/45 to-transparent px-16 pt-10 pb-20 text-16 leading-22 text-white">
      <span className="line-clamp-2 break-words">{video.title}</span>
    </h3>
  );
}

export const VideoMarks = observer(function VideoMarks({
  video,
  onComment,
}: {
  video: Video;
  onComment?: () => void;
}) {
  return (
    <div className="flex h-44 text-14">
      <CountMark
        icon={video.isCollect ? 'common/icon_star_selected' : 'common/icon_star'}
        label="收藏"
        count={video.collect}
        isSet={video.isCollect}
        onClick={() => void collections.tap(video)}
      />
      <CountMark icon="common/icon_comment" label="评论" count={video.comment} onClick={onComment} />
      <CountMark
        icon={video.isGood ? 'common/icon_heart_selected' : 'common/icon_heart'}
        label="点赞"
        count={video.good}
        isSet={video.isGood}
        onClick={() => void likes.tap(video)}
      />
    </div>
  );
});
