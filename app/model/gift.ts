// Gifts that viewers can send.
import { int, record, text, truth, type RecordOf } from './codec';

/** An entry of the gift panel. */
export const Gift = record('Gift', {
  id: int,
  name: text,
  gold: int,
  discount: int,
  exp: int,
  effectId: int,
  cover: text,
  hot: truth,
  state: truth,
  order: int,
  select: truth,
  silver: int,
});
export type Gift = RecordOf<typeof Gift>;
