// Posts remarks whose answers may be lost: the backend may have what the user is told has failed, and a second try
// must not say it twice.
import type { Answer } from '../../http/ask';
import { signedIn } from '../../http/signed_in';
import { NETWORK_ERROR, SERVER_ERROR } from '../../platform/transport';

interface Remark {
  id: string;
  userId: string;
  body: string;
}

interface Post<T extends Remark> {
  /** What it is said to; tells it from the same words elsewhere. */
  place: string;
  body: string;
  /** All remarks that the app has. */
  known: Iterable<T>;
  send: () => Promise<Answer<T>>;
  /** The newest remarks of that place. */
  loadNewest: () => Promise<Answer<T[]>>;
}

/** After these nobody knows whether it has arrived. */
const LOST = [NETWORK_ERROR, SERVER_ERROR];

/** What may have arrived, with the ids of the user's remarks in the same words from before. */
const inDoubt = new Map<string, ReadonlySet<string>>();

export async function postOnce<T extends Remark>(post: Post<T>): Promise<Answer<T>> {
  const { place, body, known, send, loadNewest } = post;
  const userId = signedIn.id;
  const key = JSON.stringify([userId, place, body]);
  const isSame = (remark: T) => remark.userId === userId && remark.body === body;

  /** Undefined when it hasn't arrived. */
  async function find(before: ReadonlySet<string>): Promise<Answer<T> | undefined> {
    const newest = await loadNewest();
    if (!newest.ok) return newest;
    const value = newest.value.find((remark) => isSame(remark) && !before.has(remark.id));
    return value && { ok: true, value };
  }

  const doubted = inDoubt.get(key);
  const before = doubted ?? new Set([...known].filter(isSame).map(({ id }) => id));
  let answer = (doubted && (await find(before))) ?? (await send());
  if (!answer.ok && LOST.includes(answer.message)) {
    inDoubt.set(key, before);
    const found = await find(before);
    if (found?.ok) answer = found;
  }
  if (answer.ok) inDoubt.delete(key);
  return answer;
}
