// The latest entries of what the signed-in user has paid or founded: they tell what became of a request whose answer
// was lost.
import { type Answer, type Fields, ask, rowsOf } from '../http/ask';
import { signedIn } from '../http/signed_in';
import type { Truth } from '../http/write';
import type { Reader } from '../platform/host';
import { serviceTime } from '../platform/service_time';

/** Some backends give ten records at a time, however many are asked for. */
const MOST_PAGES = 30;

interface Dated {
  id: string;
  /** In unix seconds. */
  time: number;
}

/** All since that moment (unix seconds), in whatever order the backend has them. */
export async function recentRecords<R, E extends Dated>(
  since: number,
  url: string,
  record: Reader<R>,
  entryOf: (row: R) => E,
  fields: Fields = {},
): Promise<Answer<E[]>> {
  const userId = signedIn.id;
  const range = { num: 50, startTime: since, endTime: serviceTime.now() + 60 };
  const entries = new Map<string, E>();
  const all = () => ({ ok: true as const, value: [...entries.values()] });
  for (let page = 1; page <= MOST_PAGES && signedIn.id === userId; page++) {
    const rows = await ask.get(url, { ...fields, page, ...range }, rowsOf(record));
    if (!rows.ok) return rows;
    const known = entries.size;
    const next = rows.value.map(entryOf);
    for (const entry of next) entries.set(entry.id, entry);
    // Behind the last page, some backends repeat it.
    if (entries.size === known) return all();
    // Some give older ones as well: where the newest come first, only such follow.
    const { time } = next[next.length - 1];
    if (time < since && time < next[0].time) return all();
  }
  return { ok: false, message: '' };
}

interface Entry {
  id: string | null;
  /** In unix seconds. */
  addTime: number | null;
}

/** A request is done once there is a new entry that fits it. */
export function newEntry<R extends Entry>(
  load: () => Promise<Answer<R[]>>,
  fits: (entry: R) => boolean,
): Truth<R> {
  return {
    async before() {
      const entries = await load();
      return entries.ok ? { ok: true, value: entries.value.map(({ id }) => id ?? '') } : entries;
    },
    async find(before, until) {
      const entries = await load();
      if (!entries.ok) return entries;
      const isNew = ({ id, addTime }: R) => !before.includes(id ?? '') && (addTime ?? 0) * 1000 <= until;
      return { ok: true, value: entries.value.find((entry) => isNew(entry) && fits(entry)) };
    },
  };
}
