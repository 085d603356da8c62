import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Video } from '../../model/video';
import { VideoPlayer } from '../../platform/video_player';
import { PlayerControlOverlay } from '../../widget/video_controls/player_control_overlay';
import clip from '../clip.mp4?url';
import type { Exhibit } from '../exhibit';

function Player({ hasTitle = false }: { hasTitle?: boolean }) {
  const place = useRef<HTMLDivElement>(null);
  const [player] = useState(() => new VideoPlayer());
  useLayoutEffect(() => place.current?.prepend(player.element), [player]);
  useEffect(() => {
    player.element.muted = true;
    player.setSource(clip);
  }, [player]);
  return (
    <div ref={place} className="relative aspect-video bg-black *:first:size-full">
      <PlayerControlOverlay
        controller={player}
        playOnDoubleTap
        seekOnHorizontalDrag
        pauseOthersOnPlay
        showTitleBar={hasTitle}
        video={Video.create({ id: '1', title: '本周最佳进球：禁区外的世界波' })}
      />
    </div>
  );
}

export default {
  title: 'Controls over a video',
  states: {
    'In a page': () => <Player />,
    'In full screen, with title and lock': () => <Player hasTitle />,
  },
} satisfies Exhibit;
