// The large card of a short video, which can be liked and collected in place.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import type { Video } from '../../model/video';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { GoodLookingDetailPage } from '../../routers/pages';
import { DateUtil } from '../../utils/date_util';
import { ownPicture } from '../../utils/pictures';
import { SubStringUtil } from '../../utils/sub_string_util';
import { NetImage } from '../../widget/pictures/net_image';
import { collections, likes } from '../video/videos';

export const AnchorInfoVideoItem = observer(function AnchorInfoVideoItem({ video }: { video: Video }) {
  const { title, videoCover, pv, videoLen } = video;
  const open = () => pageStack.push(CustomRoute(GoodLookingDetailPage, { video, initialTab: 0 }));
  return (
    <article className="mb-8 bg-white">
      <div className="relative aspect-video bg-[#111]">
        <NetImage src={videoCover} fallback="cover.jpg" className="size-full" />
        <h3 className="absolute inset-x-0 top-0 bg-linear-to-b from-black/45 to-transparent px-16 pt-10 pb-20 text-14 leading-20 text-white">
          <span className="line-clamp-2">{title}</span>
        </h3>
        <button
          className="pressable absolute inset-0 m-auto size-60"
          aria-label={`播放${title}`}
          onClick={open}
        >
          <img src={ownPicture('home/icon_play2')} alt="" className="m-auto size-44" />
        </button>
        <p className="absolute inset-x-0 bottom-0 flex items-center justify-between bg-linear-to-b from-transparent to-black/45 px-16 pt-16 pb-10 text-12 text-white">
          <span>{pv}观看</span>
          <span className="rounded-2 bg-black/50 px-6 leading-18">
            {DateUtil.durationTransform(videoLen)}
          </span>
        </p>
      </div>
      <div className="flex h-44 text-12">
        <Mark
          icon={video.isCollect ? 'common/icon_star_selected' : 'common/icon_star'}
          label="收藏"
          count={video.collect}
          isSet={video.isCollect}
          onClick={() => void collections.tap(video)}
        />
        <span className="flex flex-1 items-center justify-center gap-6 text-slate">
          <img src={ownPicture('common/icon_comment')} alt="评论" className="size-20" />
          {SubStringUtil.formatSubString(video.comment)}
        </span>
        <Mark
          icon={video.isGood ? 'common/icon_heart_selected' : 'common/icon_heart'}
          label="点赞"
          count={video.good}
          isSet={video.isGood}
          onClick={() => void likes.tap(video)}
        />
      </div>
    </article>
  );
});

interface MarkProps {
  icon: string;
  label: string;
  count: number | null;
  isSet: boolean;
  onClick: () => void;
}

function Mark({ icon, label, count, isSet, onClick }: MarkProps) {
  return (
    <button
      className={clsx(
        'pressable flex flex-1 items-center justify-center gap-6',
        isSet ? 'text-alert' : 'text-slate',
      )}
      aria-label={label}
      aria-pressed={isSet}
      onClick={onClick}
    >
      <img src={ownPicture(icon)} alt="" className="size-20" />
      {SubStringUtil.formatSubString(count)}
    </button>
  );
}
