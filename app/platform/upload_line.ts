// Brings a recording to the host, piece by piece and only as fast as the network takes it. What a socket has been given
// can't be taken back: after an end it would stay on the air for as long as it is on its way.
import { ARRIVED } from './publish_protocol';

/** Bytes that may be under way beside those of a second, to find out how many the network takes. */
const AHEAD = 32 * 1024;
const SECOND = 1000;
const LATELY = 4 * SECOND;
const LONG_ENOUGH = 2 * SECOND;
/** Bytes. The host gives up who brings nothing for seconds, as a whole picture might on a slow network. */
const PIECE = 16 * 1024;

interface Arrival {
  size: number;
  at: number;
}

export class UploadLine {
  #waiting: { data: Blob; recordedAt: number }[] = [];
  #underWay: { size: number; recordedAt: number }[] = [];
  #arrived: Arrival[] = [];

  constructor(private readonly socket: Pick<WebSocket, 'send'>) {}

  add(data: Blob): void {
    const recordedAt = performance.now();
    for (let start = 0; start < data.size; start += PIECE) {
      this.#waiting.push({ data: data.slice(start, start + PIECE), recordedAt });
    }
    this.#sendOn();
  }

  /** The host has the next piece. */
  noteArrival(): void {
    const piece = this.#underWay.shift();
    if (!piece) return;
    this.#arrived = [...this.#since(LATELY), { size: piece.size, at: performance.now() }];
    this.#sendOn();
  }

  /** What waits is no longer wanted. */
  drop(): void {
    this.#waiting = [];
  }

  /** Finds `rate` out anew. */
  measure(): void {
    this.#arrived = [];
  }

  /** For how long (ms) the oldest piece that hasn't arrived has been on the phone or on its way. */
  get delay(): number {
    const oldest = this.#underWay[0] ?? this.#waiting[0];
    return oldest ? performance.now() - oldest.recordedAt : 0;
  }

  /** Bytes of those that haven't arrived. */
  get size(): number {
    return sizeOf(this.#underWay) + this.#waiting.reduce((sum, { data }) => sum + data.size, 0);
  }

  /** Bytes a second that the network takes of what waits; undefined until that is known. */
  get rate(): number | undefined {
    const [first, ...others] = this.#since(LATELY);
    const time = first ? performance.now() - first.at : 0;
    return time < LONG_ENOUGH ? undefined : (sizeOf(others) * SECOND) / time;
  }

  #sendOn(): void {
    const most = AHEAD + sizeOf(this.#since(SECOND));
    while (this.#waiting.length > 0 && sizeOf(this.#underWay) < most) {
      const [{ data, recordedAt }] = this.#waiting.splice(0, 1);
      this.#underWay.push({ size: data.size, recordedAt });
      this.socket.send(data);
      this.socket.send(ARRIVED);
    }
  }

  #since(milliseconds: number): Arrival[] {
    const start = performance.now() - milliseconds;
    return this.#arrived.filter(({ at }) => at > start);
  }
}

const sizeOf = (pieces: readonly { size: number }[]) => pieces.reduce((sum, { size }) => sum + size, 0);
