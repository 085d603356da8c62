// The place where a room's stream is seen.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { useLayoutEffect, useRef } from 'react';
import type { LivePlayer } from '../../platform/live_player';
import { ownPicture } from '../../utils/pictures';
import { Spinner } from '../../routers/loading_dots';

interface Props {
  player: LivePlayer;
  /** `height`: the full height, with the sides cut off. `whole`: all of the picture. */
  fit: 'height' | 'whole';
}

export const RoomVideo = observer(function RoomVideo({ player, fit }: Props) {
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (player.element) place.current?.append(player.element);
  }, [player]);
  return (
    <div className="absolute inset-0 overflow-hidden bg-black">
      <div
        ref={place}
        className={clsx(
          '*:*:absolute *:*:h-full *:*:max-w-none',
          fit === 'height'
            ? '*:*:left-1/2 *:*:-translate-x-1/2'
            : '*:*:inset-0 *:*:w-full *:*:object-contain',
          player.isStarting && 'invisible',
        )}
      />
      {player.isStarting && !player.isPaused && <LoadingCover />}
      {player.tries > 0 && !player.isPaused && <BrokenStream player={player} />}
    </div>
  );
});

/** So many vain tries are more than a hiccup. */
const TRIES_UNTOLD = 3;

/** The last picture must not pass for a live one. */
const BrokenStream = observer(function BrokenStream({ player }: { player: LivePlayer }) {
  const isTold = player.tries > TRIES_UNTOLD;
  return (
    <div
      role="status"
      className={clsx(
        'absolute inset-0 flex flex-col items-center justify-center gap-10 text-12 text-white',
        player.isStarting ? 'pt-120' : 'bg-black/50 [&>span]:text-white',
      )}
    >
      {!player.isStarting && <Spinner />}
      {isTold && <p>信号中断，正在重新连接…</p>}
    </div>
  );
});

function LoadingCover() {
  return (
    <div className="absolute inset-0 flex flex-col items-center justify-center gap-10" role="status">
      <img src={ownPicture('live_Horizontal/LOGO')} alt="正在加载" className="h-25 w-135" />
      <img src={ownPicture('live_Horizontal/LOADING2.gif')} alt="" className="h-12" />
    </div>
  );
}

export const PlayButton = observer(function PlayButton({ player }: { player: LivePlayer }) {
  if (!player.isPaused) return null;
  return (
    <button
      className="pressable absolute top-1/2 left-1/2 -translate-1/2"
      aria-label="继续播放"
      onClick={player.togglePause}
    >
      <img src={ownPicture('home/icon_play2')} alt="" className="size-64" />
    </button>
  );
});

/** Where the browser has refused the sound until a tap. */
export const SoundButton = observer(function SoundButton({ player }: { player: LivePlayer }) {
  if (!player.isSilenced || player.isStarting) return null;
  return (
    <button
      className="pressable pointer-events-auto flex h-32 items-center gap-6 rounded-full bg-black/50 px-14 text-12 text-white"
      onClick={player.unmute}
    >
      <svg viewBox="0 0 24 24" className="size-16" fill="none" stroke="currentColor" strokeWidth="2">
        <path d="M4 9v6h4l5 4V5L8 9H4Z" fill="currentColor" />
        <path d="m17 9 5 6m0-6-5 6" strokeLinecap="round" />
      </svg>
      点击开启声音
    </button>
  );
});
