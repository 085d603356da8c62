// What the backend has to hear of a broadcast: that its stream comes, that it pauses, and its end, in the order in which
// they happen.
import { type Answer, type Fields, askUrgently } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { AnchorEntity } from '../../model/anchor_entity';
import { network } from '../../platform/network';
import { isPassing } from '../../platform/passing_status';
import type { Publisher } from '../../platform/publisher';
import { Queue } from '../../utils/queue';
import { LONGEST_PAUSE } from '../livingroom/live_state';

/** Viewers wait for what the backend hasn't taken in: it is told again. */
const TELL_AGAIN_AFTER = 1000;
const MOST_TELLS = 15;
/** By then (ms) the host has paused or ended the stream of a phone that was cut off. */
const GONE_AFTER = 12_000;

/** The number of the latest broadcast: nothing that is still to be said of one before concerns it. */
let latest = 0;
/** Settled once the backend has heard of its end: what comes next would go on in its record. */
let ended = Promise.resolve();

const say = (url: string, fields: Fields = {}) => askUrgently.put(url, fields, String, { ifLost: 'retry' });
const askRoom = (roomId: string) => askUrgently.get(ServiceUrl.GET_LIVE, { roomId }, AnchorEntity.fromJson);
const breathe = () => new Promise((resolve) => setTimeout(resolve, TELL_AGAIN_AFTER));
/** The backend's own: asking again changes nothing. */
export const isRefusal = (answer: Answer<unknown>) => !answer.ok && !isPassing(answer.status ?? 500);

export class Announcements {
  readonly #queue = new Queue();
  #number = 0;
  /** When (ms) it paused, until the backend knows: the stream may still be on the air. */
  #untoldSince = 0;
  /** Nobody was on the air when it was about to begin. */
  #wasFree = Promise.resolve(false);
  /** The backend has had it on the air since it heard of it, without waiting for the stream. */
  #isExpected = false;
  readonly #roomId: string;
  readonly #publisher: Pick<Publisher, 'wasOnAir'>;

  constructor(roomId: string, publisher: Pick<Publisher, 'wasOnAir'>) {
    this.#roomId = roomId;
    this.#publisher = publisher;
  }

  /** The backend has had this broadcast on the air. Otherwise, what is there is another phone's. */
  get #wasThere(): boolean {
    return this.#publisher.wasOnAir || this.#isExpected;
  }

  /** Some seconds before it begins. */
  lookAhead(): void {
    const look = async () => {
      await ended;
      const room = await askRoom(this.#roomId);
      return room.ok && !room.value.playState;
    };
    this.#wasFree = look();
  }

  /** Told once: who waits for it tries another connection. */
  async begin(isTrue: () => boolean): Promise<Answer<unknown>> {
    this.#number ||= ++latest;
    this.#untoldSince = 0;
    await ended;
    const told = this.#tell(ServiceUrl.DO_ROOM_PLAYSTATE, isTrue, { layout: 2, playState: true });
    // In its turn: an end that follows at once depends on it.
    void this.#queue.add(async () => this.#lookBack(await told));
    return told;
  }

  async #lookBack(told: Answer<unknown>): Promise<void> {
    const mayBeTold = told.ok || told.isLost;
    if (!mayBeTold || !(await this.#wasFree)) return;
    const room = await askRoom(this.#roomId);
    if (!room.ok) return;
    this.#isExpected = room.value.playState;
    // Later on, another phone may have begun.
    if (told.ok) this.#wasFree = Promise.resolve(false);
  }

  /** Told until the backend has taken it in, it holds no more, or there is no hope. */
  async pause(isPaused: () => boolean): Promise<Answer<unknown>> {
    const isTrue = () => this.#wasThere && isPaused();
    this.#untoldSince = Date.now();
    for (let tells = 1; ; tells++) {
      await network.there();
      // What holds no more isn't repeated either.
      const answer = await this.#tell(ServiceUrl.DO_ROOM_PAUSE, isTrue);
      if (answer.ok) this.#untoldSince = 0;
      if (answer.ok || !isTrue() || tells === MOST_TELLS) return answer;
      await breathe();
    }
  }

  /**
   * Told until the backend has heard it, or would end its pause by itself; once only when another broadcast has begun
   * here. One that another phone of the anchor has begun meanwhile goes on, too.
   */
  end(mayBeAnothers: boolean): void {
    const before = ended;
    const seenAt = this.#untoldSince || Date.now();
    ended = this.#insistOnEnd(mayBeAnothers, seenAt).then(() => before);
  }

  async #insistOnEnd(mayBeAnothers: boolean, seenAt: number): Promise<void> {
    const giveUpAt = Date.now() + LONGEST_PAUSE * 1000;
    for (;;) {
      await network.there();
      const answer = await this.#queue.add(() => this.#tellEnd(mayBeAnothers, seenAt));
      // Some backends refuse to end what has ended with its stream.
      const isHeard = answer.ok || isRefusal(answer);
      if (isHeard || signedIn.id !== this.#roomId || latest !== this.#number || Date.now() > giveUpAt) return;
      await breathe();
    }
  }

  /** `seenAt`: when (ms) this phone may last have been the one on the air. */
  async #tellEnd(mayBeAnothers: boolean, seenAt: number): Promise<Answer<unknown>> {
    if (signedIn.id !== this.#roomId) return { ok: false, message: '' };
    if (!this.#wasThere) return { ok: true, value: null };
    // Only this phone ends what has no stream.
    const isGone = this.#publisher.wasOnAir && Date.now() - seenAt > GONE_AFTER;
    if (mayBeAnothers || isGone) {
      const room = await askRoom(this.#roomId);
      const isAnothers = room.ok && room.value.playState;
      if (isAnothers || (!room.ok && room.isLost)) return room;
    }
    return say(ServiceUrl.DO_ROOM_FINISH);
  }

  /** Sends it in its turn, if it still holds by then. */
  #tell(url: string, isTrue: () => boolean, fields?: Fields): Promise<Answer<unknown>> {
    return this.#queue.add(async () => (isTrue() ? say(url, fields) : { ok: false, message: '' }));
  }
}
