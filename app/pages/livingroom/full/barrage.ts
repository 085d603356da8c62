// Lines that fly across the full-screen room, each once. A lane takes the next line when the one before has come in.
import { makeAutoObservable, observable } from 'mobx';
import { Lifetime } from '../../../eventbus/lifetime';
import { type ChatLine, LineKind } from '../chat/chat_line';

/** Seconds from edge to edge. */
const CROSSING = 6;
const GAP = 24;
const LANE_HEIGHT = 32;
/** What is taller is cut off. */
const MOST_LANES = 4;
/** A busy room says more than anybody can read: what waits behind so many others is old. */
const MOST_WAITING = 20;

export interface Bullet {
  line: ChatLine;
  lane: number;
  /** All that it covers: a text may have several lines. */
  lanes: readonly number[];
}

export class Barrage {
  readonly bullets = observable.array<Bullet>([], { deep: false });
  #width = 0;
  #lanes = 0;
  readonly #busy = new Set<number>();
  readonly #waiting: ChatLine[] = [];
  readonly #life = new Lifetime();
  #latest = 0;

  constructor() {
    makeAutoObservable(this, { bullets: false }, { autoBind: true });
  }

  get laneHeight(): number {
    return LANE_HEIGHT;
  }

  /** Lines that are there already don't fly. */
  start(lines: readonly ChatLine[]): void {
    this.#latest = lines.at(-1)?.id ?? 0;
  }

  dispose(): void {
    this.#life.end();
  }

  resize(width: number, height: number): void {
    this.#width = width;
    this.#lanes = Math.floor(height / LANE_HEIGHT);
    this.launch();
  }

  /** Takes what is new in the room's lines. The viewer's own come first. */
  follow(lines: readonly ChatLine[], ownId: string): void {
    const first = lines.findLastIndex(({ id }) => id <= this.#latest) + 1;
    const fresh = lines.slice(first).filter(flies);
    this.#latest = lines.at(-1)?.id ?? this.#latest;
    const isOwn = ({ message }: ChatLine) => ownId !== '' && message.userid === ownId;
    this.#waiting.push(...fresh.filter((line) => !isOwn(line)));
    this.#waiting.splice(0, this.#waiting.length - MOST_WAITING);
    this.#waiting.unshift(...fresh.filter(isOwn));
    this.launch();
  }

  /** A bullet has been drawn, and is so wide; the answer is how long it flies, in milliseconds. */
  fly(bullet: Bullet, width: number): number {
    const millisecondsFor = (way: number) => (way / this.#width) * CROSSING * 1000;
    const flight = millisecondsFor(this.#width + width);
    this.#life.after(millisecondsFor(width + GAP), () => {
      for (const lane of bullet.lanes) this.#busy.delete(lane);
      this.launch();
    });
    this.#life.after(flight, () => this.land(bullet));
    return flight;
  }

  private launch(): void {
    for (let lane = 0; lane < this.#lanes; lane += 1) {
      const [line] = this.#waiting;
      if (!line) return;
      const height = Math.min(heightOf(line), this.#lanes);
      const lanes = Array.from({ length: height }, (_, index) => lane + index);
      if (lanes.some((each) => each >= this.#lanes || this.#busy.has(each))) continue;
      this.#waiting.shift();
      for (const each of lanes) this.#busy.add(each);
      this.bullets.push({ line, lane, lanes });
    }
  }

  private land(bullet: Bullet): void {
    this.bullets.remove(bullet);
  }
}

function flies({ message, gift }: ChatLine): boolean {
  return message.type === LineKind.CHAT || gift !== null;
}

/** In lanes. */
function heightOf({ message, gift }: ChatLine): number {
  return gift ? 1 : Math.min((message.content ?? '').split('\n').length, MOST_LANES);
}
