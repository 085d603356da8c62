// The articles that the app knows: one record each, read by every list and page, and the likes on them.
import { ServiceUrl } from '../../http/service_url';
import type { News } from '../../model/news';
import { SharedRecords } from '../../utils/shared_records';
import { likesOf } from '../../utils/likes';

export const articles = new SharedRecords<News>(({ id }) => id);

export const likes = likesOf<News>(ServiceUrl.DO_NEWS_GOOD, (news, changes) =>
  articles.change(news, changes),
);
