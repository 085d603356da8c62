// What the backend has to hear of a broadcast: pauses, returns and ends, in the order in which they happen.
import { type Answer, type Fields, ask } from '../../http/ask';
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

interface LastSeen {
  /** The backend surely is. */
  isReached: boolean;
  /** When (ms) viewers may have seen this phone's picture; 0 once the backend knows of a pause. */
  seenAt: number;
}

const say = (url: string, fields: Fields, ifLost: 'repeat' | 'retry') =>
  ask.put(url, fields, String, { ifLost });
const pause = () => new Promise((resolve) => setTimeout(resolve, TELL_AGAIN_AFTER));

export class Announcements {
  readonly #queue = new Queue();

  /** Sends it in its turn, if it still holds by then. */
  tell(
    url: string,
    isTrue: () => boolean,
    fields = {},
    ifLost: 'repeat' | 'retry' = 'repeat',
  ): Promise<Answer<unknown>> {
    return this.#queue.add(async () => (isTrue() ? say(url, fields, ifLost) : { ok: false, message: '' }));
  }

  /** Until the backend has taken it in, it holds no more, or there is no hope. */
  async insist(url: string, isTrue: () => boolean): Promise<Answer<unknown>> {
    for (let tells = 1; ; tells++) {
      await network.there();
      // What holds no more isn't repeated either.
      const answer = await this.tell(url, isTrue, {}, 'retry');
      if (answer.ok || !isTrue() || tells === MOST_TELLS) return answer;
      await pause();
    }
  }

  /**
   * Tells that the broadcast is over until the backend has heard it, or would end its pause by itself; once only
   * when `isLatest` no more. Another phone of the anchor may be on the air by then, and stays there.
   */
  async end(roomId: string, isLatest: () => boolean, { isReached, seenAt }: LastSeen): Promise<void> {
    const giveUpAt = Date.now() + LONGEST_PAUSE * 1000;
    for (let look = !isReached; ; look = true) {
      await network.there();
      const answer = await this.#queue.add(() => tellEnd(roomId, seenAt, look));
      // Some backends refuse to end what has ended with its stream.
      const isHeard = answer.ok || (answer.status ?? 500) < 500;
      if (isHeard || signedIn.id !== roomId || !isLatest() || Date.now() > giveUpAt) return;
      await pause();
    }
  }
}

/** A request that waits for a network to return would come too late: `look` finds out first whether there is one. */
async function tellEnd(roomId: string, seenAt: number, look: boolean): Promise<Answer<unknown>> {
  if (signedIn.id !== roomId) return { ok: false, message: '' };
  if (look) {
    const room = await ask.get(ServiceUrl.GET_LIVE, { roomId }, AnchorEntity.fromJson);
    const isAnothers = room.ok && room.value.playState && Date.now() - seenAt > GONE_AFTER;
    if (isAnothers || (!room.ok && room.isLost)) return room;
  }
  return say(ServiceUrl.DO_ROOM_FINISH, {}, 'retry');
}
