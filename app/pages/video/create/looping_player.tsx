// Plays a clip again and again, for as long as it is shown.
import { useLayoutEffect, useRef } from 'react';
import { Lifetime } from '../../../eventbus/lifetime';
import { VideoPlayer } from '../../../platform/video_player';
import { usePageState } from '../../../routers/page_context';
import { getMP4Str } from '../../../utils/video_address';

/** In memory, or by its path at the backend. */
export type ClipSource = Blob | string;

class LoopingPlayer {
  readonly player = new VideoPlayer();
  readonly #life = new Lifetime();
  readonly #source: ClipSource;
  #isOver = false;

  constructor(source: ClipSource) {
    this.#source = source;
  }

  initState(): void {
    this.player.element.loop = true;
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
  return usePageState(() => new LoopingPlayer(source)).player;
}

/** `className` also says how the picture fits. */
export function PlayerScreen({ player, className }: { player: VideoPlayer; className: string }) {
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => place.current?.append(player.element), [player]);
  return <div ref={place} className={className} />;
}
