// News articles.
import { int, record, text, truth, type RecordOf } from './codec';

/** An article; `content` is HTML. */
export const News = record(
  'News',
  {
    id: text,
    uid: text,
    typeId: int,
    typeName: text,
    title: text,
    author: text,
    intro: text,
    cover: text,
    content: text,
    tags: text,
    pv: int,
    good: int,
    share: int,
    comment: int,
    state: truth,
    origin: text,
    addTime: int,
    isGood: truth,
    aface: text,
    isFollow: truth,
  },
  { alsoCheck: { from: text } },
);
export type News = RecordOf<typeof News>;
