// Short clips: a tab for each category, with a grid of covers.
import { useState } from 'react';
import { RoomType } from '../../model/config';
import { SpUtil } from '../../platform/sp_util';
import { TabBar, TabPager } from '../../widget/bars/tabs';
import { CreateButton } from './create/create_button';
import { GlVideoList } from './gl_video_list';

/** "推荐" has no id, which reads as 0. */
const readTypes = () => (SpUtil.getObjectList('glVideoType') ?? []).map(RoomType.fromJson);

export function GoodLookingVideoPage() {
  const [tab, showTab] = useState(0);
  // As they were when the page was made, so that no tab moves away under the user.
  const [types] = useState(readTypes);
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
          <GlVideoList key={id} classifyId={id || null} />
        ))}
      </TabPager>
      <CreateButton />
    </div>
  );
}
