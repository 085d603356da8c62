// Posts remarks whose answers may be lost: the backend may have what the user is told has failed, and a second try
// must not say it twice.
import { type Answer, isLost } from '../../http/ask';
import { signedIn } from '../../http/signed_in';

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
  known: Iterable<{ id: string }>;
  send: () => Promise<Answer<T>>;
  /** The newest remarks of that place. */
  loadNewest: () => Promise<Answer<T[]>>;
}

/** What may have arrived, with the ids of all remarks from before. */
const inDoubt = new Map<string, ReadonlySet<string>>();

export async function postOnce<T extends Remark>(post: Post<T>): Promise<Answer<T>> {
  const { place, body, known, send, loadNewest } = post;
  const userId = signedIn.id;
  const key = JSON.stringify([userId, place, body]);

  /** Undefined when it hasn't arrived. */
  async function find(before: ReadonlySet<string>): Promise<Answer<T> | undefined> {
    const newest = await loadNewest();
    if (!newest.ok) return newest;
    // Behind a known one stand older ones, in which the user may have said the same.
    const known = newest.value.findIndex(({ id }) => before.has(id));
    const fresh = known < 0 ? newest.value : newest.value.slice(0, known);
    const value = fresh.find((remark) => remark.userId === userId && remark.body === body);
    return value && { ok: true, value };
  }

  const doubted = inDoubt.get(key);
  const before = doubted ?? new Set([...known].map(({ id }) => id));
  let answer = (doubted && (await find(before))) ?? (await send());
  if (isLost(answer)) {
    inDoubt.set(key, before);
    const found = await find(before);
    if (found?.ok) answer = found;
  }
  if (answer.ok) inDoubt.delete(key);
  // Whoever is signed in by now has nothing to do with it.
  else if (signedIn.id !== userId) return { ok: false, message: '' };
  return answer;
}
