// A short video on its side, on the player of the page below, which goes on with it afterwards.
import { observer } from 'mobx-react-lite';
import { Lifetime } from '../../eventbus/lifetime';
import type { Video } from '../../model/video';
import { keepAwake } from '../../platform/wake_lock';
import { usePage, usePageState } from '../../routers/page_context';
import type { PageEntry } from '../../routers/page_stack';
import { fillScreen } from '../../utils/full_screen';
import { PlayerControlOverlay } from '../../widget/video_controls/player_control_overlay';
import type { StoryPlayer } from './story_player';
import { StoryScreen } from './story_screen';

class FullVideoPage2State {
  readonly #life = new Lifetime();
  readonly #page: PageEntry;
  readonly #stories: StoryPlayer;

  constructor(page: PageEntry, stories: StoryPlayer) {
    this.#page = page;
    this.#stories = stories;
  }

  initState(): void {
    this.#life.add(fillScreen(this.#page));
    this.#life.add(keepAwake());
    // Once it closes, the page below goes on with it.
    this.#life.add(this.#stories.restWhile(() => this.#page.isCovered && !this.#page.isClosing));
  }

  dispose(): void {
    this.#life.end();
  }
}

export const FullVideoPage2 = observer(function FullVideoPage2({
  stories,
  video,
}: {
  stories: StoryPlayer;
  video: Video;
}) {
  const page = usePage();
  usePageState(() => new FullVideoPage2State(page, stories));
  return (
    <div className="px-safe relative h-full bg-black">
      <div className="relative h-full">
        <StoryScreen stories={stories} />
        <PlayerControlOverlay
          controller={stories}
          playOnDoubleTap
          seekOnHorizontalDrag
          pauseOthersOnPlay
          showTitleBar
          video={video}
          onFullScreen={page.close}
        />
      </div>
    </div>
  );
});
