// One connection to a chat service: what is said on it, and which of the texts written to it the service has for sure.
import { type RecordOf, any_, readOr, record, text } from '../model/codec';
import { toProtocol } from './socket_protocol';

export type Tell = (isDone: boolean) => void;
/** Runs `act` once all that was heard until now is safe. */
export type WhenTaken = (act: () => void) => void;

const HEALTH = JSON.stringify({ id: 'im.health' });

/**
 * `time` is only in the answers to "im.health", where it moves on; some services tell it in whole seconds. `uid` is the
 * name of a connection: "im.connect" tells it to the connection itself, "im.new" to the others of its room.
 */
const Frame = record('frame', { id: text, time: any_, uid: any_ });
export type Frame = RecordOf<typeof Frame>;

/** Who hears the connection. `frame` is null where the text is none. */
export interface Listener {
  onOpen?(): void;
  onText(frameText: string, frame: Frame | null): void;
  onClose(wasClean: boolean): void;
}

export class ServiceSocket {
  private readonly socket: WebSocket;
  /** Written, but perhaps to a dead connection. The asked ones are proved by the next sign of life. */
  private unproved: { tell: Tell; isAsked: boolean }[] = [];
  /** A sign of life is under way: the service counts on being asked for one at a time. */
  private isAsking = false;
  /** It waits for whoever still has to take what came before. */
  isHeldBack = false;
  /** Texts that were heard elsewhere already, in their order. */
  private known: string[] = [];

  constructor(
    address: string,
    protocol: string,
    public listener: Listener | null,
    private readonly whenTaken: WhenTaken,
  ) {
    this.socket = new WebSocket(address, toProtocol(protocol));
    this.socket.addEventListener('open', () => this.listener?.onOpen?.());
    this.socket.addEventListener('close', ({ wasClean }) => this.listener?.onClose(wasClean));
    this.socket.addEventListener('message', ({ data }: MessageEvent<unknown>) => {
      if (typeof data === 'string') this.take(data);
    });
  }

  /** One that is closing takes texts and drops them. */
  get isOpen(): boolean {
    return this.socket.readyState === WebSocket.OPEN;
  }

  write(line: string): void {
    this.socket.send(line);
  }

  /** Tells once the service has all that was written until now, and all that it had said by then is heard. */
  prove(tell: Tell): void {
    this.unproved.push({ tell, isAsked: false });
    this.askForLife();
  }

  askForLife(): void {
    if (this.isAsking) return;
    this.isAsking = true;
    this.isHeldBack = true;
    this.whenTaken(() => {
      this.isHeldBack = false;
      for (const each of this.unproved) each.isAsked = true;
      this.write(HEALTH);
    });
  }

  /** What comes next was heard elsewhere already. */
  skip(texts: string[]): void {
    this.known = texts;
  }

  /** Nothing more is heard of it. What isn't proved by now never will be. */
  close(): void {
    this.listener = null;
    this.socket.close();
    for (const { tell } of this.unproved.splice(0)) tell(false);
  }

  /** Runs `act` once the last words are out. */
  whenClosed(act: () => void): void {
    this.socket.addEventListener('close', act);
  }

  private take(frameText: string): void {
    const frame = readOr(null, () => Frame.fromText(frameText));
    if (frame?.id === 'im.health') this.takeLife();
    const place = this.known.indexOf(frameText);
    if (place < 0) this.listener?.onText(frameText, frame);
    else this.known.splice(0, place + 1);
  }

  private takeLife(): void {
    this.isAsking = false;
    const proved = this.unproved.filter(({ isAsked }) => isAsked);
    this.unproved = this.unproved.filter(({ isAsked }) => !isAsked);
    for (const { tell } of proved) tell(true);
    if (this.unproved.length > 0) this.askForLife();
  }
}
