// Plays one live stream: starts it again when it dies, goes over to a smaller copy when the line is too slow for it,
// and rests while nobody can see it.
import { makeAutoObservable } from 'mobx';
import { Lifetime } from '../eventbus/lifetime';
import { isAppHidden } from './app_visibility';
import { FlvScreen } from './flv_screen';
import { growingPause } from './growing_pause';
import { type Sounding, sound } from './sound';

/** A stream that shows no new frame for so long is dead, whatever its connection says. */
const STALL = 3000;
/** Slow networks take their time for the first one. */
const FIRST_FRAME = 10_000;
const LOOKS_EVERY = 500;
const LONGEST_PAUSE = 8000;

/** A picture that stands still for so long breaks off, though it may go on by itself. */
const BREAK = 1000;
/** So many breaks within `BREAKS_COUNT_FOR` mean that the line is slower than the stream. */
const BEARABLE_BREAKS = 3;
const BREAKS_COUNT_FOR = 60_000;
/** Later the line may have become better. It is tried only when the stream starts anyway: what plays isn't disturbed. */
const LOWER_FOR = 5 * 60_000;
/** After a pause, a smaller copy comes seconds behind the full stream. Whoever waits for it sees nothing meanwhile. */
const LOWER_COMES_AFTER = 5000;

export interface ScreenEvents {
  /** The first frame of this start. */
  onPicture(): void;
  /** The browser plays without sound until the user asks for it. */
  onSilenced(): void;
  /** `isAway`: the server wasn't even reached. */
  onFailure(isAway?: boolean): void;
}

/** What shows the stream. Starting and clearing may follow each other at any pace. */
export interface Screen {
  readonly element: HTMLElement | null;
  /** Frames decoded since the start. */
  readonly frames: number;
  /** Bytes that have come so far. */
  readonly received: number;
  /** By the phone: headphones were taken out, or it plays nothing without a tap, as iPhones that save power. */
  readonly isStopped: boolean;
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
  /** By the viewer or the phone, until the viewer goes on. */
  isPaused = false;
  /** Nobody watches for now. */
  private isResting = false;
  /** Something else plays for now. */
  private isOutplayed = false;
  #wantsSound = false;
  /** Silent since the browser wants a tap first. */
  isSilenced = false;
  /** The smaller copy is seen, since the line was too slow or the viewer wants it. */
  isLowered = false;

  /** Asked at each start, since addresses may expire. */
  #address: (() => string) | null = null;
  #lowerAddress: (() => string) | null = null;
  #isRunning = false;
  /** Starts in a row that have brought no picture. */
  tries = 0;
  /** When the picture last broke off. */
  #breaks: number[] = [];
  #bearableBreaks = BEARABLE_BREAKS;
  #loweredAt = 0;
  /** Chosen by the viewer. Where there is none, this ends with the first picture of the full stream. */
  #wantsLower = false;
  /** There is a smaller copy: it has been seen. */
  #hasLower = false;
  #playsSince = 0;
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

  /**
   * Plays from now on what `address` says, also if it says the same as before. There may be a smaller copy of it, for
   * slow lines and for those who want it.
   */
  play(address: () => string, lowerAddress: (() => string) | null = null, wantsLower = false): void {
    this.stop();
    this.#address = address;
    this.#lowerAddress = lowerAddress;
    this.#wantsLower = wantsLower;
    this.isLowered ||= wantsLower;
    this.isStarting = true;
    this.#playsSince = performance.now();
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
    // Who has seen nothing yet wants to hear it, too; who has may be watching in silence.
    if (this.isStarting) this.unmute();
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
    const wantsSound = this.#address !== null && !this.isPaused && !this.isResting;
    if (wantsSound !== this.#wantsSound) {
      this.#wantsSound = wantsSound;
      this.isOutplayed = false;
      if (wantsSound) sound.take(this);
      else sound.give(this);
    }
    const shouldRun = wantsSound && !this.isOutplayed && !isAppHidden();
    if (shouldRun === this.#isRunning) return;
    this.#isRunning = shouldRun;
    if (shouldRun) {
      this.tries = 0;
      this.isLowered &&=
        this.#wantsLower || (this.#lowerAddress !== null && performance.now() - this.#loweredAt < LOWER_FOR);
      this.start(this.isLowered);
    } else this.end();
  }

  private start(isLower: boolean): void {
    const address = (isLower ? this.#lowerAddress : this.#address)?.();
    if (!address) return;
    let { frames, received } = this.#screen;
    let stoodStill = 0;
    /** By the phone, which may let it go on a moment later. */
    let stoppedFor = 0;
    let patience = FIRST_FRAME;
    /** The picture comes all the time, only too slowly. Where it stops coming, the smaller copy would as well. */
    let isComing = true;
    this.#screen.start(address, {
      onPicture: () => this.takePicture(isLower),
      onSilenced: this.takeSilence,
      // Without a network it isn't the stream that is missing.
      onFailure: (isAway) => (isAway ? this.startAgain(isLower) : this.startAgain()),
    });
    this.#run.every(LOOKS_EVERY, () => {
      const before = { frames, received };
      ({ frames, received } = this.#screen);
      if (frames !== before.frames) {
        stoodStill = 0;
        stoppedFor = 0;
        patience = STALL;
        isComing = true;
        return;
      }
      stoodStill += LOOKS_EVERY;
      stoppedFor = this.#screen.isStopped ? stoppedFor + LOOKS_EVERY : 0;
      isComing &&= received > before.received && stoppedFor === 0;
      if (stoppedFor >= STALL) this.togglePause();
      else if (stoodStill >= patience && stoppedFor === 0) this.startAgain();
      else if (stoodStill === BREAK && patience === STALL && isComing) this.takeBreak();
    });
  }

  private end(): void {
    this.#run.end();
    this.#screen.clear();
  }

  /**
   * The smaller copy may be missing, or have ended alone: while no picture comes, both are tried in turn. One that was
   * chosen and seen is waited for.
   */
  private startAgain(
    isLower = this.isLowered && (this.tries % 2 === 0 || (this.#wantsLower && this.awaitsLower())),
  ): void {
    this.end();
    const pause = growingPause(this.tries, 250, LONGEST_PAUSE);
    this.tries += 1;
    this.#run.after(pause, () => this.start(isLower));
  }

  private awaitsLower(): boolean {
    return !this.isStarting || (this.#hasLower && performance.now() - this.#playsSince < LOWER_COMES_AFTER);
  }

  private takePicture(isLower: boolean): void {
    this.isStarting = false;
    this.tries = 0;
    if (isLower && !this.isLowered) this.#loweredAt = performance.now();
    if (isLower) this.#bearableBreaks = BEARABLE_BREAKS;
    this.#wantsLower &&= isLower;
    this.#hasLower ||= isLower;
    this.isLowered = isLower;
  }

  private takeBreak(): void {
    if (this.isLowered || !this.#lowerAddress) return;
    const now = performance.now();
    this.#breaks = [...this.#breaks.filter((at) => now - at < BREAKS_COUNT_FOR), now];
    if (this.#breaks.length < this.#bearableBreaks) return;
    this.#breaks = [];
    // Not every stream has a smaller copy. If no picture comes, the next start is that of the full one again.
    this.#bearableBreaks *= 2;
    this.startAgain(true);
  }

  private takeSilence(): void {
    this.isSilenced = true;
  }
}
