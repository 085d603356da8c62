// What the backend has to hear of a broadcast: pauses, returns and ends, in the order in which they happen.
import { type Answer, ask } from '../../http/ask';
import { network } from '../../platform/network';
import { Queue } from '../../utils/queue';

/** Viewers wait for what the backend hasn't taken in: it is told again. */
const TELL_AGAIN_AFTER = 1000;
const MOST_TELLS = 15;

export class Announcements {
  readonly #queue = new Queue();

  /** Sends it in its turn, if it still holds by then. */
  tell(
    url: string,
    isTrue: () => boolean,
    fields = {},
    ifLost: 'repeat' | 'retry' = 'repeat',
  ): Promise<Answer<unknown>> {
    return this.#queue.add(async () =>
      isTrue() ? ask.put(url, fields, String, { ifLost }) : { ok: false, message: '' },
    );
  }

  /** Until the backend has taken it in, it holds no more, or there is no hope. */
  async insist(url: string, isTrue: () => boolean): Promise<Answer<unknown>> {
    for (let tells = 1; ; tells++) {
      await network.there();
      // What holds no more isn't repeated either.
      const answer = await this.tell(url, isTrue, {}, 'retry');
      if (answer.ok || !isTrue() || tells === MOST_TELLS) return answer;
      await new Promise((resolve) => setTimeout(resolve, TELL_AGAIN_AFTER));
    }
  }
}
