// The short videos that the user keeps.
import { OnRefreshVideoDetailEvent } from '../../eventbus/events';
import { Lifetime } from '../../eventbus/lifetime';
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { Video } from '../../model/video';
import { usePageState } from '../../routers/page_context';
import { PagedList } from '../../utils/paged_list';
import { TitleBar } from '../../widget/bars/title_bar';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { RefreshList } from '../../widget/lists/refresh_list';
import { VideoRecordItem } from '../video/video_record_item';
import { collections, videos } from '../video/videos';
import { openRowMenu } from '../../widget/dialogs/row_menu';

class MyCollectionPageState {
  readonly list = new PagedList<Video>({
    load: (page) => videos.list(ask.get(ServiceUrl.GET_STORY_COLLECT_LIST, { page, num: 10 }, rowsOf(Video))),
    id: ({ id }) => id,
  });
  readonly #life = new Lifetime();

  initState(): void {
    void this.list.refresh();
    // Kept or given up on any page.
    this.#life.on(OnRefreshVideoDetailEvent, ({ video, mark }) => {
      if (mark !== 'isCollect') return;
      if (!video.isCollect) this.list.remove(video.id);
      else if (!this.list.find(video.id)) this.list.prepend(video);
    });
    this.#life.add(signedIn.onChange(() => void this.list.restart()));
  }

  dispose(): void {
    this.#life.end();
  }

  openMenu(video: Video): void {
    openRowMenu('取消收藏', '您确认取消收藏该视频？', () => void collections.tap(video, false));
  }
}

export function MyCollectionPage() {
  const state = usePageState(() => new MyCollectionPageState());
  return (
    <div className="flex h-full flex-col bg-white">
      <TitleBar title="我的收藏" />
      <div className="min-h-0 grow border-t-8 border-paper">
        <RefreshList
          list={state.list}
          className="pb-safe"
          empty={<EmptyWidget image="home/img_blank" text="您还没有收藏过视频哦~" />}
        >
          {(video) => <VideoRecordItem video={video} onMenu={() => state.openMenu(video)} />}
        </RefreshList>
      </div>
    </div>
  );
}
