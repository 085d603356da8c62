// The tab "主播": who broadcasts, the room's notice, and the anchor's short videos.
import { observer } from 'mobx-react-lite';
import { ask, rowsOf } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import type { AnchorEntity } from '../../../model/anchor_entity';
import { Video } from '../../../model/video';
import { CustomRoute, pageStack, showLightSheet } from '../../../routers/page_stack';
import { AnchorInfoPage } from '../../../routers/pages';
import { DateUtil } from '../../../utils/date_util';
import { FollowUtil } from '../../../utils/follow_util';
import { ownPicture } from '../../../utils/pictures';
import { SubStringUtil } from '../../../utils/sub_string_util';
import { IconButton } from '../../../widget/buttons/icon_button';
import { ListDialogWidget } from '../../../widget/dialogs/list_dialog_widget';
import { FaceImage } from '../../../widget/pictures/face_image';
import { openPartnerChat } from '../../message/open_conversation';
import { openVideo, videos } from '../../video/videos';
import { RoomNotice } from '../room_notice';
import type { RoomSession } from '../room_session';
import { CoverRow, IconText } from './cover_row';
import { RoomTabList } from './room_tab_list';

export function LivingroomAnchorIntro({ session }: { session: RoomSession }) {
  const userId = session.id;
  return (
    <RoomTabList
      session={session}
      load={() =>
        videos.list(ask.get(ServiceUrl.GET_STORY_LIST, { userId, num: 20, page: 1 }, rowsOf(Video)))
      }
      id={({ id }) => id}
      header={<AnchorCard session={session} />}
      empty={null}
      ground="bg-paper"
    >
      {(video, index) => (
        <>
          {index === 0 && <VideosTitle />}
          <VideoRow video={video} />
        </>
      )}
    </RoomTabList>
  );
}

const AnchorCard = observer(function AnchorCard({ session }: { session: RoomSession }) {
  const { anchorEntity, isBlack } = session;
  const { username, face, follow, fans, notice } = anchorEntity;
  return (
    <section className="m-12 rounded-4 bg-white p-12 night:bg-night">
      <div className="flex items-center gap-10">
        <button
          className="pressable shrink-0 rounded-full border border-paper"
          aria-label="主播主页"
          onClick={() => pageStack.push(CustomRoute(AnchorInfoPage, { anchor: anchorEntity }))}
        >
          <FaceImage src={face} className="size-58 rounded-full" />
        </button>
        <div className="min-w-0 grow">
          <p className="truncate text-14 font-semibold text-ink night:text-white">{username}</p>
          <p className="mt-5 text-10 whitespace-pre text-slate night:text-white">
            {`关注：${follow}   |   粉丝：${SubStringUtil.formatSubString(fans)}`}
          </p>
        </div>
        <IconButton
          icon={isBlack ? 'live_Horizontal/icon_more' : 'common/icon_more2'}
          label="更多"
          size="size-28"
          onClick={() => showMenu(anchorEntity, isBlack)}
        />
      </div>
      {notice && (
        <div className="mt-12 border-t-[0.5px] border-paper pt-12 night:border-[#4e4e4e]">
          <RoomNotice notice={notice} className="text-12 text-slate night:text-white" />
        </div>
      )}
    </section>
  );
});

function showMenu(anchor: AnchorEntity, isBlack: boolean): void {
  const { id: userId, username: nickname, face } = anchor;
  showLightSheet(ListDialogWidget, {
    list: ['私信', '加入黑名单'],
    isBlack,
    onItemClick: (index) => {
      if (index > 0) {
        void FollowUtil.block(userId, nickname);
        return;
      }
      openPartnerChat({ userId, nickname, face });
    },
  });
}

function VideosTitle() {
  return (
    <h3 className="relative mx-12 mt-4 flex h-24 items-center pl-8 text-16 font-semibold text-ink night:text-white">
      <img src={ownPicture('live/label')} alt="" className="absolute left-0 size-20" />
      <span className="relative">TA的视频</span>
    </h3>
  );
}

const VideoRow = observer(function VideoRow({ video }: { video: Video }) {
  return (
    <button className="pressable block w-full" onClick={() => openVideo(video)}>
      <CoverRow
        cover={video.state ? video.videoCover : null}
        fallback="personal_center/BG_no_effect"
        sign={<img src={ownPicture('home/icon_play2')} alt="" className="relative size-28" />}
        title={video.title}
      >
        <IconText icon="live/icon_time">{DateUtil.durationTransform(video.videoLen)}</IconText>
        <IconText icon="live/icon_play3">{video.pv}</IconText>
      </CoverRow>
    </button>
  );
});
