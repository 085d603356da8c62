// Likes of articles, comments and replies, which all work the same.
import { type Answer, ask } from '../http/ask';
import { Mark, standsAs } from './mark';

interface Likeable {
  id: string;
  isGood: boolean;
  good: number;
}

/** `read` asks for the record anew; `note` writes into the shared one. */
export function likesOf<T extends Likeable>(
  url: string,
  read: (record: T) => Promise<Answer<T>>,
  note: (record: T, changes: Pick<Likeable, 'isGood' | 'good'>) => void,
): Mark<T> {
  return new Mark<T>({
    id: ({ id }) => id,
    isOn: ({ isGood }) => isGood,
    // The backend changes to the other state; what it answers says nothing about it.
    send: (record, on) =>
      ask.put(url, { selectId: record.id }, () => on, {
        ifLost: standsAs(on, () => read(record).then(isGood)),
      }),
    take(record, isGood) {
      const change = Number(isGood) - Number(record.isGood);
      note(record, { isGood, good: Math.max(0, record.good + change) });
    },
  });
}

const isGood = (answer: Answer<Likeable>): Answer<boolean> =>
  answer.ok ? { ok: true, value: answer.value.isGood } : answer;
