// Recommendations.
import { int, record, text, type RecordOf } from './codec';

/** A banner or hot keyword. `type` names what `linkId` is: 1 anchor, 2 room, 3 short video. */
export const Recommend = record('Recommend', {
  id: text,
  title: text,
  linkId: text,
  cover: text,
  type: int,
  order: int,
  createTime: int,
});
export type Recommend = RecordOf<typeof Recommend>;
