// The tab of an anchor's home with the short videos.
import { Lifetime } from '../../eventbus/lifetime';
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { Video } from '../../model/video';
import { usePageState } from '../../routers/page_context';
import { PagedList } from '../../utils/paged_list';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { RefreshList } from '../../widget/lists/refresh_list';
import { videos } from '../video/videos';
import { AnchorInfoVideoItem } from './anchor_info_video_item';

/**
 * Loads one person's short videos page by page and draws them as large cards. The answers pass
 * through the shared videos store on their way into the list. The list is filled at the start and
 * reloaded when the sign-in changes, until dispose ends the listening. The page size goes into
 * both the request and the list, which have to agree on it.
 */
const PAGE_SIZE = 20;

class AnchorInfoVideoPageState {
  readonly videos: PagedList<Video>;
  readonly #life = new Lifetime();

  constructor(userId: string) {
    this.videos = new PagedList({
      // Inside this function videos is the imported store, not the field of the same name, which
      // is reached through this.
      load: (page) =>
        videos.list(ask.get(ServiceUrl.GET_STORY_LIST, { userId, num: PAGE_SIZE, page }, rowsOf(Video))),
      id: ({ id }) => id,
      pageSize: PAGE_SIZE,
    });
  }

  initState(): void {
    void this.videos.refresh();
    this.#life.add(signedIn.onChange(() => void this.videos.reload()));
  }

  dispose(): void {
    this.#life.end();
  }
}

export function AnchorInfoVideoPage({ userId }: { userId: string }) {
  const { videos: list } = usePageState(() => new AnchorInfoVideoPageState(userId));
  return (
    <RefreshList
      list={list}
      header={<div className="h-8" />}
      empty={<EmptyWidget image="video_message/blank_message" text="暂无数据~" />}
    >
      {(video) => <AnchorInfoVideoItem video={video} />}
    </RefreshList>
  );
}
