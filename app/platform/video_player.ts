// Plays a video that has a beginning and an end: short videos, and those of chats. While the app is out of sight it
// stands still.
import { makeAutoObservable, runInAction } from 'mobx';
import { Lifetime } from '../eventbus/lifetime';
import { isAppHidden } from './app_visibility';
import { type Sounding, sound } from './sound';

/** So long (s) WebKit may play before it knows how large the picture is. */
const PICTURE_COMES = 0.5;

const CHANGES = [
  'play',
  'pause',
  'ended',
  'timeupdate',
  'seeking',
  'durationchange',
  'loadeddata',
  'resize',
  'emptied',
  'error',
];

export class VideoPlayer implements Sounding {
  /** Another one, after `setSource` with what was fetched ahead. */
  element = document.createElement('video');
  /** Loads what will probably be played next. */
  #ahead: HTMLVideoElement | null = null;
  /** Also while only the hidden app holds it up. */
  isPlaying = false;
  /** The present video can be seen. */
  hasPicture = false;
  isBroken = false;
  /** The browser wants a tap first. */
  isRefused = false;
  /** In seconds. */
  currentPosition = 0;
  /** 0 until it is known. */
  duration = 0;
  #goesOnInSight = false;
  /** Where a video goes on that hasn't begun yet. WebKit stands still when it is told before it has anything of it. */
  #from = 0;
  readonly #life = new Lifetime();
  /** Where it is shown, and where it comes back to. */
  readonly #places: HTMLElement[] = [];

  constructor() {
    makeAutoObservable(this, { element: false }, { autoBind: true });
    this.prepare(this.element);
    this.#life.listen(document, 'visibilitychange', this.followApp);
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

  /** Has its beginning ready, so that `setSource` with the same address plays it at once. */
  fetchAhead(address: string): void {
    this.#ahead ??= this.prepare(document.createElement('video'));
    this.#ahead.preload = 'auto';
    this.#ahead.src = address;
  }

  /** Plays at once, unless the browser refuses. */
  setSource(address: string): void {
    this.hasPicture = false;
    this.#from = 0;
    if (this.#ahead?.getAttribute('src') === address && !this.#ahead.error) this.swap(this.#ahead);
    else this.element.src = address;
    this.play();
  }

  /** Ends the present video. Done during a tap, it also wins the right to play the next one later. */
  clear(): void {
    this.hasPicture = false;
    this.#from = 0;
    this.#goesOnInSight = false;
    release(this.element);
    this.read();
  }

  play(): void {
    this.#goesOnInSight = isAppHidden();
    if (!this.#goesOnInSight) void this.tryToPlay(this.element);
    this.read();
  }

  pause(): void {
    this.#goesOnInSight = false;
    this.element.pause();
    this.read();
  }

  private followApp(): void {
    if (!this.isPlaying) return;
    if (isAppHidden()) {
      this.#goesOnInSight = true;
      this.element.pause();
    } else this.play();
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
    if (this.hasPicture) this.element.currentTime = seconds;
    else this.#from = seconds;
    this.read();
  }

  dispose(): void {
    this.#life.end();
    this.clear();
    this.element.remove();
    if (this.#ahead) release(this.#ahead);
  }

  private async tryToPlay(element: HTMLVideoElement): Promise<void> {
    this.isRefused = false;
    const outcome = await element.play().catch((fault: unknown) => fault);
    // Otherwise it plays, or was replaced or paused meanwhile.
    const isRefused = outcome instanceof DOMException && outcome.name === 'NotAllowedError';
    if (!isRefused || element !== this.element) return;
    if (this.#ahead && !this.#ahead.src) {
      // Some browsers let only those play that a tap has started once, such as the one before.
      const { src } = element;
      this.swap(this.#ahead);
      this.element.src = src;
      // The one that was refused isn't asked again.
      this.#ahead = null;
      await this.tryToPlay(this.element);
    } else runInAction(() => (this.isRefused = true));
    this.read();
  }

  private prepare(element: HTMLVideoElement): HTMLVideoElement {
    element.playsInline = true;
    for (const change of CHANGES) this.#life.listen(element, change, this.read);
    return element;
  }

  /** The other one takes the place, and the present one waits for the next video. */
  private swap(next: HTMLVideoElement): void {
    const { element } = this;
    next.loop = element.loop;
    element.replaceWith(next);
    this.element = next;
    this.#ahead = element;
    release(element);
  }

  private read(): void {
    const hasBegun = this.element.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA;
    if (hasBegun && this.#from > 0) {
      this.element.currentTime = this.#from;
      this.#from = 0;
    }
    const isSized = this.element.videoWidth > 0;
    // Where they can't decode the picture, browsers play the sound alone.
    const isBlind = hasBegun && !isSized && playedFor(this.element) > PICTURE_COMES;
    if (isBlind) this.element.pause();
    const { paused, ended, currentTime, duration, error } = this.element;
    this.isBroken = error !== null || isBlind;
    const isPlaying = (!paused || this.#goesOnInSight) && !ended && !this.isBroken;
    if (isPlaying !== this.isPlaying) {
      this.isPlaying = isPlaying;
      if (isPlaying) sound.take(this);
      else sound.give(this);
    }
    // What it begins with isn't shown while it looks for its place.
    this.hasPicture ||= hasBegun && isSized && !this.element.seeking;
    this.currentPosition = this.#from || currentTime;
    this.duration = Number.isFinite(duration) ? duration : 0;
  }
}

function playedFor({ played }: HTMLVideoElement): number {
  return played.length > 0 ? played.end(0) - played.start(0) : 0;
}

function release(element: HTMLVideoElement): void {
  element.pause();
  element.removeAttribute('src');
  element.load();
}
