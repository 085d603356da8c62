// The sheet that shares a room, a video, an article or a match as a web page.
import { usePage } from '../../routers/page_context';
import { ToastUtil } from '../../utils/toast_util';
import { IconTile } from '../../widget/buttons/icon_tile';
import { SheetFrame } from '../../widget/dialogs/sheet_frame';
import { type Shared, shareToWechat, shareToWeibo } from './share';

const notYet = () => ToastUtil.show('暂未开通');

export function ShareWidget({ isBlack, ...shared }: Shared & { isBlack: boolean }) {
  const page = usePage();
  const targets: [string, string, () => void][] = [
    ['微信', 'live/share_wechat', () => shareToWechat(page, shared, 'chat')],
    ['朋友圈', 'live/share_moments', () => shareToWechat(page, shared, 'moments')],
    ['QQ', 'live/share_QQ', notYet],
    ['QQ空间', 'live/share_izone', notYet],
    ['微博', 'live/share_microblog', () => shareToWeibo(page, shared)],
  ];
  return (
    <SheetFrame label="分享" isBlack={isBlack}>
      <h2 className="pt-16 pb-4 text-center text-14 text-slate night:text-white">分享到</h2>
      <div className="flex px-8 pb-12">
        {targets.map(([name, icon, share]) => (
          <IconTile key={name} icon={icon} name={name} onClick={share} />
        ))}
      </div>
    </SheetFrame>
  );
}
