// What is commented on: an article or a short video.
import type { Answer } from '../../http/ask';
import { News } from '../../model/news';
import { Video } from '../../model/video';
import { articles } from '../news/articles';
import { videos } from '../video/videos';
import type { SharedRecords } from '../../utils/shared_records';
import { type TopicType, talks } from './talk';

export interface Topic {
  type: TopicType;
  id: string;
  /** The record with the number of comments. */
  record: { readonly comment: number };
  /** One more, until the backend's count is there. */
  grow: () => void;
  /** Asks for the count, which the record takes. */
  count: () => Promise<Answer<unknown>>;
}

export const articleTopic = (news: News): Topic => topicOf('news', news, articles, News.create);
export const videoTopic = (video: Video): Topic => topicOf('story', video, videos, Video.create);

function topicOf<T extends { id: string; comment: number }>(
  type: TopicType,
  record: T,
  records: SharedRecords<T>,
  create: (counted: { id: string; comment: number }) => T,
): Topic {
  const { id } = record;
  const counted = (total: Answer<number>): Answer<T> =>
    total.ok ? { ok: true, value: create({ id, comment: total.value }) } : total;
  return {
    type,
    id,
    record,
    grow: () => void records.take(create({ id, comment: record.comment + 1 })),
    count: () => records.one(talks[type].countComments(id).then(counted)),
  };
}

/** False when it couldn't be had: the text is still to be sent. */
export async function commentOn(topic: Topic, body: string, onDone: () => void): Promise<boolean> {
  const isPosted = await talks[topic.type].comment(topic.id, body, onDone);
  if (isPosted) {
    topic.grow();
    void topic.count();
  }
  return isPosted;
}
