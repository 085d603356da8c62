// The silver shop and the silver history.
import { int, record, text, truth, type RecordOf } from './codec';

/** An item to be had for silver. */
export const Shop = record('Shop', {
  id: int,
  title: text,
  cover: text,
  body: text,
  total: int,
  sell: int,
  limit: int,
  silver: int,
  order: int,
  status: truth,
  startTime: int,
  endTime: int,
  exchange: truth,
});
export type Shop = RecordOf<typeof Shop>;

/** A change of the silver balance. */
export const SilverRecord = record('SilverRecord', {
  id: text,
  userId: text,
  old: int,
  delta: int,
  para: text,
  type: int,
  addTime: int,
  title: text,
});
export type SilverRecord = RecordOf<typeof SilverRecord>;
