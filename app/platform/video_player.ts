// Plays a video that has a beginning and an end: short videos, and those of chats.
import { makeAutoObservable } from 'mobx';
import { Lifetime } from '../eventbus/lifetime';
import { type Sounding, sound } from './sound';

export class VideoPlayer implements Sounding {
  readonly element = document.createElement('video');
  isPlaying = false;
  /** The present video can be seen. */
  hasPicture = false;
  isBroken = false;
  /** In seconds. */
  currentPosition = 0;
  /** 0 until it is known. */
  duration = 0;
  readonly #life = new Lifetime();
  /** Where it is shown, and where it comes back to. */
  readonly #places: HTMLElement[] = [];

  constructor() {
    makeAutoObservable(this, { element: false }, { autoBind: true });
    this.element.playsInline = true;
    for (const change of [
      'play',
      'pause',
      'ended',
      'timeupdate',
      'seeking',
      'durationchange',
      'loadeddata',
      'emptied',
      'error',
    ]) {
      this.#life.listen(this.element, change, this.read);
    }
  }

  /**
   * Shows it there until the answer is called. A browser doesn't stop a video that changes its place, as long as it
   * has the next one in the same step.
   */
  showIn(place: HTMLElement): () => void {
    this.#places.push(place);
    place.prepend(this.element);
    return () => {
      const isShown = this.#places.at(-1) === place;
      this.#places.splice(this.#places.lastIndexOf(place), 1);
      if (isShown) this.#places.at(-1)?.prepend(this.element);
    };
  }

  /** Plays at once, unless the browser refuses. */
  setSource(address: string): void {
    this.hasPicture = false;
    this.element.src = address;
    this.play();
  }

  /** Ends the present video. Done during a tap, it also wins the right to play the next one later. */
  clear(): void {
    this.hasPicture = false;
    this.element.pause();
    this.element.removeAttribute('src');
    this.element.load();
    this.read();
  }

  play(): void {
    this.element.play().catch(() => {
      // Refused without a tap, or replaced meanwhile: the video stays paused, as the controls show.
    });
    this.read();
  }

  pause(): void {
    this.element.pause();
    this.read();
  }

  /** The present picture, to stand where the video was. */
  photograph(): HTMLCanvasElement | null {
    const { videoWidth: width, videoHeight: height } = this.element;
    if (!this.hasPicture) return null;
    const still = Object.assign(document.createElement('canvas'), { width, height });
    still.getContext('2d')?.drawImage(this.element, 0, 0);
    return still;
  }

  playOrPause(): void {
    if (this.isPlaying) this.pause();
    else this.play();
  }

  yieldSound(isSilent: boolean): void {
    if (isSilent) this.pause();
  }

  seekTo(seconds: number): void {
    this.element.currentTime = seconds;
    this.read();
  }

  dispose(): void {
    this.#life.end();
    this.clear();
    this.element.remove();
  }

  private read(): void {
    const { paused, ended, currentTime, duration, readyState, error } = this.element;
    const isPlaying = !paused && !ended;
    if (isPlaying !== this.isPlaying) {
      this.isPlaying = isPlaying;
      if (isPlaying) sound.take(this);
      else sound.give(this);
    }
    this.hasPicture ||= readyState >= HTMLMediaElement.HAVE_CURRENT_DATA;
    this.isBroken = error !== null;
    this.currentPosition = currentTime;
    this.duration = Number.isFinite(duration) ? duration : 0;
  }
}

/** Has the browser fetch the beginning of a video, so that a player that gets the same address starts at once. */
export class VideoAhead {
  readonly #element = document.createElement('video');

  constructor() {
    this.#element.muted = true;
    this.#element.preload = 'auto';
  }

  fetch(address: string): void {
    this.#element.src = address;
  }

  dispose(): void {
    this.#element.removeAttribute('src');
    this.#element.load();
  }
}
