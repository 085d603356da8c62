// Plays a video that has a beginning and an end: short videos, and those of chats.
import { makeAutoObservable } from 'mobx';
import { Lifetime } from '../eventbus/lifetime';
import { type Sounding, sound } from './sound';

export class VideoPlayer implements Sounding {
  /** To be placed once: playing stops where an element changes its parent. */
  readonly element = document.createElement('video');
  isPlaying = false;
  /** In seconds. */
  currentPosition = 0;
  /** 0 until it is known. */
  duration = 0;
  readonly #life = new Lifetime();

  constructor() {
    makeAutoObservable(this, { element: false }, { autoBind: true });
    this.element.playsInline = true;
    for (const change of ['play', 'pause', 'ended', 'timeupdate', 'seeking', 'durationchange', 'emptied']) {
      this.#life.listen(this.element, change, this.read);
    }
  }

  /** Plays at once, unless the browser refuses. */
  setSource(address: string): void {
    this.element.src = address;
    this.play();
  }

  play(): void {
    this.element.play().catch(() => {
      // Refused without a tap, or replaced meanwhile: the video stays paused, as the controls show.
    });
  }

  pause(): void {
    this.element.pause();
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
    sound.give(this);
    this.#life.end();
    this.element.pause();
    this.element.removeAttribute('src');
    this.element.load();
    this.element.remove();
  }

  private read(): void {
    const { paused, ended, currentTime, duration } = this.element;
    const isPlaying = !paused && !ended;
    if (isPlaying !== this.isPlaying) {
      this.isPlaying = isPlaying;
      if (isPlaying) sound.take(this);
      else sound.give(this);
    }
    this.currentPosition = currentTime;
    this.duration = Number.isFinite(duration) ? duration : 0;
  }
}
