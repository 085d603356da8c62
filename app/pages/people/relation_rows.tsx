// The rows of the user's own lists of people, each with what can be done about it.
import { observer } from 'mobx-react-lite';
import { ask } from '../../http/ask';
import type { ReactNode } from 'react';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { OnRefreshBlackListEvent, OnRefreshListDataEvent } from '../../eventbus/events';
import { ServiceUrl } from '../../http/service_url';
import type { AnchorEntity } from '../../model/anchor_entity';
import type { BlackList, RoomUserInfo } from '../../model/user_info';
import { showSheet } from '../../routers/page_stack';
import { DateUtil } from '../../utils/date_util';
import { FollowUtil } from '../../utils/follow_util';
import { isolated } from '../../utils/isolated';
import { StartPage } from '../../utils/start_live_room';
import { SubStringUtil } from '../../utils/sub_string_util';
import { ToastUtil } from '../../utils/toast_util';
import { AboutTime } from '../../widget/texts/about_time';
import { buttonGround } from '../../widget/buttons/button_ground';
import { FollowText } from '../../widget/buttons/follow_text';
import { IconButton } from '../../widget/buttons/icon_button';
import { ListDialogWidget } from '../../widget/dialogs/list_dialog_widget';
import { FaceImage } from '../../widget/pictures/face_image';
import { NetImage } from '../../widget/pictures/net_image';
import { askFirst } from '../../widget/dialogs/show_confirm_dialog';
import { Chip } from './card_parts';
import { openPersonCard } from './open_person_card';

const LINE = 'flex w-full items-center border-b-[0.5px] border-line bg-white';

function Who({ face, name, children }: { face: string | null; name: string | null; children?: ReactNode }) {
  return (
    <>
      <FaceImage src={face} className="size-46 shrink-0 rounded-full" />
      <span className="min-w-0 grow">
        <span className="block truncate text-15 leading-21 font-semibold">{name}</span>
        {children && <span className="mt-3 block truncate text-12 leading-17 text-slate">{children}</span>}
      </span>
    </>
  );
}

/** Somebody whom the user follows, or a fan. */
export const UserinfoItem = observer(function UserinfoItem(props: { user: RoomUserInfo; isFan: boolean }) {
  const { user, isFan } = props;
  return (
    <div className={LINE}>
      <button
        className="pressable flex min-w-0 grow items-center gap-12 py-12 pl-16 text-left"
        onClick={() => openPersonCard(user.id)}
      >
        <Who face={user.face} name={user.username}>
          {isFan ? (
            <>
              关注了你·
              <AboutTime time={user.createTime} pattern="yyyy-MM-dd" />
            </>
          ) : (
            `粉丝：${SubStringUtil.formatSubString(user.fans)}`
          )}
        </Who>
      </button>
      <button
        className="pressable px-16 py-12"
        aria-pressed={user.isFollow}
        onClick={() => void FollowUtil.doFollowOrDelete(user)}
      >
        <FollowText
          isFollow={user.isFollow}
          labels={[isFan ? '回关' : '关注', '取消关注']}
          width={68}
          height={30}
        />
      </button>
    </div>
  );
});

/** Takes a row away at the backend, and then wherever it is shown. */
export async function doDelete(url: string, marker: string, id: string): Promise<boolean> {
  const outcome = await ask.delete(url, { selectId: id });
  if (outcome.ok) HotEventBusUtils.fire(new OnRefreshListDataEvent(marker, id));
  else ToastUtil.show(outcome.message);
  return outcome.ok;
}

export function BlacklistItem({ user: { id, username, face } }: { user: BlackList }) {
  async function remove() {
    if (await doDelete(ServiceUrl.DO_BLACKLIST, 'hmd', id)) {
      HotEventBusUtils.fire(new OnRefreshBlackListEvent());
    }
  }
  return (
    <div className={`${LINE} gap-12 pl-16`}>
      <Who face={face} name={username} />
      <button
        className="pressable px-16 py-20"
        onClick={() => askFirst(`您确认从黑名单移除${isolated(username)}？`, () => void remove())}
      >
        <span
          className="flex h-30 w-60 items-center justify-center rounded-4 text-12 text-gold"
          style={buttonGround('common/button_selected')}
        >
          移除
        </span>
      </button>
    </div>
  );
}

/** A room whose start the user awaits. */
export function LivingRoomListItem({ room }: { room: AnchorEntity }) {
  const { id, name, cover, roomType, startTime, face, username } = room;
  const showMenu = () =>
    showSheet(ListDialogWidget, {
      list: ['取消开播提醒'],
      onItemClick: () => void doDelete(ServiceUrl.DO_REMIND, 'zqtx', id),
    });
  return (
    <div className={`${LINE} relative`}>
      <button
        className="pressable flex min-w-0 grow gap-12 px-16 py-12 text-left"
        onClick={() => StartPage.startLiveRoom(room)}
      >
        <NetImage
          src={cover}
          fallback="cover.jpg"
          className="aspect-[5/3] w-[min(130px,var(--app-width)-224px)] shrink-0 rounded-4"
        />
        <span className="flex min-w-0 grow flex-col justify-between">
          <span className="truncate text-15 font-semibold">{name}</span>
          <span className="flex items-center gap-6 text-11 text-slate">
            <Chip>{roomType}</Chip>
            {startTime ? (
              <time className="shrink-0">{DateUtil.getFormartData('yyyy年MM月dd HH:mm:ss', startTime)}</time>
            ) : null}
          </span>
          <span className="flex h-24 items-center gap-6 pr-30 text-12 text-slate">
            <FaceImage src={face} className="size-20 shrink-0 rounded-full" />
            <span className="truncate">{username}</span>
          </span>
        </span>
      </button>
      <span className="absolute right-12 bottom-8 flex">
        <IconButton icon="video_message/icon_more" label="更多" size="m-4 size-24" onClick={showMenu} />
      </span>
    </div>
  );
}
