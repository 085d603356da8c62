// The simulated viewers of a room: while anybody real is there, they come and go, talk, give and stake.
import { gifts } from '../world/catalogue';
import { isViewer, type Member } from '../world/members';
import { isOpen, winnings } from '../world/predictions';
import type { Room } from '../world/rooms';
import { chatLines } from '../world/texts';
import type { World } from '../world/world';

interface CrowdVoice {
  talk(viewer: Extra, content: string): void;
  come(viewer: Extra): void;
  leave(viewer: Extra): void;
  give(viewer: Extra): void;
  stakesGrew(viewer: Extra): void;
}

/** A viewer without a real connection. */
export interface Extra {
  uid: string;
  member: Member;
}

export class Crowd {
  readonly extras: Extra[];
  readonly #timers: NodeJS.Timeout[] = [];

  constructor(
    private readonly world: World,
    private readonly room: Room,
    private readonly voice: CrowdVoice,
    private readonly talks: () => boolean,
  ) {
    const viewers = world.members.all.filter(isViewer);
    const size = Math.min(6 + Math.floor(room.crowd / 2000), 30);
    this.extras = world.random.some(viewers, size).map((member) => this.#extra(member));
  }

  start() {
    this.#greet();
    // In a full room somebody always has something to say.
    const pause = Math.max(900, 4000 - this.room.crowd / 10);
    this.#often(pause, () => this.#talk());
    this.#often(20_000, () => this.#someone((viewer) => this.voice.give(viewer)));
    this.#often(12_000, () => this.#comeOrGo());
    this.#often(9_000, () => this.#stake());
  }

  stop() {
    this.#timers.forEach(clearTimeout);
  }

  /** Runs again and again, at random intervals around the given one. */
  #often(interval: number, run: () => void) {
    const slot = this.#timers.length;
    const next = () => {
      this.#timers[slot] = setTimeout(
        () => {
          if (this.talks()) run();
          next();
        },
        interval * (0.4 + 1.2 * Math.random()),
      );
    };
    next();
  }

  /** A few lines soon after somebody came into an empty room, so that it isn't silent. */
  #greet() {
    for (const after of [500, 900, 1600, 2100]) {
      const say = () => this.talks() && this.#talk();
      this.#timers.push(setTimeout(say, after));
    }
  }

  #talk() {
    this.#someone((viewer) => this.voice.talk(viewer, this.world.random.pick(chatLines)));
  }

  #someone(act: (viewer: Extra) => void) {
    if (this.room.live && this.extras.length > 0) act(this.world.random.pick(this.extras));
  }

  #comeOrGo() {
    if (this.extras.length > 5 && Math.random() < 0.5) {
      const [gone] = this.extras.splice(this.world.random.int(0, this.extras.length - 1), 1);
      this.voice.leave(gone);
      return;
    }
    const present = new Set(this.extras.map((extra) => extra.member));
    const outside = this.world.members.all.filter((member) => isViewer(member) && !present.has(member));
    const extra = this.#extra(this.world.random.pick(outside));
    this.extras.push(extra);
    this.voice.come(extra);
  }

  #stake() {
    const open = this.room.prophesies.find((prediction) => isOpen(prediction, Date.now() / 1000));
    if (!open) return;
    this.#someone((viewer) => {
      const option = this.world.random.int(0, 1);
      const left = open.fund - winnings(open, option === 0 ? 1 : 2, open.earlier[option]);
      if (left < open.fund / 3) return;
      open.earlier[option] += this.world.random.int(1, 12) * 10;
      this.voice.stakesGrew(viewer);
    });
  }

  #extra(member: Member): Extra {
    return { uid: `extra-${this.room.id}-${member.id}`, member };
  }
}

/** Small gifts are common, large ones rare. */
export function drawGift(world: World) {
  const kind = gifts[Math.floor(gifts.length * Math.random() ** 2.5)];
  return { kind, count: world.random.pick([1, 1, 1, 2, 5, 10]) };
}
