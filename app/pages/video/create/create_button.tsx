// The way to a video of one's own.
import { ownPicture } from '../../../utils/pictures';
import { UserInfoUtil } from '../../../utils/user_info_util';

export function CreateButton() {
  return (
    <button
      className="pressable absolute right-26 bottom-[27.5px] size-55"
      aria-label="发布视频"
      onClick={() => UserInfoUtil.isLoginOrGotoLogin()}
    >
      <img src={ownPicture('video_message/button')} alt="" />
    </button>
  );
}
