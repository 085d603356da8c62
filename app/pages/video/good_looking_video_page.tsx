// Short clips: a tab for each category, with a grid of covers.
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { RoomType } from '../../model/config';
import { SpUtil } from '../../platform/sp_util';
import { TabBar, TabPager } from '../../widget/bars/tabs';
import { CreateButton } from './create/create_button';
import { GlVideoList } from './gl_video_list';

const readTypes = () => SpUtil.getObjectList('glVideoType');

export const GoodLookingVideoPage = observer(function GoodLookingVideoPage() {
  const [tab, showTab] = useState(0);
  // As they were when the page was made, so that no tab moves away under the user. Only on a first launch they may
  // come later.
  const [typesAtStart] = useState(readTypes);
  const types = (typesAtStart ?? readTypes() ?? []).map(RoomType.fromJson);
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
