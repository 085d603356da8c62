// Plays a clip again and again, for as long as it is shown.
import { reaction } from 'mobx';
import { useLayoutEffect, useRef } from 'react';
import { Lifetime } from '../../../eventbus/lifetime';
import { VideoPlayer } from '../../../platform/video_player';
import { usePageState } from '../../../routers/page_context';
import type { PageEntry } from '../../../routers/page_stack';
import { getMP4Str } from '../../../utils/video_address';

/** In memory, or by its path at the backend. */
export type ClipSource = Blob | string;

class LoopingPlayer {
  readonly player = new VideoPlayer();
  readonly #life = new Lifetime();
  readonly #page: PageEntry;
  readonly #source: ClipSource;
  #isOver = false;

  constructor(page: PageEntry, source: ClipSource) {
    this.#page = page;
    this.#source = source;
  }

  initState(): void {
    const { player } = this;
    player.element.loop = true;
    this.#life.add(
      reaction(
        () => this.#page.isCovered,
        (isCovered) => (isCovered ? player.pause() : player.play()),
      ),
    );
    void this.load();
  }

  dispose(): void {
    this.#isOver = true;
    this.#life.end();
    this.player.dispose();
  }

  private async load(): Promise<void> {
    if (typeof this.#source === 'string') {
      const address = await getMP4Str(this.#source);
      if (!this.#isOver) this.player.setSource(address);
      return;
    }
    const address = URL.createObjectURL(this.#source);
    this.#life.add(() => URL.revokeObjectURL(address));
    this.player.setSource(address);
  }
}

export function useLoopingPlayer(source: ClipSource): VideoPlayer {
  return usePageState((page) => new LoopingPlayer(page, source)).player;
}

/** `className` also says how the picture fits. */
export function PlayerScreen({ player, className }: { player: VideoPlayer; className: string }) {
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => place.current?.append(player.element), [player]);
  return <div ref={place} className={className} />;
}
