// What belongs to a short video: its numbers and marks, its author, and others like it.
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { Video } from '../../model/video';
import { DateUtil } from '../../utils/date_util';
import { Loaded } from '../../utils/loaded';
import { ownPicture } from '../../utils/pictures';
import { StorySheets } from '../../utils/story_sheets';
import { FollowText } from '../../widget/buttons/follow_text';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { LoadedView } from '../../widget/lists/loaded_view';
import { FaceImage } from '../../widget/pictures/face_image';
import { CountMark } from './count_mark';
import { VideoRecordItem } from './video_record_item';
import { collections, followAuthor, likes, openAuthor, videos } from './videos';

const RECOMMENDED = 5;

interface Props {
  video: Video;
  /** Shows another one in place of this one. */
  onOpen: (video: Video) => void;
}

export const GoodLookingDetailIntro = observer(function GoodLookingDetailIntro({ video, onOpen }: Props) {
  return (
    <div className="no-scrollbar h-full overflow-y-auto overscroll-contain" tabIndex={0}>
      <div className="px-16 pt-16">
        <h1 className="text-16 leading-24 font-semibold break-words">{video.title}</h1>
        <p className="mt-8 flex items-center justify-between text-12 whitespace-pre text-mist">
          {`视频时长：${DateUtil.durationTransform(video.videoLen)}    |    观看量：${video.pv}`}
          <button
            className="pressable -my-10 -mr-16 px-16 py-10 text-gold"
            onClick={() => StorySheets.report(video)}
          >
            举报
          </button>
        </p>
      </div>
      <Marks video={video} />
      {video.face && <Author video={video} />}
      <Recommendations first={video} onOpen={onOpen} />
    </div>
  );
});

const Marks = observer(function Marks({ video }: { video: Video }) {
  const { isCollect, isGood } = video;
  return (
    <div className="flex py-16">
      <CountMark
        isLarge
        icon={isCollect ? 'video_message/icon2_collect_pressed' : 'video_message/icon2_collect'}
        label="收藏"
        count={video.collect}
        isSet={isCollect}
        onClick={() => void collections.tap(video)}
      />
      <CountMark
        isLarge
        icon={isGood ? 'video_message/icon2_heart_pressed' : 'video_message/icon2_heart'}
        label="点赞"
        count={video.good}
        isSet={isGood}
        onClick={() => void likes.tap(video)}
      />
      <CountMark
        isLarge
        icon="video_message/icon2_share"
        label="分享"
        count={video.share}
        onClick={() => StorySheets.share(video)}
      />
    </div>
  );
});

const Author = observer(function Author({ video }: { video: Video }) {
  return (
    <div className="mx-16 flex items-center gap-12 border-t border-line py-12">
      <button className="pressable shrink-0" aria-label="作者主页" onClick={() => openAuthor(video)}>
        <FaceImage src={video.face} className="size-40 rounded-full" />
      </button>
      <div className="min-w-0 grow">
        <p className="truncate text-14 font-semibold">{video.username}</p>
        <p className="text-12 text-mist">粉丝 {video.fans}</p>
      </div>
      <button className="pressable" aria-pressed={video.isFollow} onClick={() => void followAuthor(video)}>
        <FollowText isFollow={video.isFollow} width={64} height={28} />
      </button>
    </div>
  );
});

/** They stay the same while one looks through them. */
function Recommendations({ first, onOpen }: { first: Video; onOpen: (video: Video) => void }) {
  const [alike] = useState(() => new Loaded(() => askForAlike(first)));
  useEffect(() => void alike.load(), [alike]);
  return (
    <section className="border-t-8 border-paper pb-safe">
      <h2 className="flex items-center gap-8 px-16 pt-16 pb-4 text-16 font-semibold">
        <img src={ownPicture('video_message/icon_recommend')} alt="" className="h-19 w-16 object-contain" />
        为您推荐
      </h2>
      <LoadedView of={alike}>
        {(rows) =>
          rows.length > 0 ? (
            rows.map((each) => <VideoRecordItem key={each.id} video={each} isAvailable onOpen={onOpen} />)
          ) : (
            <EmptyWidget image="home/img_blank" text="暂无为您推荐~" />
          )
        }
      </LoadedView>
    </section>
  );
}

async function askForAlike({ id: storyId, classifyId }: Video) {
  const fields = { classifyId: Math.max(1, classifyId), storyId };
  const answer = await videos.list(ask.get(ServiceUrl.GET_STORY_RECOMMEND, fields, rowsOf(Video)));
  return answer.ok ? { ...answer, value: answer.value.slice(0, RECOMMENDED) } : answer;
}
