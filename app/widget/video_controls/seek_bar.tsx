// A thin bar from 0 to 100 that shows a position and, if wanted, lets one drag or tap to another.
import { clsx } from 'clsx';
import { type KeyboardEvent, type PointerEvent, useState } from 'react';
import { keepCursor } from '../../platform/keyboard';
import { fractionOf } from '../../platform/landscape';

/** A position as a fraction, and in units of the bar. */
export interface ProgressValue {
  progress: number;
  value: number;
}

interface Props {
  value: number;
  /** Thickness of the bar. */
  progresseight: number;
  trackColor: string;
  fillColor: string;
  /** 0 draws none. */
  indicatorRadius?: number;
  isCanTouch?: boolean;
  onValueChanged?: (position: ProgressValue) => void;
  /** The finger has let go, or a key has moved the bar. */
  onReleased?: () => void;
  /** What a screen reader calls it. */
  label?: string;
}

const LENGTH = 100;

const limit = (progress: number) => Math.min(1, Math.max(0, progress));

export function SeekBar(props: Props) {
  const {
    value,
    progresseight,
    indicatorRadius = progresseight + 2,
    isCanTouch = true,
    label = '进度',
  } = props;
  // What the finger set holds until the owner draws the bar again, and only then are these props others.
  const [touched, setTouched] = useState<{ progress: number; during: Props } | null>(null);
  const progress = touched?.during === props ? touched.progress : value / LENGTH;

  const moveTo = (target: number) => {
    const reached = limit(target);
    setTouched({ progress: reached, during: props });
    props.onValueChanged?.({ progress: reached, value: reached * LENGTH });
  };

  const follow = (event: PointerEvent<HTMLElement>) => {
    moveTo(fractionOf(event.currentTarget, event));
  };
  const press = (event: PointerEvent<HTMLElement>) => {
    event.currentTarget.setPointerCapture(event.pointerId);
    follow(event);
  };
  const drag = (event: PointerEvent<HTMLElement>) => {
    if (event.currentTarget.hasPointerCapture(event.pointerId)) follow(event);
  };
  const pressKey = (event: KeyboardEvent) => {
    const target = keyTarget(event.key, progress);
    if (target === null) return;
    event.preventDefault();
    moveTo(target);
    props.onReleased?.();
  };

  const bar = 'absolute top-1/2 left-0 -translate-y-1/2 rounded-full';
  return (
    <div
      className={clsx(
        'relative h-full min-h-10 w-full',
        // The bar is thinner than a finger.
        isCanTouch && 'cursor-pointer touch-none before:absolute before:inset-x-0 before:-inset-y-8',
      )}
      role={isCanTouch ? 'slider' : 'progressbar'}
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={LENGTH}
      aria-valuenow={progress * LENGTH}
      aria-valuetext={`${Math.round(progress * LENGTH)}%`}
      {...(isCanTouch && {
        tabIndex: 0,
        'data-swiped': true,
        onPointerDown: press,
        // A laptop's mouse leaves the keys to what they did before.
        onMouseDown: keepCursor,
        onPointerMove: drag,
        onLostPointerCapture: props.onReleased,
        onKeyDown: pressKey,
      })}
    >
      <div className={clsx(bar, 'w-full')} style={{ height: progresseight, background: props.trackColor }} />
      <div
        className={bar}
        style={{ height: progresseight, background: props.fillColor, width: `${limit(progress) * 100}%` }}
      />
      {indicatorRadius > 0 && (
        <div
          className="absolute top-1/2 -translate-1/2 rounded-full"
          style={{
            left: `${progress * 100}%`,
            width: indicatorRadius * 2,
            height: indicatorRadius * 2,
            background: props.fillColor,
          }}
        />
      )}
    </div>
  );
}

function keyTarget(key: string, progress: number): number | null {
  switch (key) {
    case 'ArrowLeft':
    case 'ArrowDown':
      return progress - 0.01;
    case 'ArrowRight':
    case 'ArrowUp':
      return progress + 0.01;
    case 'PageDown':
      return progress - 0.1;
    case 'PageUp':
      return progress + 0.1;
    case 'Home':
      return 0;
    case 'End':
      return 1;
    default:
      return null;
  }
}
