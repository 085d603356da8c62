// Likes of articles, comments and replies, which all work the same.
import { ask } from '../http/ask';
import { Mark } from './mark';

interface Likeable {
  id: string;
  isGood: boolean;
  good: number;
}

/** `note` writes into the shared record. */
export function likesOf<T extends Likeable>(
  url: string,
  note: (record: T, changes: Pick<Likeable, 'isGood' | 'good'>) => void,
): Mark<T> {
  return new Mark<T>({
    id: ({ id }) => id,
    isOn: ({ isGood }) => isGood,
    // The backend changes to the other state, and may say nothing about it.
    send: ({ id }, on) =>
      ask.put(url, { selectId: id }, (answer) => answer === '1' || (answer !== '-1' && on), {
        ifLost: 'tell',
      }),
    take(record, isGood) {
      const change = Number(isGood) - Number(record.isGood);
      note(record, { isGood, good: Math.max(0, record.good + change) });
    },
  });
}
