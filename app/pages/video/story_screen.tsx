// Where a player shows its video: the picture once there is one, until then a sign of what it waits for.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { useLayoutEffect, useRef } from 'react';
import { Spinner } from '../../routers/loading_dots';
import { ownPicture } from '../../utils/pictures';
import type { StoryPlayer } from './story_player';

export const StoryScreen = observer(function StoryScreen({ stories }: { stories: StoryPlayer }) {
  const { player } = stories;
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => (place.current ? player.showIn(place.current) : undefined), [player]);
  return (
    <div className="absolute inset-0">
      <div
        ref={place}
        className={clsx(
          'absolute inset-0 *:size-full *:bg-[#111] *:object-contain',
          !player.hasPicture && 'opacity-0',
        )}
      />
      {player.isBroken ? (
        // Over the controls.
        <button
          className="pressable absolute top-1/2 left-1/2 z-10 -translate-1/2 rounded-full bg-black/60 px-20 py-12 text-14 whitespace-nowrap text-white"
          onClick={stories.play}
        >
          视频无法播放，点击重试
        </button>
      ) : player.isRefused ? (
        <button
          className="pressable absolute inset-0 z-10 m-auto size-60"
          aria-label="播放"
          onClick={stories.play}
        >
          <img src={ownPicture('home/icon_play2')} alt="" className="m-auto size-55" />
        </button>
      ) : (
        !player.hasPicture && (
          <div className="absolute inset-0 flex items-center justify-center">
            <Spinner />
          </div>
        )
      )}
    </div>
  );
});
