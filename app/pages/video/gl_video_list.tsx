// The grid of a category's short clips.
import { observer } from 'mobx-react-lite';
import { Lifetime } from '../../eventbus/lifetime';
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { Video } from '../../model/video';
import { usePageState } from '../../routers/page_context';
import { PagedList } from '../../utils/paged_list';
import { ownPicture } from '../../utils/pictures';
import { RefreshList } from '../../widget/lists/refresh_list';
import { FaceImage } from '../../widget/pictures/face_image';
import { NetImage } from '../../widget/pictures/net_image';
import { openPager, videos } from './videos';

const PAGE_SIZE = 10;
/** Title and author below a cover, as a share of the card's width. */
const FOOT = 0.45;

class GlVideoController {
  readonly list: PagedList<Video>;
  readonly #life = new Lifetime();

  /** `classifyId` null: of all categories. */
  constructor(classifyId: number | null) {
    this.list = new PagedList({
      load: (page) => {
        const fields = { classifyId: String(classifyId), page, type: 1 };
        return videos.list(ask.get(ServiceUrl.GET_VIDEO_RECOMMEND, fields, rowsOf(Video)));
      },
      id: ({ id }) => id,
      pageSize: PAGE_SIZE,
    });
  }

  initState(): void {
    void this.list.refresh();
    this.#life.add(signedIn.onChange(() => void this.list.reload()));
  }

  dispose(): void {
    this.#life.end();
  }
}

export function GlVideoList({ classifyId }: { classifyId: number | null }) {
  const { list } = usePageState(() => new GlVideoController(classifyId));
  return (
    <RefreshList
      list={list}
      columns={2}
      heightOf={(video) => tallness(video) + FOOT}
      header={<div className="h-8" />}
      lineClassName="gap-8 px-8"
    >
      {(video) => <VideoCard video={video} onOpen={() => openPager(video, list.rows)} />}
    </RefreshList>
  );
}

/** The video's height for a width of 1: so much room waits for its cover, which may have another form. */
function tallness({ videoWidth, videoHeight }: Video): number {
  if (videoWidth <= 0 || videoHeight <= 0) return 1;
  return Math.min(2, Math.max(0.5, videoHeight / videoWidth));
}

const VideoCard = observer(function VideoCard({ video, onOpen }: { video: Video; onOpen: () => void }) {
  return (
    <button
      className="pressable mb-8 block w-full overflow-hidden rounded-4 bg-white text-left"
      onClick={onOpen}
    >
      <NetImage
        src={video.videoCover}
        fallback="cover.jpg"
        className="w-full"
        style={{ aspectRatio: `auto ${1 / tallness(video)}` }}
      />
      <span className="mx-8 mt-8 line-clamp-2 text-[0.26rem] leading-[1.4] break-words">{video.title}</span>
      <span className="flex items-center gap-[0.08rem] p-8 text-[0.2rem] text-slate">
        <FaceImage src={video.face} className="size-[0.36rem] shrink-0 rounded-full" />
        <span className="min-w-0 grow truncate">{video.username}</span>
        <img src={ownPicture('video_message/icon_collect2')} alt="收藏" className="size-[0.32rem]" />
        <span className="text-mist">{video.collect}</span>
      </span>
    </button>
  );
});
