// An anchor's settings of the own room: its type, its tags, its notice, and who the anchor is.
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { signedIn } from '../../http/signed_in';
import type { AnchorEntity } from '../../model/anchor_entity';
import { CustomRoute, FunctionUtil, pageStack, showSheet } from '../../routers/page_stack';
import { ListPage, ModifyAnchorPage } from '../../routers/pages';
import { ownPicture } from '../../utils/pictures';
import { SubStringUtil } from '../../utils/sub_string_util';
import { UserInfoUtil } from '../../utils/user_info_util';
import { RoundBackButton } from '../../widget/buttons/round_back_button';
import { AddTagsDialog } from '../../widget/dialogs/add_tags_dialog';
import { ListDialogWidget } from '../../widget/dialogs/list_dialog_widget';
import { FaceImage } from '../../widget/pictures/face_image';
import { AnchorLevel } from '../../widget/texts/anchor_level';
import { Diamond } from '../../widget/texts/diamond';
import { RoomNotice } from '../livingroom/room_notice';
import { ListKind } from '../people/list_kind';
import { OwnRoom } from './own_room';

interface Props {
  anchorEntity: AnchorEntity;
  /** Gets the place of another room type, once it is stored. */
  callback?: (roomType: number) => void;
}

export function AnchorInfoEditPage({ anchorEntity, callback }: Props) {
  const [room] = useState(() => new OwnRoom(anchorEntity));
  // The last broadcast has earned something.
  useEffect(() => void UserInfoUtil.refreshUser(), []);
  return (
    <div className="relative h-full bg-paper">
      <div className="no-scrollbar h-full overflow-y-auto pb-safe">
        <img
          src={ownPicture('mobile_Live/bg_personal')}
          alt=""
          className="h-[calc(140px+var(--safe-top))] w-full object-cover"
        />
        <Anchor roomId={room.anchorEntity.id} />
        <Settings room={room} callback={callback} />
      </div>
      <div className="absolute top-(--safe-top) left-8 mt-8">
        <RoundBackButton />
      </div>
    </div>
  );
}

const Anchor = observer(function Anchor({ roomId }: { roomId: string }) {
  const { user } = signedIn;
  if (!user) return null;
  const editIntro = () => pageStack.push(CustomRoute(ModifyAnchorPage, { kind: 'intro', id: roomId }));
  return (
    <section className="relative -mt-16 flex flex-col items-center rounded-t-16 bg-white px-16 pb-20">
      <FaceImage src={user.face} className="-mt-32 size-64 rounded-full border-2 border-white" />
      <div className="mt-8 flex max-w-full items-center gap-6">
        <h1 className="truncate text-16 font-semibold">{user.username}</h1>
        <AnchorLevel grade={user.anchorGrade} />
      </div>
      <p className="mt-8 flex max-w-full items-center text-14 text-slate">
        <span className="truncate">{user.intro || '暂无简介'}</span>
        <Link onTap={editIntro} label="编辑简介">
          编辑
        </Link>
      </p>
      <div className="mt-16 flex w-full text-center">
        <button
          className="pressable min-w-0 flex-1"
          onClick={() => UserInfoUtil.openOwn(ListPage, { listKind: ListKind.FOLLOWS })}
        >
          <Count value={user.follow} label="关注" />
        </button>
        <div className="min-w-0 flex-1">
          <Count value={user.fans} label="粉丝" />
        </div>
        <div className="min-w-0 flex-1">
          <Count value={user.goldReceive} label="收到钻石" sign={<Diamond />} />
        </div>
      </div>
    </section>
  );
});

function Count({ value, label, sign }: { value: number; label: string; sign?: ReactNode }) {
  return (
    <>
      <span className="flex items-center justify-center gap-3 text-20 font-semibold tabular-nums">
        {SubStringUtil.formatSubString(value)}
        {sign}
      </span>
      <span className="block text-12 text-mist">{label}</span>
    </>
  );
}

interface SettingsProps {
  room: OwnRoom;
  callback: Props['callback'];
}

const Settings = observer(function Settings({ room, callback }: SettingsProps) {
  const { anchorEntity, typeNames, tags } = room;
  const { id, notice } = anchorEntity;
  const chooseType = () =>
    showSheet(ListDialogWidget, {
      list: typeNames,
      onItemClick: async (index) => {
        if (await room.chooseType(index)) callback?.(index);
      },
    });
  const addTag = () => {
    if (room.hasRoomForTag()) FunctionUtil.popDialog(AddTagsDialog, { room });
  };
  const editNotice = () =>
    pageStack.push(
      CustomRoute(ModifyAnchorPage, { kind: 'roomNotice', content: notice, id, callback: room.takeNotice }),
    );
  return (
    <section className="m-12 rounded-8 bg-white px-16 pb-16 text-14">
      <h2 className="flex h-50 items-center gap-6 text-16 font-semibold">
        <img src={ownPicture('mobile_Live/icon_livemessage')} alt="" className="size-20" />
        开播设置
      </h2>
      <button className="pressable flex h-44 w-full items-center" onClick={chooseType}>
        直播类型
        <span className="ml-auto text-slate">{typeNames[room.typeIndex]}</span>
        <img src={ownPicture('personal_center/icon_enter')} alt="" className="-mr-4 size-20" />
      </button>
      <Row title="直播标签" action="添加" onTap={addTag} />
      {tags.length > 0 && (
        <ul className="flex flex-wrap gap-6 pb-8">
          {tags.map((tag, index) => (
            <li
              key={index}
              className="flex max-w-full items-center rounded-4 bg-paper pl-8 text-12 text-slate"
            >
              <span className="truncate">{tag}</span>
              <button
                className="pressable shrink-0 p-6"
                aria-label={`删除标签${tag}`}
                onClick={() => void room.removeTag(tag)}
              >
                <img
                  src={ownPicture('mobile_Live/icon_delete2')}
                  alt=""
                  className="size-16 opacity-50 brightness-0"
                />
              </button>
            </li>
          ))}
        </ul>
      )}
      <Row title="直播公告" action="编辑" onTap={editNotice} />
      {notice ? (
        <RoomNotice notice={notice} isNamed={false} className="text-12 text-slate" />
      ) : (
        <p className="text-12 text-mist">暂无直播公告</p>
      )}
    </section>
  );
});

function Row({ title, action, onTap }: { title: string; action: string; onTap: () => void }) {
  return (
    <div className="flex h-44 items-center justify-between border-t-[0.5px] border-line">
      <h3>{title}</h3>
      <Link onTap={onTap} label={`${action}${title}`}>
        {action}
      </Link>
    </div>
  );
}

function Link({ children, label, onTap }: { children: string; label: string; onTap: () => void }) {
  return (
    <button
      className="pressable -mr-8 shrink-0 p-8 font-semibold text-gold"
      aria-label={label}
      onClick={onTap}
    >
      {children}
    </button>
  );
}
