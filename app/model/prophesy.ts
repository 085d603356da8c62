// Predictions and the stakes on them.
import { always, int, listOf, record, text, type RecordOf } from './codec';

/** A room's predictions and the server's time. */
export const Prophesy = record('Prophesy', {
  data: listOf(() => ProphesyData),
  now: int,
});
export type Prophesy = RecordOf<typeof Prophesy>;

/** A prediction. Odds are in tenths: 25 means 2.5. */
export const ProphesyData = record('ProphesyData', {
  id: always(text),
  title: always(text),
  option1: always(text),
  option2: always(text),
  odds1: always(int),
  odds2: always(int),
  wager1: always(int),
  wager2: always(int),
  gold: always(int),
  duration: always(int),
  answer: always(int),
  startTime: always(int),
  endTime: always(int),
  answerTime: always(int),
  wager: always(listOf(() => Wager)),
});
export type ProphesyData = RecordOf<typeof ProphesyData>;

/** The signed-in user's stake, inside its prediction. */
export const Wager = record('Wager', {
  id: always(text),
  roomId: always(text),
  prophesyId: always(text),
  userId: always(text),
  answer: always(int),
  gold: always(int),
  state: always(int),
  addTime: always(int),
});
export type Wager = RecordOf<typeof Wager>;

/** A stake in the user's own list; `prophesy` holds its prediction as the only element, or none. */
export const WyWager = record('WyWager', {
  id: always(text),
  roomId: always(text),
  anchorName: always(text),
  prophesyId: always(text),
  userId: always(text),
  answer: always(int),
  gold: always(int),
  state: always(int),
  addTime: always(int),
  prophesy: always(listOf(() => ProphesyData)),
});
export type WyWager = RecordOf<typeof WyWager>;

/** The winning option (3: void), or null while there is no result. */
export function prophesyResult(prophesy: ProphesyData): number | null {
  return prophesy.answerTime > 0 ? prophesy.answer : null;
}
