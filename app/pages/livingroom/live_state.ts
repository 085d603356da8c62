// Whether a room's broadcast runs, pauses or has ended, as the room chat reports it.
import { makeAutoObservable } from 'mobx';
import type { AnchorEntity } from '../../model/anchor_entity';
import { Lifetime } from '../../eventbus/lifetime';
import { countDown } from '../../utils/count_down';
import { RoomCode } from './chat/room_protocol';

/** The portrait room knows pauses, and counts down to another room at its end. */
export type RoomKind = 'portrait' | 'tabbed';

/** In seconds. The anchor's phone then ends the broadcast. */
export const LONGEST_PAUSE = 300;
/** For the news of it. */
const GRACE = 30;

interface Reactions {
  onEnd: () => void;
  onCountedDown: () => void;
  /** The countdown waits. */
  isHeld: () => boolean;
}

export class LiveState {
  liveState: '' | 'active' | 'inactive' = '';
  isPause = false;
  /** A pause ends the stream as well: the next end means nothing more. */
  isPausing = false;
  /** The anchor may have gone on while the chat was cut off: once there is a picture, the pause is over. */
  mayBeBack = false;
  /** The live ended while the viewer watched. */
  isLiveEnd = false;
  countDownSeconds = 5;
  /** How often the anchor has gone live since the room was opened. */
  starts = 0;
  #endPause = () => {};
  readonly #life = new Lifetime();
  readonly #room: AnchorEntity;
  readonly #kind: RoomKind;
  readonly #reactions: Reactions;

  constructor(room: AnchorEntity, kind: RoomKind, reactions: Reactions) {
    this.#room = room;
    this.#kind = kind;
    this.#reactions = reactions;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  /** The stream can be watched. */
  get isOn(): boolean {
    return this.#room.playState && !this.isPause;
  }

  /** There is no broadcast, not even one that pauses. */
  get isOff(): boolean {
    return !this.#room.playState && !this.isPause;
  }

  close(): void {
    this.#life.end();
  }

  take(code: number): void {
    if (this.#kind === 'tabbed') this.takeTabbed(code);
    else this.takePortrait(code);
  }

  private takeTabbed(code: number): void {
    if (code === RoomCode.LIVE && this.isNew('active')) this.start();
    if (code === RoomCode.ENDED && this.isNew('inactive')) this.finish();
  }

  /** The chat may have missed the change before this one, and the room's record brought it. */
  private isNew(state: 'active' | 'inactive'): boolean {
    return this.liveState !== state || this.#room.playState !== (state === 'active');
  }

  private takePortrait(code: number): void {
    if (code === RoomCode.PAUSED) {
      this.leavePause();
      this.isPause = true;
      this.isPausing = true;
      this.#endPause = countDown(this.#life, LONGEST_PAUSE + GRACE, this.takePauseLeft);
      return;
    }
    if (code === RoomCode.ENDED && this.isPausing) {
      this.isPausing = false;
      return;
    }
    // Who comes during a pause hears only of the stream that it ends.
    if (code === RoomCode.ENDED && this.isOff) return;
    this.leavePause();
    if (code === RoomCode.LIVE) {
      this.isLiveEnd = false;
      this.#life.end();
      this.start();
    }
    if (code === RoomCode.ENDED) {
      this.isLiveEnd = true;
      this.countDown();
      this.finish();
    }
  }

  /** After a gap in the chat. Some backends' records have the anchor on the air in every pause. */
  doubtPause(isOnAir: boolean): void {
    this.mayBeBack = this.isPause && isOnAir;
  }

  leavePause(): void {
    this.#endPause();
    this.isPause = false;
    this.isPausing = false;
    this.mayBeBack = false;
  }

  /** The end came while the chat was cut off, as on a phone that slept. The room's record doesn't tell it from a pause. */
  private takePauseLeft(seconds: number): void {
    if (seconds > 0) return;
    const { mayBeBack } = this;
    this.leavePause();
    if (!mayBeBack) this.finish();
  }

  private start(): void {
    this.liveState = 'active';
    this.#room.playState = true;
    this.starts += 1;
  }

  private finish(): void {
    this.liveState = 'inactive';
    this.#room.playState = false;
    this.#reactions.onEnd();
  }

  /** Goes on from the number left when the live had come back in between. */
  private countDown(): void {
    this.#life.after(1000, () => {
      if (this.#reactions.isHeld()) {
        this.countDown();
      } else if (this.countDownSeconds > 1) {
        this.count();
        this.countDown();
      } else {
        this.#reactions.onCountedDown();
      }
    });
  }

  private count(): void {
    this.countDownSeconds -= 1;
  }
}
