// The news: a tab for each type of articles.
import { useState } from 'react';
import { RoomType } from '../../model/config';
import { SpUtil } from '../../platform/sp_util';
import { Tabs } from '../../widget/bars/tabs';
import { ALL_TYPES, NewsRecommendPage } from './news_recommend_page';

export function NewsPage() {
  const [types] = useState(() => [
    { id: ALL_TYPES, name: '推荐' },
    ...(SpUtil.getObjectList('newsType') ?? []).map(RoomType.fromJson),
  ]);
  const [index, select] = useState(0);
  return (
    <Tabs
      titles={types.map(({ name }) => name)}
      index={index}
      onSelect={select}
      isScrollable
      className="h-40 border-b-[0.5px] border-line bg-white"
    >
      {types.map(({ id }) => (
        <NewsRecommendPage key={id} typeId={id ?? ALL_TYPES} />
      ))}
    </Tabs>
  );
}
