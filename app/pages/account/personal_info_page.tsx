// The signed-in user's own data: avatar, nickname, level, phone, password and WeChat account.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { usePageState } from '../../routers/page_context';
import { FileImageEx } from '../../widget/pictures/file_image';
import { FaceImage } from '../../widget/pictures/face_image';
import { TitleBar } from '../../widget/bars/title_bar';
import { maskedPhone } from './account_requests';
import { MenuRow } from '../../widget/bars/menu_row';
import { UserLevel } from '../../widget/texts/user_level';
import { PersonalInfoPageState } from './personal_info_page_state';

export const PersonalInfoPage = observer(function PersonalInfoPage() {
  const state = usePageState((page) => new PersonalInfoPageState(page));
  const { user, pickedFace } = state;
  const face = 'size-44 rounded-full object-cover';
  return (
    <div className="flex h-full flex-col bg-paper">
      <TitleBar title="个人资料" />
      <div className="no-scrollbar grow overflow-y-auto pb-safe">
        <div className="my-10">
          <MenuRow label="头像" onTap={state.openFaceMenu}>
            {pickedFace ? (
              <FileImageEx file={pickedFace} className={face} />
            ) : (
              <FaceImage src={user.face} className={face} />
            )}
          </MenuRow>
        </div>
        <MenuRow label="昵称" onTap={state.openUsername}>
          <b className="truncate font-semibold text-ink">{user.username}</b>
        </MenuRow>
        <MenuRow label="等级" onTap={state.openLevel}>
          <UserLevel grade={user.userGrade} />
        </MenuRow>
        <MenuRow label="绑定手机">{maskedPhone(user.phone)}</MenuRow>
        <MenuRow label="密码" onTap={state.openPassword}>
          {state.hasPassword ? (
            <span className="text-ink">********</span>
          ) : (
            <span className="text-mist">未设置</span>
          )}
        </MenuRow>
        {user.wxOpenid ? (
          <MenuRow label="绑定微信">
            <span className={clsx('truncate', user.wxName && 'font-semibold text-ink')}>{user.wxName}</span>
            <button
              className="pressable h-28 shrink-0 rounded-full bg-gold px-12 text-12 text-white"
              onClick={state.unbindWechat}
            >
              解除绑定
            </button>
          </MenuRow>
        ) : (
          <MenuRow label="绑定微信" onTap={state.bindWechat}>
            <span className="text-mist">暂无绑定</span>
          </MenuRow>
        )}
      </div>
    </div>
  );
});
