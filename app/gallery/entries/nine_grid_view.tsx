import { NineGridView } from '../../widget/pictures/nine_grid_view';
import type { NineGridType } from '../../widget/pictures/nine_grid_layout';
import type { Exhibit } from '../exhibit';

const COLORS = [
  '#efb36e',
  '#765b30',
  '#606972',
  '#9da7b3',
  '#f44336',
  '#3f454b',
  '#5b8def',
  '#3fb27f',
  '#b06ad4',
];

function groups(type: NineGridType, className = 'bg-line') {
  return () => (
    <div className="flex flex-wrap items-start gap-10 px-16">
      {[1, 2, 3, 4, 5, 7, 12].map((members) => (
        <NineGridView
          key={members}
          type={type}
          width={60}
          height={60}
          className={className}
          itemCount={members}
          itemBuilder={(index) => <div className="size-full" style={{ background: COLORS[index] }} />}
        />
      ))}
    </div>
  );
}

export default {
  title: 'Group avatar',
  states: {
    weChatGp: groups('weChatGp', 'rounded-4 bg-line'),
    dingTalkGp: groups('dingTalkGp'),
    qqGp: groups('qqGp', ''),
    normal: groups('normal'),
    weChat: groups('weChat'),
    weiBo: groups('weiBo'),
  },
} satisfies Exhibit;
