// Shows a whole clip, full screen, before or after it was published. A tap leaves it.
import { observer } from 'mobx-react-lite';
import { Spinner } from '../../../routers/loading_dots';
import { usePage } from '../../../routers/page_context';
import { type ClipSource, PlayerScreen, useLoopingPlayer } from './looping_player';

export interface PlayedClip {
  source: ClipSource;
}

export const MyCreateVideoPlay = observer(function MyCreateVideoPlay({ source }: PlayedClip) {
  const page = usePage();
  const player = useLoopingPlayer(source);
  return (
    <div
      className="relative h-full bg-black text-white"
      role="button"
      tabIndex={0}
      aria-label="关闭预览"
      onClick={page.dismiss}
      onKeyDown={({ key }) => key === 'Enter' && page.close()}
    >
      <PlayerScreen player={player} className="size-full *:size-full *:object-contain" />
      {(player.duration === 0 || player.isBroken) && (
        <div className="absolute inset-0 flex items-center justify-center text-14" role="status">
          {player.isBroken ? '视频无法播放' : <Spinner />}
        </div>
      )}
    </div>
  );
});
