// Rows of the message list: a conversation, and the two that gather notices of followers and of the system.
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Group } from '../../../model/group';
import type { PrivateMessage } from '../../../model/private_message';
import { SpUtil } from '../../../platform/sp_util';
import { showSheet } from '../../../routers/page_stack';
import { ListPage } from '../../../routers/pages';
import { SystemPage } from '../pages';
import { FollowUtil } from '../../../utils/follow_util';
import { isolated } from '../../../utils/isolated';
import { ownPicture } from '../../../utils/pictures';
import { UserInfoUtil } from '../../../utils/user_info_util';
import { AboutTime } from '../../../widget/texts/about_time';
import { EmojiText } from '../../../widget/texts/emoji_text';
import { ListDialogWidget } from '../../../widget/dialogs/list_dialog_widget';
import { FaceImage } from '../../../widget/pictures/face_image';
import { askFirst } from '../../../widget/dialogs/show_confirm_dialog';
import { ListKind } from '../../people/list_kind';
import type { Conversation, ConversationStore } from '../engine/conversation_store';
import { membersOf } from '../engine/group_cache';
import { GroupPicture } from '../group/group_picture';
import { type ConversationKey, MessageType } from '../engine/message_types';
import { linkOf, readNotice } from './notice';
import { openGroupChat, openPartnerChat } from '../open_conversation';
import { UnreadBadge, UnreadDot } from './unread_badge';

interface Props {
  conversation: Conversation;
  /** Undefined for a partner, and for a group that is no more. */
  group: Group | undefined;
  /** What is not in `group` may only be unknown yet. */
  isGroupKnown: boolean;
  /** Undefined for a partner who is none. */
  friend: PrivateMessage | undefined;
  conversations: ConversationStore;
  /** Over a live room chats open as sheets. */
  isInRoom?: boolean;
}

export const ConversationRow = observer(function ConversationRow({
  conversation,
  group,
  isGroupKnown,
  friend,
  conversations,
  isInRoom,
}: Props) {
  const { key, message, count } = conversation;
  // Messages stay under the name of their time.
  const { nickname, face } = friend ?? message;
  // It can be written to before anything is known of it.
  const chatGroup = group ?? (isGroupKnown ? undefined : Group.create({ id: key.id, name: '群聊' }));

  function open() {
    void conversations.markRead(key);
    if (!key.isGroup) openPartnerChat({ userId: key.id, nickname, face }, isInRoom);
    else if (chatGroup) openGroupChat(chatGroup, isInRoom);
  }

  return (
    <Row
      picture={
        key.isGroup ? (
          <GroupPicture
            members={group ? membersOf(group) : []}
            type="dingTalkGp"
            className="rounded-full bg-[#e9ecf0]"
          />
        ) : (
          <FaceImage src={face} className="size-40 rounded-full" />
        )
      }
      badge={<UnreadBadge count={count} />}
      title={key.isGroup ? (chatGroup ? chatGroup.name : '该群已解散') : nickname}
      preview={previewOf(message, key.isGroup)}
      time={message.time}
      open={open}
      openMenu={() => openMenu(key, nickname, conversations)}
    />
  );
});

function openMenu(key: ConversationKey, nickname: string | null, conversations: ConversationStore): void {
  showSheet(ListDialogWidget, {
    list: key.isGroup ? ['删除对话'] : ['删除对话', '加入黑名单'],
    onItemClick: (index) => {
      if (index === 0) askFirst('您确认删除该对话？', () => void conversations.delete(key));
      else {
        askFirst('您确认将该用户加入黑名单？（该用户将无法关注、评论、私信你）', () =>
          FollowUtil.block(key.id, nickname),
        );
      }
    },
  });
}

export const FollowersRow = observer(function FollowersRow({ conversations }: Pick<Props, 'conversations'>) {
  const { follower } = conversations;
  if (!follower) return null;
  return (
    <Row
      picture={<img src={ownPicture('video_message/icon_fans')} alt="" className="size-40" />}
      badge={<UnreadBadge count={SpUtil.getInt('fansCount')} />}
      title="粉丝"
      preview={`用户“${isolated(readNotice(follower)?.nickname ?? follower.nickname)}”已关注了您！`}
      time={follower.time}
      open={() => {
        conversations.readFollowers();
        UserInfoUtil.openOwn(ListPage, { listKind: ListKind.FANS });
      }}
    />
  );
});

export const SystemRow = observer(function SystemRow({ conversations }: Pick<Props, 'conversations'>) {
  const { systemNotice } = conversations;
  if (!systemNotice) return null;
  const notice = readNotice(systemNotice);
  const link = linkOf(systemNotice);
  return (
    <Row
      picture={<img src={ownPicture('video_message/icon_inform')} alt="" className="size-40" />}
      badge={SpUtil.getInt('systemCount') > 0 && <UnreadDot />}
      title="官方助手"
      preview={notice && `${notice.title}：${String(notice.body)}${link ? ` ${link.label}>` : ''}`}
      time={systemNotice.time}
      open={() => {
        conversations.readSystemNotices();
        UserInfoUtil.openOwn(SystemPage, {});
      }}
    />
  );
});

/** What the newest message says, on one line. */
function previewOf({ type, body, nickname }: PrivateMessage, isGroup: boolean): string {
  switch (type) {
    case MessageType.TEXT:
      return String(body ?? '');
    case MessageType.PICTURE:
      return '[图片]';
    case MessageType.VIDEO:
      return '[视频]';
    case MessageType.VOICE:
      return '[语音]';
    case MessageType.RECALLED_BY_ME:
      return '你撤回了一条消息';
    case MessageType.RECALLED:
      return `${isolated(nickname)}撤回了一条消息`;
    default:
      return isGroup ? '点击查看群消息' : String(body ?? '');
  }
}

interface RowProps {
  picture: ReactNode;
  badge: ReactNode;
  title: string | null;
  preview: string | null;
  time: number | null;
  open: () => void;
  openMenu?: () => void;
}

function Row({ picture, badge, title, preview, time, open, openMenu }: RowProps) {
  return (
    <div className="flex h-68 items-center border-b-[0.5px] border-line bg-white">
      <button
        className="pressable flex h-full min-w-0 grow items-center gap-12 pl-16 text-left"
        onClick={open}
      >
        <span className="relative shrink-0">
          {picture}
          {badge}
        </span>
        <span className="min-w-0 grow">
          <span className="flex items-center gap-8">
            <b className="min-w-0 grow truncate text-15 leading-21 font-semibold">{title}</b>
            <span className="shrink-0 text-10 text-mist">{time !== null && <AboutTime time={time} />}</span>
          </span>
          <span className="mt-3 block truncate text-12 leading-17 text-slate">
            <EmojiText content={preview ?? ''} imageSize={16} isOneLine />
          </span>
        </span>
      </button>
      {openMenu ? (
        <button className="pressable h-full shrink-0 px-12" aria-label="更多" onClick={openMenu}>
          <img src={ownPicture('video_message/icon_more')} alt="" className="size-24" />
        </button>
      ) : (
        <i className="w-48 shrink-0" />
      )}
    </div>
  );
}
