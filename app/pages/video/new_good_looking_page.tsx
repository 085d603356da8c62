// The feed of recommended videos. They play in their cards, one at a time.
import { makeAutoObservable, reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { OnRefreshScrollEvent } from '../../eventbus/events';
import { Lifetime } from '../../eventbus/lifetime';
import { type Answer, ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { Video } from '../../model/video';
import { network } from '../../platform/network';
import { usePageState } from '../../routers/page_context';
import type { PageEntry } from '../../routers/page_stack';
import { Loaded } from '../../utils/loaded';
import { PagedList } from '../../utils/paged_list';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { RefreshList } from '../../widget/lists/refresh_list';
import { GoodLookingItem } from './good_looking_item';
import { StoryPlayer } from './story_player';
import { openPager, tellWatched, videos } from './videos';

const PAGE_SIZE = 20;
/** What the full-screen pages go on with. */
const ALL = 100;

function recommended(page: number, num: number) {
  return videos.list(ask.get(ServiceUrl.GET_VIDEO_RECOMMEND, { page, num, type: '2' }, rowsOf(Video)));
}

export class NewGoodLookingPageState {
  readonly feed = new PagedList<Video>({
    load: (page) => this.load(page),
    id: ({ id }) => id,
    pageSize: PAGE_SIZE,
  });
  readonly all = new Loaded<Video[]>(() => recommended(1, ALL));
  readonly #life = new Lifetime();
  readonly #page: PageEntry;

  constructor(
    page: PageEntry,
    readonly stories = new StoryPlayer(),
  ) {
    this.#page = page;
    makeAutoObservable(this, { feed: false, all: false, stories: false }, { autoBind: true });
  }

  initState(): void {
    const { stories } = this;
    const life = this.#life;
    void this.refresh();
    life.add(signedIn.onChange(() => void this.refresh()));
    life.add(network.onReturn(stories.resume));
    life.on(OnRefreshScrollEvent, ({ index }) => {
      if (index < 0) stories.stop();
    });
    // Whatever ends or interrupts a video gives its card the cover back.
    life.add(
      reaction(
        () =>
          stories.isUnder(this.#page) || (stories.player.hasPicture && !stories.isPlaying && !stories.isLent),
        (isOver) => isOver && stories.stop(),
      ),
    );
    life.add(() => stories.dispose());
  }

  dispose(): void {
    this.#life.end();
  }

  async refresh(): Promise<void> {
    this.stories.stop();
    void this.all.load();
    await this.feed.refresh();
  }

  /** Who has begun to watch while a refresh was on its way keeps the card in sight: the news come below. */
  private async load(page: number): Promise<Answer<Video[]>> {
    const answer = await recommended(page, PAGE_SIZE);
    const isWatched = page === 1 && this.stories.video !== null;
    return isWatched && answer.ok ? { ...answer, value: [...this.feed.rows, ...answer.value] } : answer;
  }

  play(video: Video): void {
    if (this.stories.video === video) return;
    void this.stories.show(video);
    tellWatched(video);
  }

  /** The card of the one that plays has been scrolled away. */
  loseSight(): void {
    this.stories.stop();
  }

  openPager(video: Video): void {
    this.stories.stop();
    openPager(video, this.all.value ?? this.feed.rows);
  }
}

export const NewGoodLookingPage = observer(function NewGoodLookingPage() {
  const state = usePageState((page) => new NewGoodLookingPageState(page));
  const { stories } = state;
  return (
    <RefreshList
      list={state.feed}
      // On its side the phone shows another part of the feed, and the video wants to come back to its card.
      kept={stories.video}
      onRefresh={state.refresh}
      className="bg-[#f2f3f5]"
      empty={<EmptyWidget image="video_message/blank_message" text="没有更多好看视频哦~" />}
    >
      {(video) => <GoodLookingItem video={video} feed={state} />}
    </RefreshList>
  );
});
