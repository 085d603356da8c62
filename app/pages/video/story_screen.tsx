// Where a player shows its video: the picture once there is one, until then a sign of what it waits for.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { useLayoutEffect, useRef } from 'react';
import type { VideoPlayer } from '../../platform/video_player';
import { Spinner } from '../../routers/loading_dots';

export const StoryScreen = observer(function StoryScreen({ player }: { player: VideoPlayer }) {
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => (place.current ? player.showIn(place.current) : undefined), [player]);
  return (
    <div className="absolute inset-0">
      <div
        ref={place}
        className={clsx('absolute inset-0 *:size-full *:object-contain', !player.hasPicture && 'opacity-0')}
      />
      {player.isBroken ? (
        <p className="absolute inset-x-0 top-1/2 mt-40 text-center text-14 text-white text-shadow-md">
          视频无法播放，点击重试
        </p>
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
