// Recommendations.
import { always, int, record, text, type RecordOf } from './codec';

/** A banner or hot keyword. `type` names what `linkId` is: 1 anchor, 2 room, 3 short video. */
export const Recommend = record('Recommend', {
  id: always(text),
  title: always(text),
  linkId: always(text),
  cover: always(text),
  type: always(int),
  order: always(int),
  createTime: always(int),
});
export type Recommend = RecordOf<typeof Recommend>;
