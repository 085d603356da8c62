// The articles that the app knows: one record each, read by every list and page, and the likes on them.
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { OnRefreshShareEvent } from '../../eventbus/events';
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { News } from '../../model/news';
import type { Followable } from '../../utils/follow_util';
import { likesOf } from '../../utils/likes';
import { PagedList } from '../../utils/paged_list';
import { SharedRecords } from '../../utils/shared_records';

const PAGE_SIZE = 10;

export const articles = new SharedRecords<News>(({ id }) => id);

export const readArticle = (id: string) => articles.one(ask.get(ServiceUrl.GET_NEWS, { id }, News.fromJson));

export const likes = likesOf<News>(
  ServiceUrl.DO_NEWS_GOOD,
  ({ id }) => readArticle(id),
  (news, changes) => articles.change(news, changes),
);

HotEventBusUtils.on(OnRefreshShareEvent, ({ type, targetId }) => {
  const news = type === 'news' && articles.find(targetId);
  if (news) articles.change(news, { share: news.share + 1 });
});

/** Those of a type, where 0 is all of them, or of an author. */
export function newsList(of: { typeId: number; userId?: string }): PagedList<News> {
  return new PagedList({
    load: (page) =>
      articles.list(ask.get(ServiceUrl.GET_NEWS_LIST, { page, num: PAGE_SIZE, ...of }, rowsOf(News))),
    id: ({ id }) => id,
    pageSize: PAGE_SIZE,
  });
}

/** An article knows whether its author is followed, but not by how many. */
export function authorOf(news: News): Followable {
  return {
    id: news.uid,
    fans: null,
    get isFollow() {
      return news.isFollow;
    },
    set isFollow(isFollow) {
      articles.change(news, { isFollow: isFollow === true });
    },
  };
}
