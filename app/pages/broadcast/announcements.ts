// What the backend has to hear of a broadcast: that its stream comes, that it pauses, and its end, in the order in which
// they happen.
import { type Answer, type Fields, askUrgently } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { AnchorEntity } from '../../model/anchor_entity';
import { network } from '../../platform/network';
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
const breathe = () => new Promise((resolve) => setTimeout(resolve, TELL_AGAIN_AFTER));
/** The backend's own: asking again changes nothing. */
export const isRefusal = (answer: Answer<unknown>) => !answer.ok && (answer.status ?? 500) < 500;

export class Announcements {
  readonly #queue = new Queue();
  #number = 0;
  /** When (ms) it paused, until the backend knows: the stream may still be on the air. */
  #untoldSince = 0;

  /** Told once: who waits for it tries another connection. */
  async begin(isTrue: () => boolean): Promise<Answer<unknown>> {
    this.#number ||= ++latest;
    this.#untoldSince = 0;
    await ended;
    return this.#tell(ServiceUrl.DO_ROOM_PLAYSTATE, isTrue, { layout: 2, playState: true });
  }

  /** Told until the backend has taken it in, it holds no more, or there is no hope. */
  async pause(isTrue: () => boolean): Promise<Answer<unknown>> {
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
  end(roomId: string, mayBeAnothers: boolean): void {
    const seenAt = mayBeAnothers ? 0 : this.#untoldSince || Date.now();
    ended = this.#insistOnEnd(roomId, seenAt);
  }

  async #insistOnEnd(roomId: string, seenAt: number): Promise<void> {
    const giveUpAt = Date.now() + LONGEST_PAUSE * 1000;
    for (;;) {
      await network.there();
      const answer = await this.#queue.add(() => tellEnd(roomId, seenAt));
      // Some backends refuse to end what has ended with its stream.
      const isHeard = answer.ok || isRefusal(answer);
      if (isHeard || signedIn.id !== roomId || latest !== this.#number || Date.now() > giveUpAt) return;
      await breathe();
    }
  }

  /** Sends it in its turn, if it still holds by then. */
  #tell(url: string, isTrue: () => boolean, fields?: Fields): Promise<Answer<unknown>> {
    return this.#queue.add(async () => (isTrue() ? say(url, fields) : { ok: false, message: '' }));
  }
}

/** `seenAt`: when (ms) this phone may last have been the one on the air. */
async function tellEnd(roomId: string, seenAt: number): Promise<Answer<unknown>> {
  if (signedIn.id !== roomId) return { ok: false, message: '' };
  if (Date.now() - seenAt > GONE_AFTER) {
    const room = await askUrgently.get(ServiceUrl.GET_LIVE, { roomId }, AnchorEntity.fromJson);
    const isAnothers = room.ok && room.value.playState;
    if (isAnothers || (!room.ok && room.isLost)) return room;
  }
  return say(ServiceUrl.DO_ROOM_FINISH);
}
