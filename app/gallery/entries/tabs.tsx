import { useState } from 'react';
import { ToastUtil } from '../../utils/toast_util';
import { TabBar, Tabs } from '../../widget/bars/tabs';
import { RefreshScroll } from '../../widget/lists/refresh_scroll';
import type { Exhibit } from '../exhibit';

const CATEGORIES = ['推荐', '足球', '篮球', '电竞', '综合体育', '网球', '羽毛球', '台球'];

function Pages({ titles, isScrollable }: { titles: string[]; isScrollable?: boolean }) {
  const [index, setIndex] = useState(0);
  return (
    <div className="h-240 bg-white">
      <Tabs titles={titles} index={index} onSelect={setIndex} isScrollable={isScrollable}>
        {titles.map((title) => (
          <div key={title} className="flex h-full flex-col items-center justify-center gap-12 bg-paper">
            {title}
            <input className="w-200 rounded-4 bg-white p-8" placeholder="Keeps its text" />
          </div>
        ))}
      </Tabs>
    </div>
  );
}

function Lists() {
  const [index, setIndex] = useState(0);
  return (
    <div className="h-300 bg-white">
      <Tabs titles={['直播', '视频']} index={index} onSelect={setIndex}>
        {['直播', '视频'].map((title) => (
          <RefreshScroll key={title} onRefresh={() => new Promise((resolve) => setTimeout(resolve, 800))}>
            {Array.from({ length: 20 }, (_, row) => (
              <button
                key={row}
                className="h-50 border-b border-line"
                onClick={() => ToastUtil.show(`${title} ${row}`)}
              >
                {title} {row}
              </button>
            ))}
          </RefreshScroll>
        ))}
      </Tabs>
    </div>
  );
}

function Pills() {
  const [index, setIndex] = useState(0);
  return (
    <TabBar
      titles={['足球', '篮球']}
      index={index}
      onSelect={setIndex}
      hasUnderline={false}
      className="mx-auto h-34 w-140 rounded-4 border border-gold bg-white p-3"
      tabClassName={(isSelected) =>
        isSelected ? 'rounded-4 bg-linear-to-b from-[#ffdf9b] to-gold font-semibold' : ''
      }
    />
  );
}

export default {
  title: 'Tabs',
  states: {
    'Sharing the width': () => <Pages titles={['足球', '篮球', '关注']} />,
    Scrollable: () => <Pages titles={CATEGORIES} isScrollable />,
    'With lists': Lists,
    'Other looks': Pills,
  },
} satisfies Exhibit;
