// The latest entries of what the signed-in user has paid or founded: they tell what became of a request whose answer
// was lost.
import { type Answer, type Fields, ask, rowsOf } from '../http/ask';
import type { Truth } from '../http/write';
import type { Reader } from '../platform/host';
import { serviceTime } from '../platform/service_time';

export function recentRecords<R>(
  url: string,
  record: Reader<R>,
  fields: Fields = {},
  page = 1,
): Promise<Answer<R[]>> {
  const range = { page, num: 50, startTime: 0, endTime: serviceTime.now() + 60 };
  return ask.get(url, { ...fields, ...range }, rowsOf(record));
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
