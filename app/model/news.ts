// News articles.
import { always, int, record, text, truth, type RecordOf } from './codec';

/** An article; `content` is HTML. */
export const News = record(
  'News',
  {
    id: always(text),
    uid: always(text),
    typeId: always(int),
    typeName: always(text),
    title: always(text),
    author: always(text),
    intro: always(text),
    cover: always(text),
    content: always(text),
    tags: always(text),
    pv: always(int),
    good: always(int),
    share: always(int),
    comment: always(int),
    state: always(truth),
    origin: always(text),
    addTime: always(int),
    isGood: always(truth),
    aface: always(text),
    isFollow: always(truth),
  },
  { alsoCheck: { from: text } },
);
export type News = RecordOf<typeof News>;
