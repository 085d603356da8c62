// What becomes of a broadcast from a phone: the anchor announces, pauses and finishes it, and it is on the air while
// its stream runs.
import { Refusal } from './refusal';
import type { RoomChat } from './sockets/room';
import type { Room } from './world/rooms';
import type { World } from './world/world';

/** An anchor has five minutes to return, and somewhat more to say so. */
const LONGEST_PAUSE = 330_000;

export class Studio {
  /** Rooms whose stream runs. */
  readonly #streams = new Set<string>();
  /** Rooms that pause until their next stream comes. */
  readonly #returning = new Set<string>();

  /** When pauses end that nobody ends. */
  readonly #ends = new Map<string, NodeJS.Timeout>();

  constructor(
    private readonly world: World,
    private readonly rooms: RoomChat,
  ) {}

  /** The anchor is ready, for the first time or after a pause. */
  start(room: Room, layout: number) {
    if (room.banned) throw new Refusal('该主播已被禁播');
    Object.assign(room, { layout, stream: room.id });
    // After a pause the old stream may still be on its way out.
    if (room.paused) this.#returning.add(room.id);
    else if (this.#streams.has(room.id) && !room.live) this.rooms.happen(room, 'live');
  }

  pause(room: Room) {
    this.#returning.delete(room.id);
    if (!room.live || room.paused) return;
    this.rooms.happen(room, 'pause');
    clearTimeout(this.#ends.get(room.id));
    const end = setTimeout(() => room.paused && this.finish(room), LONGEST_PAUSE);
    this.#ends.set(room.id, end.unref());
  }

  finish(room: Room) {
    if (room.live) this.rooms.happen(room, 'end');
  }

  /** The media server has a stream of that name, or has it no more. */
  hear(name: string, isOn: boolean) {
    const room = this.world.room(name);
    if (!room) return;
    if (isOn) this.#streams.add(name);
    else this.#streams.delete(name);
    if (room.banned) return;
    const isPaused = room.paused && !(isOn && this.#returning.delete(name));
    if (isOn && !isPaused) this.rooms.happen(room, 'live');
    // Viewers hear of every stream that ends, also of one that a pause has ended.
    else if (!isOn && (isPaused || !room.live)) this.rooms.announceEnd(room);
    else if (!isOn) this.finish(room);
  }
}
