// What the backend has to hear of a broadcast: pauses, returns and ends, in the order in which they happen.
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

const say = (url: string, fields: Fields = {}) => askUrgently.put(url, fields, String, { ifLost: 'retry' });
/** The backend's own: asking again changes nothing. */
export const isRefusal = (answer: Answer<unknown>) => !answer.ok && (answer.status ?? 500) < 500;
const pause = () => new Promise((resolve) => setTimeout(resolve, TELL_AGAIN_AFTER));

export class Announcements {
  readonly #queue = new Queue();

  /** Sends it in its turn, if it still holds by then. Once, so that nothing waits behind it for long. */
  tell(url: string, isTrue: () => boolean, fields?: Fields): Promise<Answer<unknown>> {
    return this.#queue.add(async () => (isTrue() ? say(url, fields) : { ok: false, message: '' }));
  }

  /** Until the backend has taken it in, it holds no more, or there is no hope. */
  async insist(url: string, isTrue: () => boolean): Promise<Answer<unknown>> {
    for (let tells = 1; ; tells++) {
      await network.there();
      // What holds no more isn't repeated either.
      const answer = await this.tell(url, isTrue);
      if (answer.ok || !isTrue() || tells === MOST_TELLS) return answer;
      await pause();
    }
  }

  /**
   * Tells that the broadcast is over until the backend has heard it, or would end its pause by itself; once only
   * when `isLatest` no more. `seenAt`: when (ms) the backend may last have taken this phone for the one on the air.
   * Another of the anchor may be by now, and stays so.
   */
  async end(roomId: string, isLatest: () => boolean, seenAt: number): Promise<void> {
    const giveUpAt = Date.now() + LONGEST_PAUSE * 1000;
    for (;;) {
      await network.there();
      const answer = await this.#queue.add(() => tellEnd(roomId, seenAt));
      // Some backends refuse to end what has ended with its stream.
      if (answer.ok || isRefusal(answer) || signedIn.id !== roomId || !isLatest() || Date.now() > giveUpAt)
        return;
      await pause();
    }
  }
}

async function tellEnd(roomId: string, seenAt: number): Promise<Answer<unknown>> {
  if (signedIn.id !== roomId) return { ok: false, message: '' };
  if (Date.now() - seenAt > GONE_AFTER) {
    const room = await askUrgently.get(ServiceUrl.GET_LIVE, { roomId }, AnchorEntity.fromJson);
    const isAnothers = room.ok && room.value.playState;
    if (isAnothers || (!room.ok && room.isLost)) return room;
  }
  return say(ServiceUrl.DO_ROOM_FINISH);
}
