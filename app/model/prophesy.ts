// Predictions and the stakes on them.
import { int, listOf, record, text, type RecordOf } from './codec';

/** A room's predictions and the server's time. */
export const Prophesy = record('Prophesy', {
  data: listOf(() => ProphesyData),
  now: int,
});
export type Prophesy = RecordOf<typeof Prophesy>;

/** A prediction. Odds are in tenths: 25 means 2.5. */
export const ProphesyData = record('ProphesyData', {
  id: text,
  title: text,
  option1: text,
  option2: text,
  odds1: int,
  odds2: int,
  wager1: int,
  wager2: int,
  gold: int,
  duration: int,
  answer: int,
  startTime: int,
  endTime: int,
  answerTime: int,
  wager: listOf(() => Wager),
});
export type ProphesyData = RecordOf<typeof ProphesyData>;

/** The signed-in user's stake, inside its prediction. */
export const Wager = record('Wager', {
  id: text,
  roomId: text,
  prophesyId: text,
  userId: text,
  answer: int,
  gold: int,
  state: int,
  addTime: int,
});
export type Wager = RecordOf<typeof Wager>;

/** A stake in the user's own list; `prophesy` holds its prediction as the only element, or none. */
export const WyWager = record('WyWager', {
  id: text,
  roomId: text,
  anchorName: text,
  prophesyId: text,
  userId: text,
  answer: int,
  gold: int,
  state: int,
  addTime: int,
  prophesy: listOf(() => ProphesyData),
});
export type WyWager = RecordOf<typeof WyWager>;

/** The winning option (3: void), or null while there is no result. */
export function prophesyResult(prophesy: ProphesyData): number | null {
  return (prophesy.answerTime ?? 0) > 0 ? (prophesy.answer ?? 0) : null;
}
