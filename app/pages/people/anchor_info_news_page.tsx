// The tab of an anchor's home with the articles.
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { News } from '../../model/news';
import { usePageState } from '../../routers/page_context';
import { PagedList } from '../../utils/paged_list';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { RefreshList } from '../../widget/lists/refresh_list';
import { NewsItem } from '../news/news_item';

const PAGE_SIZE = 10;

class AnchorInfoNewsPageState {
  readonly news: PagedList<News>;

  constructor(userId: string) {
    this.news = new PagedList({
      load: (page) =>
        ask.get(ServiceUrl.GET_NEWS_LIST, { page, num: PAGE_SIZE, typeId: 0, userId }, rowsOf(News)),
      id: ({ id }) => id,
      pageSize: PAGE_SIZE,
    });
  }

  initState(): void {
    void this.news.refresh();
  }
}

export function AnchorInfoNewsPage({ userId }: { userId: string }) {
  const { news } = usePageState(() => new AnchorInfoNewsPageState(userId));
  return (
    <div className="h-full bg-paper px-12">
      <RefreshList
        list={news}
        header={<div className="h-12" />}
        empty={<EmptyWidget image="home/img_blank" text="暂无内容~" />}
      >
        {(article) => <NewsItem news={article} />}
      </RefreshList>
    </div>
  );
}
