// Posts remarks whose answers may be lost, with the network or with the whole app: the backend may have what still
// stands in the field, and a second try must not say it twice.
import { type Answer, isLost } from '../../http/ask';
import { signedIn } from '../../http/signed_in';
import { always, record, texts } from '../../model/codec';
import { SpUtil } from '../../platform/sp_util';

interface Remark {
  id: string;
  userId: string;
  body: string;
}

interface Post<T extends Remark> {
  /** What it is said to; tells it from the same words elsewhere. */
  place: string;
  body: string;
  /** The remarks of that place that the app has. */
  known: Iterable<{ id: string }>;
  send: () => Promise<Answer<T>>;
  /** The newest remarks of that place. */
  loadNewest: () => Promise<Answer<T[]>>;
}

/** Of a post that may have arrived: the ids of the remarks from before. */
const Doubt = record('Doubt', { before: always(texts) });

export async function postOnce<T extends Remark>(post: Post<T>): Promise<Answer<T>> {
  const { place, body, known, send, loadNewest } = post;
  const userId = signedIn.id;
  const key = `post ${JSON.stringify([userId, place, body])}`;

  /** Undefined when it hasn't arrived. */
  async function find(before: string[]): Promise<Answer<T> | undefined> {
    const newest = await loadNewest();
    if (!newest.ok) return newest;
    // Behind a known one stand older ones, in which the user may have said the same.
    const known = newest.value.findIndex(({ id }) => before.includes(id));
    const fresh = known < 0 ? newest.value : newest.value.slice(0, known);
    const value = fresh.find((remark) => remark.userId === userId && remark.body === body);
    return value && { ok: true, value };
  }

  const doubted = SpUtil.getObject(key);
  const doubt = doubted ? Doubt.fromJson(doubted) : Doubt.create({ before: [...known].map(({ id }) => id) });
  SpUtil.putObject(key, Doubt.toJson(doubt));
  let answer = (doubted && (await find(doubt.before))) ?? (await send());
  if (isLost(answer)) {
    const found = await find(doubt.before);
    if (found?.ok) answer = found;
  }
  if (answer.ok || !(doubted || isLost(answer))) SpUtil.putString(key, null);
  // Whoever is signed in by now has nothing to do with it.
  else if (signedIn.id !== userId) return { ok: false, message: '' };
  return answer;
}
