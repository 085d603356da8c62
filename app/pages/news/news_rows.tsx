// A list of articles that fills its tab.
import type { ReactNode } from 'react';
import type { News } from '../../model/news';
import type { PagedList } from '../../utils/paged_list';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { RefreshList } from '../../widget/lists/refresh_list';
import { NewsItem } from './news_item';

/**
 * Joins a paged list of articles to RefreshList and draws its entries as NewsItem rows, with a
 * notice for an empty list.
 */
interface Props {
  news: PagedList<News>;
  header?: ReactNode;
  /** In place of refreshing the list alone. */
  onRefresh?: () => Promise<unknown>;
}

/**
 * The padded box around the header is drawn even without a header, which keeps the gap above the
 * first row.
 */
export function NewsRows({ news, header, onRefresh }: Props) {
  return (
    <div className="h-full bg-paper px-12">
      <RefreshList
        list={news}
        onRefresh={onRefresh}
        header={<div className="pt-12">{header}</div>}
        empty={<EmptyWidget image="home/img_blank" text="暂无内容~" />}
      >
        {(article) => <NewsItem news={article} />}
      </RefreshList>
    </div>
  );
}
