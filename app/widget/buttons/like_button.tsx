// The heart with its count beside a short video. Its owner takes the tap, changes its own record and then
// calls `onPressed`, which only plays the burst: heart and count always show the record.
import { clsx } from 'clsx';
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { ownPicture } from '../../utils/pictures';
import { SubStringUtil } from '../../utils/sub_string_util';
import { BURST_DURATION, BURST_SIZE, paintBurst } from './like_burst';

export interface LikeButtonState {
  onPressed: () => void;
}

interface Props {
  isLiked: boolean;
  likeCount: number;
  ref?: Ref<LikeButtonState>;
}

export function LikeButton({ isLiked, likeCount, ref }: Props) {
  const [presses, setPresses] = useState(0);
  const [playing, setPlaying] = useState(0);
  useImperativeHandle(ref, () => ({ onPressed: () => setPresses((count) => count + 1) }), []);

  // By now the owner's change has arrived, so this knows whether the heart was given or taken back.
  const seen = useRef(0);
  useEffect(() => {
    if (seen.current === presses) return;
    seen.current = presses;
    setPlaying(isLiked ? presses : 0);
  }, [presses, isLiked]);

  return (
    <span className="relative flex size-80 items-center justify-center">
      {isLiked && playing > 0 && <Burst key={playing} />}
      <img
        src={ownPicture(isLiked ? 'video_message/icon_heart_pressed' : 'video_message/icon_heart')}
        alt={isLiked ? '已点赞' : '点赞'}
        className="relative size-36"
      />
      <span
        className={clsx(
          'absolute inset-x-0 top-60 truncate text-center text-14 leading-20',
          isLiked ? 'text-[#fe5467]' : 'text-white',
        )}
      >
        {SubStringUtil.formatSubString(likeCount)}
      </span>
    </span>
  );
}

function Burst() {
  const canvas = useRef<HTMLCanvasElement>(null);
  useEffect(() => {
    const context = canvas.current?.getContext('2d');
    if (!context) return;
    const density = window.devicePixelRatio;
    context.canvas.width = context.canvas.height = BURST_SIZE * density;
    context.scale(density, density);
    const start = performance.now();
    let frame = requestAnimationFrame(function paint(now) {
      const time = Math.min(1, Math.max(0, now - start) / BURST_DURATION);
      paintBurst(context, time);
      if (time < 1) frame = requestAnimationFrame(paint);
    });
    return () => cancelAnimationFrame(frame);
  }, []);
  return <canvas ref={canvas} className="absolute inset-0 size-full" />;
}
