// The large card of a short video, which can be liked and collected in place.
import { observer } from 'mobx-react-lite';
import type { Video } from '../../model/video';
import { NetImage } from '../../widget/pictures/net_image';
import { CoverTexts, VideoMarks } from '../video/video_card_parts';
import { openVideo } from '../video/videos';

export const AnchorInfoVideoItem = observer(function AnchorInfoVideoItem({ video }: { video: Video }) {
  return (
    <article className="mb-8 bg-white">
      <div className="relative aspect-video bg-[#111]">
        <NetImage src={video.videoCover} fallback="cover.jpg" className="absolute inset-0 size-full" />
        <CoverTexts video={video} onPlay={() => openVideo(video)} />
      </div>
      <VideoMarks video={video} />
    </article>
  );
});
