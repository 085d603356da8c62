// The tab of an anchor's home with the articles.
import { useEffect, useState } from 'react';
import { newsList } from '../news/articles';
import { NewsRows } from '../news/news_rows';

export function AnchorInfoNewsPage({ userId }: { userId: string }) {
  const [news] = useState(() => newsList({ typeId: 0, userId }));
  useEffect(() => void news.refresh(), [news]);
  return <NewsRows news={news} />;
}
