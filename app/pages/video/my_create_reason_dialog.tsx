// Why a video was refused, and the ways on from there.
import type { Video } from '../../model/video';
import { usePage } from '../../routers/page_context';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { ownPicture } from '../../utils/pictures';
import { BigButton } from '../../widget/buttons/big_button';
import { MyCreateEditPage } from './pages';
import { startCreating } from './video_creation';

export function MyCreateReasonDialog({ video }: { video: Video }) {
  const page = usePage();
  const edit = () => pageStack.push(CustomRoute(MyCreateEditPage, { draft: { edited: video } }));
  const button = { picture: 'common/button_default', size: 'h-[0.88rem] w-full text-18' };
  return (
    <div
      className="flex h-319 w-262 flex-col rounded-8 bg-size-[100%_100%] px-20 pt-72 pb-20"
      style={{ backgroundImage: `url(${ownPicture('video_message/popup_bg')})` }}
      role="alertdialog"
      aria-label="审核失败"
    >
      <p className="line-clamp-2 grow text-14 wrap-anywhere">{video.reason}</p>
      <BigButton {...button} onTap={startCreating}>
        重新上传视频
      </BigButton>
      <BigButton {...button} className="mt-[0.12rem]" onTap={edit}>
        编辑视频信息
      </BigButton>
      <button
        className="pressable mt-[0.18rem] h-[0.88rem] shrink-0 rounded-8 border border-gold text-18 text-gold"
        onClick={page.close}
      >
        取消
      </button>
    </div>
  );
}
