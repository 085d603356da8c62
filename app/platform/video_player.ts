// Plays a video that has a beginning and an end: short videos, and those of chats.
import { makeAutoObservable } from 'mobx';
import { Lifetime } from '../eventbus/lifetime';

const players = new Set<VideoPlayer>();

export class VideoPlayer {
  /** To be placed once: playing stops where an element changes its parent. */
  readonly element = document.createElement('video');
  isPlaying = false;
  /** In seconds. */
  currentPosition = 0;
  /** 0 until it is known. */
  duration = 0;
  private readonly life = new Lifetime();

  constructor() {
    makeAutoObservable<this, 'life'>(this, { element: false, life: false }, { autoBind: true });
    players.add(this);
    this.element.playsInline = true;
    for (const change of ['play', 'pause', 'ended', 'timeupdate', 'seeking', 'durationchange', 'emptied']) {
      this.life.listen(this.element, change, this.read);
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

  playOrPause({ pausesOthers = false } = {}): void {
    if (this.isPlaying) {
      this.pause();
      return;
    }
    if (pausesOthers) {
      for (const player of players) if (player !== this) player.pause();
    }
    this.play();
  }

  seekTo(seconds: number): void {
    this.element.currentTime = seconds;
    this.read();
  }

  dispose(): void {
    players.delete(this);
    this.life.end();
    this.element.pause();
    this.element.removeAttribute('src');
    this.element.load();
    this.element.remove();
  }

  private read(): void {
    const { paused, ended, currentTime, duration } = this.element;
    this.isPlaying = !paused && !ended;
    this.currentPosition = currentTime;
    this.duration = Number.isFinite(duration) ? duration : 0;
  }
}
