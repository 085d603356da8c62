// Keeps a connection to a chat service: replaces it when it goes quiet, greets on each new one, and writes each line
// once. What may still wait in a replaced one is heard before the next. Runs in `connection_worker.ts`; what it needs
// to know of a service are its options.
import { FormerConnection } from './former_connection';
import { growingPause } from './growing_pause';
import { type Frame, type Listener, ServiceSocket, type Tell, type WhenTaken } from './service_socket';
import { Voice } from './voice';

export interface ConnectionOptions {
  /** Empty while nobody knows it. */
  address: string;
  /** Offered as the socket's protocol: the services read from it whom or what the connection is for. Any text. */
  protocol: string;
  /** Milliseconds from one "im.health" to the next. A service that is silent for two of them is given up. */
  healthEvery: number;
  /** Frames that answer each "im.connect"; "im.health" follows them by itself. */
  greeting: string[];
  farewell?: string;
  /** However often a user connects, no connection ends another. */
  takesEveryLogin?: boolean;
  /** What it says counts as delivered with the second "im.health" after it, and is said again until then. */
  repeatsUndelivered?: boolean;
}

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

/** So many connections in a row that ended before the service had said anything are a reason for doubt. */
const FIRST_DOUBT = 3;

export class KeepAlive {
  private socket: ServiceSocket | null = null;
  /** The service has said "im.connect" and was greeted. */
  private stands = false;
  private waiting: Waiting[] = [];
  /** Of the present connection. While others before it are heard, nothing is written to it either. */
  private voice: Voice | null = null;
  private readonly voices: Voice[] = [];
  private readonly formers: FormerConnection[] = [];
  private timer: ReturnType<typeof setInterval> | undefined;
  private lastTick = 0;
  /** Since when an answer is awaited: the socket's opening, the end of its handshake or of storing, the latest answer. */
  private waitsSince = 0;
  private stoodAt = 0;
  /** The time in the service's latest answer, and what the last tick saw of it. */
  private healthTime: unknown = null;
  private lastHealthTime: unknown = null;
  private isLate = false;
  /** When it last said anything else. */
  private talkedAt = 0;
  /** Connections in a row that didn't come or broke soon, and those that the service ended soon. */
  private failures = 0;
  private dismissals = 0;
  private refusals = 0;
  private nextDoubt = FIRST_DOUBT;

  /**
   * `onDoubt`: the service lets nobody in; perhaps it only refuses this one. Told less and less often.
   * `whenTaken`: no "im.health" goes out before what has come is stored.
   */
  constructor(
    private options: ConnectionOptions,
    private readonly onText: (text: string) => void,
    private readonly onDoubt: () => void = () => {},
    private readonly whenTaken: WhenTaken = (act) => act(),
  ) {}

  open(): void {
    if (!this.options.address) return;
    // Armed first, so that a connection that can't even be tried is tried again.
    this.startTicks();
    this.replace();
    this.healthTime = null;
    this.lastHealthTime = null;
    this.isLate = false;
    this.waitsSince = Date.now();
    const listener: Listener = {
      onOpen: () => {
        this.waitsSince = Date.now();
        this.startTicks();
      },
      onText: (frameText, frame) => this.take(frameText, frame),
      onClose: (wasClean) => {
        if (!this.stands) this.countRefusal();
        // A network that breaks, or a server that goes down, says no goodbye.
        this.openLater(this.stands && wasClean && !this.options.takesEveryLogin);
      },
    };
    const { address, protocol } = this.options;
    this.socket = new ServiceSocket(address, protocol, listener, this.whenTaken);
    this.voice = new Voice(this.voices, this.onText);
  }

  /** From now on, somebody else speaks here. What still waits was the other's. */
  greetAnew(greeting: string[]): void {
    this.options = { ...this.options, greeting };
    const waiting = this.waiting.splice(0);
    this.open();
    for (const { tell } of waiting) tell(false);
  }

  /** The service is somewhere else, or its address is known only now. What still waits goes there. */
  moveTo(address: string): void {
    this.options = { ...this.options, address };
    this.open();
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
    this.failWaiting();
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
    for (const former of this.formers.slice()) former.end();
    if (this.stands && this.options.farewell) socket?.write(this.options.farewell);
    this.giveUp();
    for (const { tell } of this.waiting.splice(0)) tell(false);
    if (socket) socket.whenClosed(onClosed);
    else onClosed();
  }

  private put(waiting: Waiting): void {
    this.waiting.push(waiting);
    if (this.stands) this.flush();
    else this.wake();
    if (!this.socket) this.failWaiting();
  }

  private flush(): void {
    while (this.voice?.hasTurn && this.socket?.isOpen) {
      const next = this.waiting.shift();
      if (!next) return;
      this.socket.write(next.text);
      if (next.needsProof) this.socket.prove(next.tell);
      else next.tell(true);
    }
  }

  private startTicks(): void {
    clearInterval(this.timer);
    this.lastTick = Date.now();
    this.timer = setInterval(() => this.tick(), this.options.healthEvery);
  }

  private tick(): void {
    const pause = Date.now() - this.lastTick;
    this.lastTick = Date.now();
    // While it slept, the service has probably given it up; a question would only cost another tick.
    if (this.stands && pause >= SLEPT) {
      this.open();
      return;
    }
    if (this.socket?.isHeldBack) {
      // It hasn't been asked anything yet.
      this.waitsSince = Date.now();
      return;
    }
    const isSilent = this.lastHealthTime === this.healthTime;
    // What came during a sleep is heard after the tick that follows it.
    const isHeard = pause < 2 * this.options.healthEvery;
    if (isSilent && isHeard && this.isPatienceOver) {
      this.openLater();
      return;
    }
    this.isLate = isSilent;
    this.lastHealthTime = this.healthTime;
    if (this.stands) this.socket?.askForLife();
  }

  private get isPatienceOver(): boolean {
    const wait = Date.now() - this.waitsSince;
    if (this.healthTime === null) return wait >= PATIENCE;
    // One answer may be late: a host or a phone is busy at times, and a new connection costs both more. So may others
    // while the service goes on talking: what it says until the next connection stands would be lost.
    const isMute = Date.now() - this.talkedAt >= 2 * this.options.healthEvery;
    return this.isLate && (isMute || wait >= 2 * PATIENCE);
  }

  private take(frameText: string, frame: Frame | null): void {
    if (frame?.id !== 'im.health') this.talkedAt = Date.now();
    else if (frame.time !== this.healthTime) {
      this.healthTime = frame.time;
      this.waitsSince = Date.now();
    }
    if (frame?.id === 'im.connect') {
      for (const text of this.options.greeting) this.socket?.write(text);
      this.socket?.askForLife();
      this.stands = true;
      this.stoodAt = Date.now();
      [this.refusals, this.nextDoubt] = [0, FIRST_DOUBT];
    }
    this.voice?.say(frameText);
    if (frame?.id === 'im.connect') {
      this.socket?.skip(this.formers.at(-1)?.giveWayTo(frame.uid) ?? []);
      // Whoever hears that a text went out knows by now on which connection.
      this.flush();
    }
  }

  /** The present one makes way for another; if it stood, what waits in it is heard. */
  private replace(): void {
    const { socket, voice } = this;
    if (!socket || !voice || !this.stands) {
      this.giveUp();
      return;
    }
    this.socket = null;
    this.stands = false;
    const former = new FormerConnection(socket, voice, () => {
      this.formers.splice(this.formers.indexOf(former), 1);
      if (this.stands) this.flush();
    });
    this.formers.push(former);
  }

  private giveUp(): void {
    const { socket } = this;
    if (!socket) return;
    this.socket = null;
    this.stands = false;
    this.voice?.end();
    socket.close();
  }

  /** There is no attempt to connect that they could wait for. */
  private failWaiting(): void {
    const failed = this.waiting.filter(({ isPatient }) => !isPatient);
    this.waiting = this.waiting.filter(({ isPatient }) => isPatient);
    for (const { tell } of failed) tell(false);
  }

  /** Many phones are refused at the same moment, when a service restarts: few of them doubt then, and not at once. */
  private countRefusal(): void {
    this.refusals += 1;
    if (this.refusals < this.nextDoubt) return;
    this.nextDoubt *= 2;
    this.onDoubt();
  }
}
