// The controls over a video that has a beginning and an end. They fill the picture that they lie on.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { type MouseEvent, type PointerEvent, useRef } from 'react';
import { createPortal } from 'react-dom';
import type { Video } from '../../model/video';
import { acrossOf } from '../../platform/landscape';
import { usePage, usePageState } from '../../routers/page_context';
import { DateUtil } from '../../utils/date_util';
import { StorySheets } from '../../utils/story_sheets';
import { IconButton } from '../buttons/icon_button';
import { LockButton } from '../buttons/lock_button';
import { CoverButton } from './cover_button';
import { SeekBar } from './seek_bar';
import { isBesideControls } from '../buttons/taps';
import { type VideoControlsOptions, VideoControlsState } from './video_controls_state';

/** A finger that moved less has tapped. */
const SLOP = 10;

interface Props extends VideoControlsOptions {
  onFullScreen?: () => void;
  /** Named in the title bar, and shared from there. */
  video?: Video;
}

export const PlayerControlOverlay = observer(function PlayerControlOverlay(props: Props) {
  const state = usePageState(() => new VideoControlsState(props));
  const { cover, isLock } = state;
  const { showTitleBar, video } = props;
  const gestures = useGestures(state, props.seekOnHorizontalDrag);
  return (
    <div
      className={clsx(
        'absolute inset-0 overflow-hidden text-white',
        props.seekOnHorizontalDrag && (showTitleBar ? 'touch-none' : 'touch-pan-y'),
      )}
      data-swiped={props.seekOnHorizontalDrag || undefined}
      {...gestures}
    >
      <CoverButton cover={cover} />
      {cover.showCover && (
        <div
          className="pointer-events-none absolute inset-0 animate-[fade-in_.2s] *:pointer-events-auto *:absolute"
          {...cover.touch}
        >
          {showTitleBar && !isLock && video && <TitleBar state={state} video={video} />}
          {showTitleBar && (
            <div className="top-1/2 left-3 -translate-y-1/2">
              <LockButton isLocked={isLock} onClick={state.toggleLock} />
            </div>
          )}
          {!isLock && <BottomBar state={state} {...props} />}
        </div>
      )}
      <SeekTip state={state} />
    </div>
  );
});

/** Taps and sideways drags on the picture beside the controls. */
function useGestures(state: VideoControlsState, seeksByDrag: boolean) {
  const start = useRef<{ across: number; isDrag: boolean } | null>(null);
  return {
    onPointerDown(event: PointerEvent) {
      state.cover.follow(event);
      start.current =
        seeksByDrag && isBesideControls(event) ? { across: acrossOf(event), isDrag: false } : null;
    },
    onPointerMove(event: PointerEvent) {
      state.cover.follow(event);
      const { current } = start;
      // A mouse moves without a button held, too.
      if (!current || event.buttons === 0) return;
      const distance = acrossOf(event) - current.across;
      if (!current.isDrag && Math.abs(distance) < SLOP) return;
      if (!current.isDrag) {
        current.isDrag = true;
        event.currentTarget.setPointerCapture(event.pointerId);
        state.startDrag();
      }
      state.drag(distance);
    },
    onLostPointerCapture(event: PointerEvent) {
      if (event.target === event.currentTarget) state.release();
    },
    onClick(event: MouseEvent) {
      if (isBesideControls(event) && !start.current?.isDrag) state.tap();
    },
  };
}

function TitleBar({ state, video }: { state: VideoControlsState; video: Video }) {
  const page = usePage();
  const share = state.cover.keeping(() => StorySheets.share(video));
  return (
    <div className="inset-x-15 top-15 flex items-center gap-8">
      <IconButton icon="video_message/icon_return_white" label="返回" size="size-28" onClick={page.close} />
      <p className="min-w-0 grow truncate text-16 text-shadow-md">{video.title}</p>
      <IconButton icon="video_message/icon_expand" label="分享" size="size-28" onClick={share} />
    </div>
  );
}

const BottomBar = observer(function BottomBar({ state, ...props }: { state: VideoControlsState } & Props) {
  const { isPlaying, duration } = props.controller;
  const time = (seconds: number) => (
    <span className="text-10 tabular-nums">{duration > 0 && DateUtil.durationTransform(seconds)}</span>
  );
  return (
    <div className="inset-x-0 bottom-0 flex items-center gap-8 bg-linear-to-t from-black/50 px-12 pt-16 pb-12 sideways:pb-[calc(12px+var(--safe-bottom))]">
      <IconButton
        icon={isPlaying ? 'video_message/icon_stop' : 'video_message/player_play'}
        label={isPlaying ? '暂停' : '播放'}
        size="size-24"
        onClick={state.togglePlay}
      />
      {time(state.position)}
      <div className="h-15 grow">
        {duration > 0 && (
          <SeekBar
            value={(state.position / duration) * 100}
            progresseight={2}
            indicatorRadius={5}
            trackColor="rgb(255 255 255 / 40%)"
            fillColor="white"
            onValueChanged={({ progress }) => state.aim(progress)}
            onReleased={state.release}
          />
        )}
      </div>
      {time(duration)}
      <IconButton
        icon="video_message/icon_fullscreen"
        label="全屏"
        size="size-24"
        onClick={props.onFullScreen}
      />
    </div>
  );
});

/** In the middle of the screen, over everything. */
const SeekTip = observer(function SeekTip({ state: { seek } }: { state: VideoControlsState }) {
  const app = document.getElementById('app');
  if (!seek || !app) return null;
  return createPortal(
    <div className="pointer-events-none absolute inset-0 z-40 flex items-center justify-center" role="status">
      <div className="flex size-100 flex-col items-center justify-center gap-10 rounded-20 bg-black/50 text-15 text-white tabular-nums">
        {seek.by === 'bar' ? (
          <span className="text-20 leading-none">{DateUtil.durationTransform(seek.target)}</span>
        ) : (
          <svg
            viewBox="0 0 24 24"
            fill="currentColor"
            className={clsx('size-40', seek.by === 'back' && '-scale-x-100')}
          >
            <path d="M4 18V6l8.5 6L4 18Zm9 0V6l8.5 6L13 18Z" />
          </svg>
        )}
        <span className="leading-none">{seek.text}</span>
      </div>
    </div>,
    app,
  );
});
