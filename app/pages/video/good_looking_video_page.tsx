// Short clips: a tab for each category, with a grid of covers.
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { TabBar, TabPager } from '../../widget/bars/tabs';
import { useTypes } from '../../widget/bars/use_types';
import { CreateButton } from './create/create_button';
import { GlVideoList } from './gl_video_list';

export const GoodLookingVideoPage = observer(function GoodLookingVideoPage() {
  const [tab, showTab] = useState(0);
  const types = useTypes('glVideoType');
  return (
    <div className="relative flex h-full flex-col">
      <TabBar
        titles={types.map(({ name }) => name)}
        index={tab}
        onSelect={showTab}
        isScrollable
        className="h-40 border-b border-line bg-white"
      />
      <TabPager index={tab} onSettle={showTab} className="min-h-0 grow bg-paper">
        {types.map(({ id }) => (
          // "推荐" has no id, which reads as 0.
          <GlVideoList key={id} classifyId={id || null} />
        ))}
      </TabPager>
      <CreateButton />
    </div>
  );
});
