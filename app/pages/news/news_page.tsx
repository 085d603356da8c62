// The news: a tab for each type of articles.
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Tabs } from '../../widget/bars/tabs';
import { useTypes } from '../../widget/bars/use_types';
import { ALL_TYPES, NewsRecommendPage } from './news_recommend_page';

/**
 * Puts a fixed first tab with the id ALL_TYPES before the types that useTypes yields. Both the
 * title and the list of a tab come from the same array, and the list is keyed by type id, so it
 * stays with its type when more types arrive.
 */
export const NewsPage = observer(function NewsPage() {
  const types = [{ id: ALL_TYPES, name: '推荐' }, ...useTypes('newsType')];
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
        <NewsRecommendPage key={id} typeId={id} />
      ))}
    </Tabs>
  );
});
