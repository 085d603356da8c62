// A group's members, its settings, and the way out of it.
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { Group } from '../../../model/group';
import { usePageState } from '../../../routers/page_context';
import { CustomDownToTopRoute, CustomRoute, FunctionUtil, pageStack } from '../../../routers/page_stack';
import { ModifyAnchorPage } from '../../../routers/pages';
import { AddFriendPage, GroupNoticePage } from '../pages';
import { ownPicture } from '../../../utils/pictures';
import { ToastUtil } from '../../../utils/toast_util';
import { MenuRow } from '../../../widget/bars/menu_row';
import { ModifyValueDialog } from '../../../widget/dialogs/modify_value_dialog';
import { FaceImage } from '../../../widget/pictures/face_image';
import { TitleBar } from '../../../widget/bars/title_bar';
import { Toggle } from '../../../widget/buttons/toggle';
import type { PickPurpose } from './add_friend_state';
import { GroupDetailState } from './group_detail_state';
import { openMemberCard } from './member_card';

/** Of the members; the rest is counted, not shown. */
const MOST_SHOWN = 23;

export const GroupDetailPage = observer(function GroupDetailPage({ group: opened }: { group: Group }) {
  const state = usePageState((page) => new GroupDetailState(page, opened));
  const { isOwner, takesInvitations, self } = state;
  return (
    <div className="flex h-full flex-col bg-paper">
      <TitleBar title="群聊详情" />
      <div className="no-scrollbar mt-10 min-h-0 grow overflow-y-auto pb-safe">
        <Members state={state} />
        {(isOwner || takesInvitations) && <Invitations state={state} />}
        <div className="mt-10">
          {isOwner && (
            <Switched label="允许用户邀请好友进入群聊" isOn={takesInvitations} onTap={state.doGroupInvite} />
          )}
          <Name state={state} />
          <Notice state={state} />
          <MenuRow
            label="群备注修改"
            onTap={() =>
              FunctionUtil.popDialog(ModifyValueDialog, {
                title: '群备注修改',
                hint: self?.nickname ?? '',
                value: state.doGroupRemark,
              })
            }
          >
            <span className="truncate">{self?.nickname}</span>
          </MenuRow>
          {isOwner && <Switched label="全体禁言" isOn={state.isMuted} onTap={state.doGroupBan} />}
        </div>
        <div className="my-10">
          <Switched label="消息免打扰" isOn={self?.mute === true} onTap={state.doGroupMute} />
        </div>
        <button
          className="h-54 w-full bg-white text-15 font-semibold text-alert active:bg-paper"
          onClick={state.askToLeave}
        >
          删除并退出群聊
        </button>
      </div>
    </div>
  );
});

interface Part {
  state: GroupDetailState;
}

const Members = observer(function Members({ state }: Part) {
  const { group, members, isOwner, takesInvitations } = state;
  const pick = (purpose: PickPurpose) => () =>
    pageStack.push(CustomDownToTopRoute(AddFriendPage, { purpose, group }));
  return (
    <ul className="grid grid-cols-5 bg-white px-6 py-6">
      {members.slice(0, MOST_SHOWN).map(({ userId, nickname, face }) => (
        <Cell key={userId} name={nickname ?? ''} onTap={() => openMemberCard(group, userId ?? '')}>
          <FaceImage src={face} className="size-full rounded-full" />
        </Cell>
      ))}
      {(isOwner || takesInvitations) && (
        <Cell label="添加群成员" onTap={pick('add')}>
          <img src={ownPicture('video_message/icon_add3')} alt="" className="size-full" />
        </Cell>
      )}
      {isOwner && (
        <Cell label="移除群成员" onTap={pick('remove')}>
          <img src={ownPicture('video_message/icon_decrease')} alt="" className="size-full" />
        </Cell>
      )}
    </ul>
  );
});

function Cell(props: { name?: string; label?: string; onTap: () => void; children: ReactNode }) {
  return (
    <li className="aspect-[.7] min-w-0 px-4 pt-10">
      <button className="pressable w-full" aria-label={props.label} onClick={props.onTap}>
        <span className="mx-auto mb-6 block aspect-square w-[82%] max-w-55">{props.children}</span>
        <span className="block truncate text-12">{props.name}</span>
      </button>
    </li>
  );
}

function Invitations({ state: { invitation } }: Part) {
  const outside = [
    { text: '口令分享至微信', act: invitation.shareToWechat },
    { text: '口令分享至QQ', act: () => ToastUtil.show('暂未开通') },
  ];
  return (
    <>
      <section className="mt-10 bg-white px-16 py-14">
        <h2 className="flex items-center justify-between text-15">
          邀请用户进群
          <button className="pressable -my-10 py-10 text-14 text-gold" onClick={invitation.copy}>
            复制群口令
          </button>
        </h2>
        <p className="mt-6 text-12 text-mist">通过私信或评论发送群口令，对方“长按”—“复制”，即可进入该群</p>
      </section>
      <section className="border-t-[0.5px] border-line bg-white px-16 py-14">
        <h2 className="text-15">邀请站外用户</h2>
        <div className="mt-12 flex gap-12">
          {outside.map(({ text, act }) => (
            <button
              key={text}
              className="h-40 flex-1 rounded-4 border border-gold text-14 text-gold active:bg-paper"
              onClick={() => void act()}
            >
              {text}
            </button>
          ))}
        </div>
      </section>
    </>
  );
}

const Name = observer(function Name({ state }: Part) {
  const { name } = state.group;
  const rename = () =>
    FunctionUtil.popDialog(ModifyValueDialog, {
      title: '修改群昵称',
      hint: name ?? '',
      value: state.doGroupName,
    });
  return (
    <MenuRow label="群昵称修改" onTap={state.isOwner ? rename : undefined}>
      <span className="truncate">{name}</span>
    </MenuRow>
  );
});

const Notice = observer(function Notice({ state }: Part) {
  const { group, isOwner } = state;
  const content = group.notice ?? '';
  const change = () => {
    const id = group.id ?? '';
    pageStack.push(
      CustomRoute(ModifyAnchorPage, { kind: 'groupNotice', content, id, callback: state.setNotice }),
    );
  };
  return (
    <>
      <MenuRow label="我的群公告" onTap={isOwner ? change : undefined} />
      {content && (
        <button
          className="w-full border-b-[0.5px] border-line bg-white px-16 py-12 text-left text-14 text-slate active:bg-paper"
          onClick={() => pageStack.push(CustomRoute(GroupNoticePage, { group }))}
        >
          <span className="line-clamp-3 wrap-anywhere whitespace-pre-wrap">{content}</span>
        </button>
      )}
    </>
  );
});

function Switched(props: { label: string; isOn: boolean; onTap: () => void }) {
  return (
    <MenuRow label={props.label}>
      <Toggle {...props} />
    </MenuRow>
  );
}
