import { ownPicture } from '../../utils/pictures';
import { ToastUtil } from '../../utils/toast_util';
import { BannerWidget } from '../../widget/pictures/banner_widget';
import { MarqueeWidget } from '../../widget/texts/marquee_widget';
import { Switcher } from '../../widget/texts/switcher';
import type { Exhibit } from '../exhibit';

const PICTURES = ['cover.jpg', 'task/BG2.png', 'task/BG.png', 'missing.png'];

function banner(count: number) {
  const items = PICTURES.slice(0, count).map((name, index) => ({
    imageUrl: location.origin + ownPicture(name),
    caption: `第${index + 1}条`,
  }));
  return () => <BannerWidget items={items} bannerPress={(index) => ToastUtil.show(`Tapped ${index}`)} />;
}

export default {
  title: 'Banner and tickers',
  states: {
    'Four pictures, one missing': banner(4),
    'Two pictures': banner(2),
    'One picture': banner(1),
    'Vertical ticker': () => (
      <div className="h-40 bg-white px-16 text-14">
        <Switcher pause={3000}>
          {['决赛今晚开球', '主队换帅', '转会窗口关闭'].map((title) => (
            <button key={title} className="h-full" onClick={() => ToastUtil.show(title)}>
              {title}
            </button>
          ))}
        </Switcher>
      </div>
    ),
    'Name that fits, and one that does not': () => (
      <div className="flex gap-40 px-16">
        {['皇家', '门兴格拉德巴赫'].map((name) => (
          <div key={name} className="h-20 w-50 text-center text-12">
            <MarqueeWidget text={name} />
          </div>
        ))}
      </div>
    ),
  },
} satisfies Exhibit;
