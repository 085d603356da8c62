// The page of one short video: it plays at the top, with what belongs to it and what is said about it below.
import { makeAutoObservable, observableRef } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Lifetime } from '../../eventbus/lifetime';
import type { Answer } from '../../http/ask';
import { signedIn } from '../../http/signed_in';
import { Video } from '../../model/video';
import { usePage, usePageState } from '../../routers/page_context';
import type { PageEntry } from '../../routers/page_stack';
import { ToastUtil } from '../../utils/toast_util';
import { TabBar, TabPager } from '../../widget/bars/tabs';
import { IconButton } from '../../widget/buttons/icon_button';
import { NetImage } from '../../widget/pictures/net_image';
import { PlayerControlOverlay } from '../../widget/video_controls/player_control_overlay';
import { CommentsView } from '../comments/comments_view';
import { videoTopic } from '../comments/topic';
import { GoodLookingDetailIntro } from './good_looking_detail_intro';
import { StoryPlayer } from './story_player';
import { StoryScreen } from './story_screen';
import { videos, readVideo } from './videos';

class GoodLookingDetailPageState {
  video: Video;
  tab: number;
  readonly stories = new StoryPlayer();
  readonly #life = new Lifetime();
  readonly #page: PageEntry;

  constructor(page: PageEntry, video: Video, tab: number) {
    this.#page = page;
    this.video = known(video);
    this.tab = tab;
    makeAutoObservable(this, { video: observableRef, stories: false }, { autoBind: true });
  }

  initState(): void {
    const { stories } = this;
    this.#life.add(stories.restUnder(this.#page));
    this.#life.add(() => stories.dispose());
    // Who else is signed in has other marks.
    this.#life.add(signedIn.onChange(() => void this.getStory(this.video)));
    this.show(this.video);
  }

  dispose(): void {
    this.#life.end();
  }

  showTab(index: number): void {
    this.tab = index;
  }

  /** Another one takes the place of the present one. */
  show(video: Video): void {
    this.video = known(video);
    void this.stories.show(this.video);
    void this.getStory(this.video);
    void this.countComments(this.video);
  }

  private async countComments(video: Video): Promise<void> {
    const counted = await videoTopic(video).count();
    this.complain(counted, video);
  }

  private async getStory(video: Video): Promise<void> {
    const { id } = video;
    this.complain(await readVideo(id), video);
  }

  private complain(answer: Answer<unknown>, video: Video): void {
    if (!answer.ok && video === this.video && !this.#page.isClosing) ToastUtil.show(answer.message);
  }
}

/** The app's own record; nobody knows how old the one is that a page was opened with. */
const known = (video: Video) => videos.take(video, 0);

export const GoodLookingDetailPage = observer(function GoodLookingDetailPage(props: {
  video: Video;
  initialTab: number;
}) {
  const state = usePageState((page) => new GoodLookingDetailPageState(page, props.video, props.initialTab));
  const { video, tab } = state;
  return (
    <div className="flex h-full flex-col bg-white">
      <Screen state={state} />
      <TabBar
        titles={['简介', `评论 ${video.comment}`]}
        index={tab}
        onSelect={state.showTab}
        isScrollable
        className="h-44 border-b border-line"
      />
      <TabPager index={tab} onSettle={state.showTab}>
        <GoodLookingDetailIntro video={video} onOpen={state.show} />
        <div className="relative h-full">
          <CommentsView key={video.id} topic={videoTopic(video)} />
        </div>
      </TabPager>
    </div>
  );
});

const Screen = observer(function Screen({ state }: { state: GoodLookingDetailPageState }) {
  const page = usePage();
  const { video, stories } = state;
  return (
    <div className="shrink-0 bg-black pt-safe">
      <div className="relative aspect-video">
        {!stories.player.hasPicture && (
          <NetImage
            src={video.videoCover}
            className="absolute inset-0 size-full"
            style={{ objectFit: 'contain', background: 'none' }}
          />
        )}
        <StoryScreen stories={stories} />
        <PlayerControlOverlay
          controller={stories}
          playOnDoubleTap
          seekOnHorizontalDrag
          pauseOthersOnPlay
          showTitleBar={false}
          onFullScreen={stories.openFullScreen}
        />
        <div className="absolute top-8 left-8">
          <IconButton icon="live_Horizontal/icon_return" label="返回" size="size-28" onClick={page.close} />
        </div>
      </div>
    </div>
  );
});
