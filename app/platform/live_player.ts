// Plays one live stream: starts it again when it dies, and rests while nobody can see it.
import { makeAutoObservable } from 'mobx';
import { Lifetime } from '../eventbus/lifetime';
import { isAppHidden } from './app_visibility';
import { FlvScreen } from './flv_screen';
import { type Sounding, sound } from './sound';

/** A stream that shows no new frame for so long is dead, whatever its connection says. */
const STALL = 3000;
/** Slow networks take their time for the first one. */
const FIRST_FRAME = 10_000;
const LOOKS_EVERY = 500;
const LONGEST_PAUSE = 8000;

export interface ScreenEvents {
  /** The first frame of this start. */
  onPicture(): void;
  /** The browser plays without sound until the user asks for it. */
  onSilenced(): void;
  onFailure(): void;
}

/** What shows the stream. Starting and clearing may follow each other at any pace. */
export interface Screen {
  readonly element: HTMLElement | null;
  /** Frames decoded since the start. */
  readonly frames: number;
  start(address: string, events: ScreenEvents): void;
  /** Ends the stream and its connection; the last frame stays in sight. */
  clear(): void;
  unmute(): void;
  dispose(): void;
}

/** The kind of address that browsers can play. */
export const playableKind = 'flv';

export class LivePlayer implements Sounding {
  /** No frame of the chosen stream has been seen yet. */
  isStarting = true;
  /** Paused by the viewer. */
  isPaused = false;
  /** Nobody watches for now. */
  private isResting = false;
  /** Something else plays for now. */
  private isOutplayed = false;
  #wantsSound = false;
  /** Silent since the browser wants a tap first. */
  isSilenced = false;

  /** Asked at each start, since addresses may expire. */
  #address: (() => string) | null = null;
  #isRunning = false;
  /** Starts in a row that have brought no picture. */
  tries = 0;
  readonly #life = new Lifetime();
  #run = new Lifetime();
  readonly #screen: Screen;

  constructor(screen: Screen = new FlvScreen()) {
    this.#screen = screen;
    makeAutoObservable(this, {}, { autoBind: true });
    if (typeof document !== 'undefined') this.#life.listen(document, 'visibilitychange', this.adjust);
  }

  /** To be placed once: playing stops where an element changes its parent. */
  get element(): HTMLElement | null {
    return this.#screen.element;
  }

  /** Plays from now on what `address` says, also if it says the same as before. */
  play(address: () => string): void {
    this.stop();
    this.#address = address;
    this.isStarting = true;
    this.tries = 0;
    this.adjust();
  }

  /** Ends the stream, for good or until `play`. */
  stop(): void {
    this.#address = null;
    this.adjust();
  }

  /** While nobody watches; afterwards the stream goes on by itself. */
  rest(isResting: boolean): void {
    this.isResting = isResting;
    this.adjust();
  }

  togglePause(): void {
    this.isPaused = !this.isPaused;
    this.adjust();
  }

  unmute(): void {
    this.isSilenced = false;
    this.#screen.unmute();
  }

  yieldSound(isSilent: boolean): void {
    this.isOutplayed = isSilent;
    this.adjust();
  }

  dispose(): void {
    this.stop();
    this.#life.end();
    this.#screen.dispose();
  }

  /** Starts or ends the stream as the wishes and the phone stand now. */
  private adjust(): void {
    const wantsSound = this.#address !== null && !this.isPaused && !this.isResting && !isAppHidden();
    if (wantsSound !== this.#wantsSound) {
      this.#wantsSound = wantsSound;
      this.isOutplayed = false;
      if (wantsSound) sound.take(this);
      else sound.give(this);
    }
    const shouldRun = wantsSound && !this.isOutplayed;
    if (shouldRun === this.#isRunning) return;
    this.#isRunning = shouldRun;
    if (shouldRun) this.start();
    else this.end();
  }

  private start(): void {
    const address = this.#address?.();
    if (!address) return;
    let { frames } = this.#screen;
    let patience = FIRST_FRAME;
    this.#screen.start(address, {
      onPicture: this.takePicture,
      onSilenced: this.takeSilence,
      onFailure: this.startAgain,
    });
    this.#run.every(LOOKS_EVERY, () => {
      patience = this.#screen.frames === frames ? patience - LOOKS_EVERY : STALL;
      frames = this.#screen.frames;
      if (patience <= 0) this.startAgain();
    });
  }

  private end(): void {
    this.#run.end();
    this.#screen.clear();
  }

  /** Many viewers lose a stream at the same moment; they mustn't all come back at the same moment. */
  private startAgain(): void {
    this.end();
    const pause = Math.min(250 * 2 ** this.tries, LONGEST_PAUSE) * (0.5 + Math.random());
    this.tries += 1;
    this.#run.after(pause, this.start);
  }

  private takePicture(): void {
    this.isStarting = false;
    this.tries = 0;
  }

  private takeSilence(): void {
    this.isSilenced = true;
  }
}
