// Short videos in full screen, one below the other: a swipe goes on to the next one, which then plays at once.
import { makeAutoObservable, observableRef, when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent } from 'react';
import { Lifetime } from '../../eventbus/lifetime';
import { signedIn } from '../../http/signed_in';
import type { Video } from '../../model/video';
import { isTextField } from '../../platform/keyboard';
import { usePage, usePageState } from '../../routers/page_context';
import type { PageEntry } from '../../routers/page_stack';
import { useCarousel } from '../../widget/bars/carousel';
import { isNewPush } from '../../widget/bars/laptop';
import { isOwnSwipe } from '../../widget/bars/swipe';
import { SilverReward, WATCHING } from '../tasks/silver_reward';
import { SilverRing } from '../tasks/silver_ring';
import { FullVideoItem } from './full_video_item';
import { StoryPlayer } from './story_player';
import { tellWatched } from './videos';

class FullVideoPagerState {
  index = 0;
  /** The last picture of the video that was left, while it moves out of sight. */
  still: { video: Video; picture: HTMLCanvasElement } | null = null;
  readonly stories = new StoryPlayer();
  readonly reward = new SilverReward(WATCHING, () => this.stories.isPlaying);
  #isHeld = false;
  #stopWaiting = () => {};
  readonly #life = new Lifetime();
  readonly #page: PageEntry;

  constructor(
    page: PageEntry,
    readonly videos: readonly Video[],
  ) {
    this.#page = page;
    makeAutoObservable(
      this,
      { videos: false, stories: false, reward: false, still: observableRef },
      { autoBind: true },
    );
  }

  initState(): void {
    const { stories } = this;
    stories.player.element.loop = true;
    this.#life.add(stories.restUnder(this.#page));
    this.#life.add(() => stories.dispose());
    this.reward.initState();
    this.#life.add(() => this.reward.dispose());
    this.#life.add(signedIn.onChange(this.changeUser));
    this.show(0);
  }

  dispose(): void {
    this.#life.end();
  }

  /** A swipe has decided for this one. */
  show(index: number): void {
    const video = this.videos[index];
    if (!video) return;
    const { stories } = this;
    const picture = stories.player.photograph();
    this.still = stories.video && picture && { video: stories.video, picture };
    this.index = index;
    this.#isHeld = false;
    void stories.show(video);
    tellWatched(video);
    this.fetchAhead(this.videos[index + 1]);
  }

  /** Who else is signed in has other marks. */
  private changeUser(): void {
    const video = this.videos[this.index];
    if (video) tellWatched(video);
  }

  /** The finger moves the pages: nothing plays until it has let go. */
  hold(): void {
    if (this.#isHeld || !this.stories.player.isPlaying) return;
    this.#isHeld = true;
    this.stories.pause();
  }

  letGo(): void {
    if (this.#isHeld) this.stories.play();
    this.#isHeld = false;
  }

  /** The one that is watched has the network to itself until it plays. */
  private fetchAhead(next: Video | undefined): void {
    this.#stopWaiting();
    if (!next) return;
    const { stories } = this;
    this.#stopWaiting = this.#life.add(
      when(
        () => stories.player.hasPicture,
        () => void stories.expect(next),
      ),
    );
  }
}

export const FullVideoVerticalPage = observer(function FullVideoVerticalPage({
  listVideoAll,
}: {
  listVideoAll: Video[];
}) {
  const state = usePageState((page) => new FullVideoPagerState(page, listVideoAll));
  const { index, stories } = state;
  const page = usePage();
  const [viewport, carousel] = useCarousel({
    axis: 'y',
    duration: 18,
    containScroll: false,
    watchDrag: isOwnSwipe,
  });

  useEffect(() => {
    if (!carousel) return;
    const select = () => {
      if (carousel.selectedScrollSnap() !== state.index) state.show(carousel.selectedScrollSnap());
    };
    const move = () => {
      if (carousel.internalEngine().dragHandler.pointerDown()) state.hold();
    };
    carousel.on('select', select).on('scroll', move).on('pointerUp', state.letGo);
    return () => void carousel.off('select', select).off('scroll', move).off('pointerUp', state.letGo);
  }, [carousel, state]);

  const turn = (way: number) => (way > 0 ? carousel?.scrollNext() : carousel?.scrollPrev());
  const pressKey = useEffectEvent((event: KeyboardEvent) => {
    const way = { ArrowDown: 1, PageDown: 1, ArrowUp: -1, PageUp: -1 }[event.key];
    const { activeElement: focused } = document;
    if (!way || !page.isTop || isTextField(focused) || focused?.matches('[role=slider]')) return;
    event.preventDefault();
    if (!event.repeat) turn(way);
  });
  useEffect(() => {
    window.addEventListener('keydown', pressKey);
    return () => window.removeEventListener('keydown', pressKey);
  }, []);

  return (
    <div
      className="relative h-full bg-black pt-safe pb-safe"
      onWheel={({ nativeEvent: push }) => isNewPush(push) && turn(push.deltaY)}
    >
      <div ref={viewport} className="held h-full touch-pan-x">
        <div className="flex h-full flex-col">
          {state.videos.map((video, each) => (
            <div key={each} className="relative min-h-0 flex-[0_0_100%]" inert={each !== index}>
              {Math.abs(each - index) <= 1 && (
                <FullVideoItem
                  video={video}
                  stories={stories}
                  isShown={each === index}
                  still={state.still?.video === video ? state.still.picture : null}
                />
              )}
            </div>
          ))}
        </div>
      </div>
      <SilverRing reward={state.reward} className="absolute top-90 left-20" />
    </div>
  );
});
