// Keeps a connection to a chat service: replaces it when it goes quiet, greets on each new one, and writes each
// line once. Runs in `connection_worker.ts`; what it needs to know of a service are its options.
import { any_, readOr, record, text } from '../model/codec';
import { growingPause } from './growing_pause';
import { toProtocol } from './socket_protocol';

export interface ConnectionOptions {
  address: string;
  /** Offered as the socket's protocol: the services read from it whom or what the connection is for. Any text. */
  protocol: string;
  /** Milliseconds from one "im.health" to the next. A service that hasn't answered after two of them is given up. */
  healthEvery: number;
  /** Frames that answer each "im.connect"; "im.health" follows them by itself. */
  greeting: string[];
  farewell?: string;
}

type Tell = (isDone: boolean) => void;

interface Waiting {
  text: string;
  tell: Tell;
  /** Stays until there is a connection; others wait for one attempt to connect only. */
  isPatient?: boolean;
  /** `tell` waits until the service has answered something that was written after it. */
  needsProof?: boolean;
}

/**
 * Milliseconds that a handshake may take, and after it the first answer: longer than any later one on a slow network,
 * and where thousands come at the same moment.
 */
const PATIENCE = 15_000;
/** Milliseconds without a tick after which the phone must have slept. */
const SLEPT = 20_000;

/** Between two attempts, in milliseconds; doubled each time. */
const FIRST_PAUSE = 1000;
const LONGEST_PAUSE = 8000;
/** A connection that stood for so long has lasted: the next attempts begin with the first pause again. */
const LASTING = 60_000;
/**
 * A service may take one login only, and end the older. Two phones would throw each other out for ever, unless the one
 * that is thrown out again and again stays away for so long.
 */
const LONGEST_ABSENCE = 300_000;

const HEALTH = JSON.stringify({ id: 'im.health' });
/** `time` is only in the answers to "im.health", where it is another one each time. */
const Frame = record('frame', { id: text, time: any_ });

export class KeepAlive {
  private socket: WebSocket | null = null;
  /** The service has said "im.connect" and was greeted. */
  private stands = false;
  private waiting: Waiting[] = [];
  /** Written, but perhaps to a dead connection. The asked ones are proved by the next sign of life. */
  private unproved: { tell: Tell; isAsked: boolean }[] = [];
  /** A sign of life is under way: the service counts on being asked for one at a time. */
  private isAsking = false;
  private timer: ReturnType<typeof setInterval> | undefined;
  private lastTick = 0;
  /** When the socket was opened, and when its handshake was done. */
  private beganAt = 0;
  private stoodAt = 0;
  /** The time in the service's latest answer, and what the last tick saw of it. */
  private healthTime: unknown = null;
  private lastHealthTime: unknown = null;
  private isLate = false;
  /** Connections in a row that didn't come or broke soon, and those that the service ended soon. */
  private failures = 0;
  private dismissals = 0;

  constructor(
    private readonly options: ConnectionOptions,
    private readonly onText: (text: string) => void,
  ) {}

  open(): void {
    // Armed first, so that a connection that can't even be tried is tried again.
    this.startTicks();
    this.giveUp();
    this.healthTime = null;
    this.lastHealthTime = null;
    this.isLate = false;
    this.beganAt = Date.now();
    const socket = new WebSocket(this.options.address, toProtocol(this.options.protocol));
    this.socket = socket;
    // What a replaced socket still says is of no interest.
    const listen = <E extends Event>(type: string, handle: (event: E) => void) =>
      socket.addEventListener(type, (event) => {
        if (this.socket === socket) handle(event as E);
      });
    listen('open', () => {
      this.beganAt = Date.now();
      this.startTicks();
    });
    // A network that breaks, or a server that goes down, says no goodbye.
    listen('close', ({ wasClean }: CloseEvent) => this.openLater(this.stands && wasClean));
    listen('message', ({ data }: MessageEvent<unknown>) => {
      if (typeof data === 'string') this.take(data);
    });
  }

  /** Somebody looks, or writes, or there is a network again: no reason to wait any longer. */
  wake(): void {
    if (!this.socket && this.timer !== undefined) this.open();
  }

  private openLater(isDismissed = false): void {
    if (this.stands && Date.now() - this.stoodAt >= LASTING) [this.failures, this.dismissals] = [0, 0];
    const pause = isDismissed
      ? growingPause(this.dismissals++, FIRST_PAUSE, LONGEST_ABSENCE)
      : growingPause(this.failures++, FIRST_PAUSE, LONGEST_PAUSE);
    clearInterval(this.timer);
    this.timer = setTimeout(() => this.open(), pause);
    this.giveUp();
  }

  /** Writes a text once, on this connection or on the first that stands. Tells whether the service has it for sure. */
  say(line: string, tell: Tell = () => {}): void {
    this.put({ text: line, tell, isPatient: true, needsProof: true });
  }

  /** Writes a text once. Tells whether it went out, which it doesn't if the attempt to connect fails. */
  write(line: string, tell: Tell): void {
    this.put({ text: line, tell });
  }

  /** Writes a text once. Tells whether the service has it for sure. */
  deliver(line: string, tell: Tell): void {
    this.put({ text: line, tell, needsProof: true });
  }

  /** Runs `onClosed` once the last words are out. */
  close(onClosed = () => {}): void {
    clearInterval(this.timer);
    this.timer = undefined;
    const { socket } = this;
    if (this.stands && this.options.farewell) socket?.send(this.options.farewell);
    this.giveUp();
    this.failWrites();
    if (socket) socket.addEventListener('close', () => onClosed());
    else onClosed();
  }

  private put(waiting: Waiting): void {
    this.waiting.push(waiting);
    if (this.stands) this.flush();
    else this.wake();
  }

  private flush(): void {
    // A socket that is closing takes texts and drops them.
    while (this.socket?.readyState === WebSocket.OPEN) {
      const next = this.waiting.shift();
      if (!next) return;
      this.socket.send(next.text);
      if (next.needsProof) {
        this.unproved.push({ tell: next.tell, isAsked: false });
        this.askForLife();
      } else next.tell(true);
    }
  }

  private askForLife(): void {
    if (this.isAsking) return;
    this.isAsking = true;
    for (const each of this.unproved) each.isAsked = true;
    this.socket?.send(HEALTH);
  }

  private takeLife(): void {
    this.isAsking = false;
    const proved = this.unproved.filter(({ isAsked }) => isAsked);
    this.unproved = this.unproved.filter(({ isAsked }) => !isAsked);
    for (const { tell } of proved) tell(true);
    if (this.unproved.length > 0) this.askForLife();
  }

  private startTicks(): void {
    clearInterval(this.timer);
    this.lastTick = Date.now();
    this.timer = setInterval(() => this.tick(), this.options.healthEvery);
  }

  private tick(): void {
    const isAwake = Date.now() - this.lastTick < SLEPT;
    this.lastTick = Date.now();
    // While it slept, the service gave it up; a question would only cost another tick.
    if (!isAwake) {
      this.open();
      return;
    }
    if (this.healthTime === null && Date.now() - this.beganAt < PATIENCE) return;
    if (this.lastHealthTime === this.healthTime) {
      // One answer may be late: a host or a phone is busy at times, and a new connection costs both more.
      if (this.isLate || this.healthTime === null) this.openLater();
      else this.isLate = true;
      return;
    }
    this.isLate = false;
    this.lastHealthTime = this.healthTime;
    this.askForLife();
  }

  private take(frameText: string): void {
    const frame = readOr(null, () => Frame.fromText(frameText));
    if (frame?.id === 'im.connect') {
      for (const text of this.options.greeting) this.socket?.send(text);
      this.askForLife();
      this.stands = true;
      this.stoodAt = Date.now();
    }
    if (frame?.id === 'im.health') {
      this.healthTime = frame.time;
      this.takeLife();
    }
    this.onText(frameText);
    // Whoever hears that a text went out knows by now on which connection.
    if (frame?.id === 'im.connect') this.flush();
  }

  private giveUp(): void {
    const { socket } = this;
    if (!socket) return;
    this.socket = null;
    this.stands = false;
    socket.close();
    this.failWrites();
  }

  private failWrites(): void {
    const failed = [...this.unproved, ...this.waiting.filter(({ isPatient }) => !isPatient)];
    this.waiting = this.waiting.filter(({ isPatient }) => isPatient);
    this.unproved = [];
    this.isAsking = false;
    for (const { tell } of failed) tell(false);
  }
}
