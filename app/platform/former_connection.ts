// A connection that another one replaces while it still stands. The service may never say again what waits in it,
// so it is heard until the other one stands and nothing more can come that only this one tells.
import type { Frame, Listener, ServiceSocket } from './service_socket';
import type { Voice } from './voice';

/** Milliseconds of silence after which it is dead: while the other one stands, and while it doesn't. */
const QUIET = 1000;
const PATIENCE = 15_000;
/** They are measured in so many parts: a phone that sleeps again has only lost one of them when it wakes up. */
const BEATS = 4;

export class FormerConnection implements Listener {
  private readonly told: { text: string; newcomer: unknown }[] = [];
  private timer: ReturnType<typeof setTimeout> | undefined;
  /** What the service calls the other one, once that stands. */
  private successor: { uid: unknown } | null = null;

  constructor(
    private readonly socket: ServiceSocket,
    private readonly voice: Voice,
    private readonly onEnd: () => void,
  ) {
    socket.listener = this;
    this.wait();
  }

  onText(text: string, frame: Frame | null): void {
    this.wait();
    const newcomer = frame?.id === 'im.new' ? frame.uid : null;
    // From here on, the other one is told the same.
    if (newcomer !== null && newcomer === this.successor?.uid) {
      this.end();
      return;
    }
    this.told.push({ text, newcomer });
    this.voice.say(text);
  }

  onClose(): void {
    this.end();
  }

  /** The other one stands. Gives what was heard here, and will come there as well. */
  giveWayTo(uid: unknown): string[] {
    // One that broke at once: this one is heard until then.
    if (this.successor) return [];
    this.successor = { uid };
    const entry = uid === null ? -1 : this.told.findIndex(({ newcomer }) => newcomer === uid);
    if (entry >= 0) {
      this.end();
      return this.told.slice(entry + 1).map(({ text }) => text);
    }
    this.wait();
    this.socket.prove((isProved) => isProved && this.end());
    return [];
  }

  end(): void {
    clearTimeout(this.timer);
    this.socket.close();
    this.voice.end();
    this.onEnd();
  }

  private wait(beats = BEATS): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(
      () => (beats > 1 ? this.wait(beats - 1) : this.end()),
      (this.successor ? QUIET : PATIENCE) / BEATS,
    );
  }
}
