// The row of an article in every list of news.
import { observer } from 'mobx-react-lite';
import type { News } from '../../model/news';
import { usePage } from '../../routers/page_context';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { NewsDetailPage } from '../../routers/pages';
import { ownPicture } from '../../utils/pictures';
import { articles } from './articles';
import { NetImage } from '../../widget/pictures/net_image';

interface Props {
  news: News;
  /** The article comes in place of the page with this row: one doesn't leaf back through all that one has read. */
  replaceRoute?: boolean;
}

export const NewsItem = observer(function NewsItem({ news, replaceRoute = false }: Props) {
  const page = usePage();
  function open() {
    const article = CustomRoute(NewsDetailPage, { news });
    if (replaceRoute) pageStack.replace(page, article);
    else pageStack.push(article);
    articles.change(news, { pv: news.pv + 1 });
  }
  return (
    <button
      className="pressable flex w-full items-center gap-12 border-b-[0.5px] border-line bg-white p-12 text-left"
      onClick={open}
    >
      <span className="flex min-w-0 grow flex-col gap-12">
        <span className="line-clamp-2 text-14 leading-20">{news.title}</span>
        <span className="flex items-center text-12 leading-17 text-mist">
          <span className="mr-16 truncate text-gold">#{news.typeName}</span>
          <img src={ownPicture('NEWS/icon_view')} alt="阅读" className="mr-3 size-16" />
          {news.pv}
        </span>
      </span>
      <NetImage src={news.cover} fallback="cover.jpg" className="h-60 w-90 shrink-0 rounded-4" />
    </button>
  );
});
