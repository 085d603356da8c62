// What lies over the camera's picture while on the air: who is there, how long it has been, and the anchor's tools.
import { observer } from 'mobx-react-lite';
import { signedIn } from '../../http/signed_in';
import { PopRoute, pageStack, showLightSheet } from '../../routers/page_stack';
import { ChooseMoreLiveWidget, PrivatemessageListWidget } from '../../routers/pages';
import { ownPicture } from '../../utils/pictures';
import { IconButton } from '../../widget/buttons/icon_button';
import { FaceImage } from '../../widget/pictures/face_image';
import { CommentDialogPage } from '../livingroom/chat/comment_dialog_page';
import { RewardRecordWidget } from '../livingroom/gifts/reward_record_widget';
import { MemberCount, MemberFaces } from '../livingroom/room_title';
import { RoomSheets } from '../livingroom/sheets/room_sheets';
import type { Broadcast } from './broadcast';

export const LiveTitle = observer(function LiveTitle({ broadcast }: { broadcast: Broadcast }) {
  const { user } = signedIn;
  return (
    <div className="mt-5 flex h-53 shrink-0 items-center gap-8 px-12 text-white">
      <button
        className="pressable flex h-38 w-120 shrink-0 items-center gap-6 rounded-full bg-black/30 px-5 text-left"
        aria-label="我的名片"
        onClick={broadcast.openAnchor}
      >
        <FaceImage src={user?.face ?? null} className="size-28 shrink-0 rounded-full" />
        <span className="min-w-0">
          <span className="block truncate text-12 leading-tight">{user?.username}</span>
          <span className="flex items-center gap-3 text-10 leading-tight">
            <img src={ownPicture('live/icon_hot2')} alt="" className="size-8" />
            {user?.fans ?? 0}
          </span>
        </span>
      </button>
      <MemberFaces session={broadcast} isFromRight />
      <MemberCount session={broadcast} />
    </div>
  );
});

export const NetworkAndTimeWidget = observer(function NetworkAndTimeWidget(props: { broadcast: Broadcast }) {
  const { networkText, timeText } = props.broadcast;
  return (
    <div className="ml-12 flex shrink-0 items-center gap-8 self-start rounded-full bg-black/30 px-10 py-4 text-white">
      <span className="flex items-center gap-4 text-10" role="status">
        <img src={ownPicture('mobile_Live/icon_wifi_good')} alt="" className="h-8 w-11" />
        {networkText}
      </span>
      <time className="text-12 tabular-nums">{timeText}</time>
    </div>
  );
});

interface BottomProps {
  broadcast: Broadcast;
  isInputBlack: boolean;
  askToFinish: () => void;
}

export function LiveBottom({ broadcast, isInputBlack, askToFinish }: BottomProps) {
  const { chat, gifts, anchorEntity } = broadcast;

  const write = () =>
    pageStack.push(
      PopRoute(CommentDialogPage, {
        isPortrait: true,
        showEmoji: false,
        isBlack: isInputBlack,
        draft: broadcast.draft,
        onDraft: broadcast.keepDraft,
        onSubmit: (text) => {
          chat.say(text);
          return true;
        },
      }),
    );

  const showGifts = () => {
    void gifts.load();
    showLightSheet(RewardRecordWidget, { mListGifts: gifts.list, mListMessageGifts: chat.giftRecord });
  };

  const showMore = () =>
    showLightSheet(ChooseMoreLiveWidget, {
      anchorEntity,
      enableAudio: broadcast.hasSound,
      pauseLive: broadcast.isPaused,
      refreshAudio: broadcast.setSound,
      refreshInfo: broadcast.room.takeNotice,
      refreshLiveStatus: (isPaused) => (isPaused ? broadcast.pause() : void broadcast.resume()),
    });

  const tools = [
    { icon: 'icon_comment', label: '聊天', onTap: write },
    { icon: 'icon_shotturn2', label: '翻转', onTap: () => void broadcast.flip() },
    { icon: 'icon_present', label: '打赏记录', onTap: showGifts },
    { icon: 'icon_message', label: '私信', onTap: () => showLightSheet(PrivatemessageListWidget, {}) },
    { icon: 'icon_share2', label: '分享', onTap: () => RoomSheets.share(broadcast, true) },
    { icon: 'icon_more', label: '更多', onTap: showMore },
    { icon: 'icon_stop', label: '关闭直播', onTap: askToFinish },
  ];
  return (
    <div className="flex h-49 shrink-0 items-center *:flex-1">
      {tools.map(({ icon, label, onTap }) => (
        <div key={label} className="flex justify-center">
          <IconButton icon={`mobile_Live/${icon}`} label={label} size="size-28" onClick={onTap} />
        </div>
      ))}
    </div>
  );
}
