// What the controls over a video do: they come and go, can be locked, and seek.
import { makeAutoObservable } from 'mobx';
import { Constant } from '../../constant/constant';
import type { VideoPlayer } from '../../platform/video_player';
import { DateUtil } from '../../utils/date_util';
import { Cover } from './cover';
import { Taps } from '../buttons/taps';

/** How far a finger moves sideways for one second. */
const SECOND = 10;

export interface VideoControlsOptions {
  controller: Pick<
    VideoPlayer,
    'isPlaying' | 'currentPosition' | 'duration' | 'play' | 'playOrPause' | 'seekTo'
  >;
  playOnDoubleTap: boolean;
  seekOnHorizontalDrag: boolean;
  pauseOthersOnPlay: boolean;
  /** After the play button, with `pauseOthersOnPlay`; before a double tap acts, with whether the video plays. */
  onPlayToggle?: (flag: boolean) => void;
  /** With the title bar comes the lock. */
  showTitleBar: boolean;
}

/** Where a finger would seek to. */
interface Seek {
  target: number;
  text: string;
  by: 'bar' | 'forward' | 'back';
}

export class VideoControlsState {
  readonly cover = new Cover(6000);
  seek: Seek | null = null;
  #dragFrom = 0;
  readonly #taps = new Taps(this.cover.hideCover, () => this.tapTwice());
  readonly #options: VideoControlsOptions;

  constructor(options: VideoControlsOptions) {
    this.#options = options;
    makeAutoObservable(this, { cover: false }, { autoBind: true });
  }

  /** Only where it can be unlocked again. */
  get isLock(): boolean {
    return this.#options.showTitleBar && Constant.isLock;
  }

  get position(): number {
    return this.seek?.by === 'bar' ? this.seek.target : this.#options.controller.currentPosition;
  }

  dispose(): void {
    this.#taps.dispose();
    this.cover.dispose();
    if (this.#options.showTitleBar) Constant.isLock = false;
  }

  tap(): void {
    this.#taps.tap();
  }

  togglePlay(): void {
    const { controller, pauseOthersOnPlay, onPlayToggle } = this.#options;
    controller.playOrPause();
    onPlayToggle?.(pauseOthersOnPlay);
  }

  toggleLock(): void {
    Constant.isLock = !Constant.isLock;
    this.cover.delayHideCover();
  }

  /** The finger is on the seek bar. */
  aim(fraction: number): void {
    this.cover.hold();
    const { duration, currentPosition } = this.#options.controller;
    const target = duration * fraction;
    this.seek = { target, text: distanceText(target - currentPosition), by: 'bar' };
  }

  startDrag(): void {
    this.#dragFrom = this.#options.controller.currentPosition;
  }

  /** The finger is so far right of where it began on the picture. */
  drag(distance: number): void {
    const { duration } = this.#options.controller;
    const target = Math.min(duration, Math.max(0, this.#dragFrom + distance / SECOND));
    const isForward = distance > 0;
    const seconds = Math.round(Math.abs(distance) / SECOND);
    this.seek = { target, text: `${isForward ? '+' : '-'}${seconds}s`, by: isForward ? 'forward' : 'back' };
  }

  /** The finger has let go, of the bar or of the picture. */
  release(): void {
    const { seek } = this;
    if (!seek) return;
    this.seek = null;
    this.cover.delayHideCover();
    const { controller } = this.#options;
    controller.seekTo(seek.target);
    if (seek.by !== 'bar' && seek.target < controller.duration) controller.play();
  }

  private tapTwice(): void {
    const { controller, playOnDoubleTap, onPlayToggle } = this.#options;
    onPlayToggle?.(controller.isPlaying);
    if (playOnDoubleTap && !this.isLock) controller.playOrPause();
  }
}

function distanceText(distance: number): string {
  if (Math.abs(distance) < 1) return '0s';
  return `${distance > 0 ? '+' : '-'}${DateUtil.durationTransform(Math.abs(distance))}`;
}
