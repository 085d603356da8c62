// The silver shop and the silver history.
import { always, int, record, required, text, truth, type RecordOf } from './codec';

/** An item to be had for silver. */
export const Shop = record('Shop', {
  id: always(int),
  title: always(text),
  cover: always(text),
  body: always(text),
  total: always(int),
  sell: always(int),
  limit: always(int),
  /** What has no price isn't for sale. */
  silver: required(always(int)),
  order: always(int),
  status: always(truth),
  startTime: always(int),
  endTime: always(int),
  /** False: the user may not have one more. Null where the backend doesn't say. */
  exchange: truth,
});
export type Shop = RecordOf<typeof Shop>;

/** A change of the silver balance. */
export const SilverRecord = record('SilverRecord', {
  id: always(text),
  userId: always(text),
  old: always(int),
  delta: always(int),
  para: always(text),
  type: always(int),
  addTime: always(int),
  title: always(text),
});
export type SilverRecord = RecordOf<typeof SilverRecord>;
