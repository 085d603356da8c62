// Plays the video of a message on a page of its own.
import { clsx } from 'clsx';
import { makeAutoObservable, reaction, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useLayoutEffect, useRef } from 'react';
import { Lifetime } from '../../../eventbus/lifetime';
import { files } from '../../../platform/files';
import { lieDown } from '../../../platform/landscape';
import { VideoPlayer } from '../../../platform/video_player';
import { usePageState } from '../../../routers/page_context';
import type { PageEntry } from '../../../routers/page_stack';
import { Spinner } from '../../../routers/loading_dots';
import { IconButton } from '../../../widget/buttons/icon_button';
import { PlayerControlOverlay } from '../../../widget/video_controls/player_control_overlay';

interface Props {
  /** On the network, or the path of a file on this phone. */
  address: string;
}

class VideoPlayState {
  readonly player = new VideoPlayer();
  isFullScreen = false;
  /** No longer on this phone. */
  isGone = false;
  readonly #life = new Lifetime();
  readonly #page: PageEntry;
  readonly #address: string;
  #standUp = () => {};

  constructor(page: PageEntry, address: string) {
    this.#page = page;
    this.#address = address;
    makeAutoObservable(this, { player: false }, { autoBind: true });
  }

  initState(): void {
    const { player } = this;
    const life = this.#life;
    life.add(() => player.dispose());
    life.add(() => this.#standUp());
    life.add(reaction(() => this.#page.isCovered, player.pause));
    this.#page.onBack = () => {
      if (!this.isFullScreen) return false;
      this.toggleFullScreen();
      return true;
    };
    void this.load();
  }

  dispose(): void {
    this.#page.onBack = null;
    this.#life.end();
  }

  /** Out of full screen first. */
  goBack(): void {
    if (this.isFullScreen) this.toggleFullScreen();
    else this.#page.close();
  }

  toggleFullScreen(): void {
    this.isFullScreen = !this.isFullScreen;
    if (this.isFullScreen) this.#standUp = lieDown(this.toggleFullScreen);
    else this.#standUp();
  }

  private async load(): Promise<void> {
    if (this.#address.startsWith('http')) {
      this.player.setSource(this.#address);
      return;
    }
    let isOver = false;
    this.#life.add(() => (isOver = true));
    const file = await files.read(this.#address).catch(() => null);
    if (isOver) return;
    if (!file) {
      runInAction(() => (this.isGone = true));
      return;
    }
    const source = URL.createObjectURL(file);
    this.#life.add(() => URL.revokeObjectURL(source));
    this.player.setSource(source);
  }
}

export const VideoPlayPage = observer(function VideoPlayPage({ address }: Props) {
  const state = usePageState((page) => new VideoPlayState(page, address));
  const { player, isFullScreen } = state;
  const isBroken = state.isGone || player.isBroken;
  const screen = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => screen.current?.prepend(player.element), [player]);
  return (
    <div
      className={clsx(
        'flex h-full items-center bg-black text-white',
        isFullScreen ? 'px-safe' : 'pt-safe pb-safe',
      )}
    >
      <div
        ref={screen}
        className={clsx(
          'relative flex w-full justify-center *:first:max-h-full *:first:w-full *:first:object-contain',
          isFullScreen ? 'h-full' : 'max-h-[calc(100%-50px)] min-h-210',
        )}
      >
        {(player.duration === 0 || isBroken) && (
          <div className="absolute inset-0 flex items-center justify-center text-14" role="status">
            {isBroken ? '视频无法播放' : <Spinner />}
          </div>
        )}
        <PlayerControlOverlay
          controller={player}
          playOnDoubleTap={false}
          seekOnHorizontalDrag
          pauseOthersOnPlay={false}
          showTitleBar={false}
          onFullScreen={state.toggleFullScreen}
        />
        <div className="absolute top-8 left-8">
          <IconButton icon="live_Horizontal/icon_return" label="返回" size="size-28" onClick={state.goBack} />
        </div>
      </div>
    </div>
  );
});
