// The home of an anchor, or of another author: who it is, whether the room is on the air, and the videos and news.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { AnchorEntity } from '../../model/anchor_entity';
import { LoadingDots } from '../../routers/loading_dots';
import { usePage, usePageState } from '../../routers/page_context';
import { CustomScaleRoute, pageStack } from '../../routers/page_stack';
import { PreviewImagesWidget } from '../../routers/pages';
import { ownPicture, picture } from '../../utils/pictures';
import { AnchorLevel } from '../../widget/texts/anchor_level';
import { buttonGround } from '../../widget/buttons/button_ground';
import { IconButton } from '../../widget/buttons/icon_button';
import { FaceImage } from '../../widget/pictures/face_image';
import { RetryNotice } from '../../widget/lists/retry_notice';
import { Tabs } from '../../widget/bars/tabs';
import { AnchorInfoNewsPage } from './anchor_info_news_page';
import { AnchorInfoVideoPage } from './anchor_info_video_page';
import { Chip } from './card_parts';
import { AnchorInfoPageState } from './anchor_info_page_state';

/**
 * Draws one AnchorInfoPageState, which Who and BottomBar share and whose methods their buttons
 * call. The username decides what fills the white sheet: with one, the details and the works;
 * without one, the failure with a retry, or else the loading dots. A page opened with a bare id
 * therefore starts with the dots, while a failed reload of a known anchor leaves everything in
 * place. Back button, face and bottom bar are there in all of these cases.
 */
export const AnchorInfoPage = observer(function AnchorInfoPage({ anchor }: { anchor: AnchorEntity }) {
  const state = usePageState(() => new AnchorInfoPageState(anchor));
  // Face is no observer, so its picture is read here and passed on as a plain value; a new face
  // then draws this page again.
  const { username, face } = state.anchor;
  return (
    <div className="relative flex h-full flex-col bg-paper">
      <div className="absolute inset-x-0 top-0 h-170 bg-night">
        <img src={ownPicture('live/BG')} alt="" className="size-full object-cover object-bottom" />
      </div>
      <BackButton />
      <div className="relative mt-[calc(var(--safe-top)+86px)] flex min-h-0 grow flex-col rounded-t-12 bg-white">
        <Face face={face} />
        {username ? (
          <>
            <Who state={state} />
            <Works userId={state.id} />
          </>
        ) : state.failure ? (
          <div className="flex grow flex-col justify-center">
            <RetryNotice text={state.failure} onRetry={state.getAnchorInfo} />
          </div>
        ) : (
          <LoadingDots />
        )}
      </div>
      <BottomBar state={state} />
    </div>
  );
});

/**
 * Lies outside the white sheet and above the picture, so that one can leave while the record is
 * still loading or has failed.
 */
function BackButton() {
  const page = usePage();
  return (
    <button
      className="pressable absolute top-(--safe-top) left-0 z-10 p-16"
      aria-label="返回"
      onClick={page.close}
    >
      <img src={ownPicture('live_Horizontal/Icon_return_white')} alt="" className="size-18 object-contain" />
    </button>
  );
}

/**
 * A face that is null or empty disables the button, so show runs only when there is a picture to
 * enlarge.
 */
function Face({ face }: { face: string | null }) {
  const show = () =>
    pageStack.push(CustomScaleRoute(PreviewImagesWidget, { images: [picture(face)], index: 0 }));
  return (
    <button
      className="pressable absolute -top-24 left-16 z-10 rounded-full"
      aria-label="查看头像"
      disabled={!face}
      onClick={show}
    >
      <FaceImage src={face} className="size-72 rounded-full border-2 border-white" />
    </button>
  );
}

/**
 * The first line leaves room for the face, which hangs over from outside this section. The face
 * starts at 16 and is 72 wide, so it ends at 88; the section's padding of 16 and the line's 84 put
 * the name at 100, which leaves a gap of 12. Downwards the face reaches 72 - 24 = 48 into the
 * sheet, just the height of this line.
 */
const Who = observer(function Who({ state }: { state: AnchorInfoPageState }) {
  // Here follow is the number shown before 关注. Whether the viewer follows this person is isFollow,
  // which BottomBar reads.
  const { name, username, roomType, anchorGrade, follow, fans, playState, intro } = state.anchor;
  // A record without a name counts as having no room, and then both the level and the room button
  // are left out. With a room the button can be pressed on or off the air: playState changes only
  // its ground and its words, and openRoom is called either way.
  const hasRoom = Boolean(name);
  return (
    <section className="shrink-0 px-16">
      <div className="flex h-48 items-center pl-84">
        <h1 className="grow truncate text-16 font-semibold">{username}</h1>
        <IconButton icon="common/icon_more" label="更多" size="size-24" onClick={state.showMenu} />
      </div>
      <div className="flex items-center gap-12 pt-6 pb-12">
        <div className="min-w-0 grow">
          <p className="flex items-center gap-6">
            <Chip>{roomType}</Chip>
            {hasRoom && <AnchorLevel grade={anchorGrade} />}
          </p>
          <p className="mt-8 truncate text-12 whitespace-pre text-slate">
            <b className="font-semibold text-ink">{follow}</b> 关注{'   |   '}
            <b className="font-semibold text-ink">{fans}</b> 粉丝
          </p>
        </div>
        {hasRoom && (
          <button
            className="pressable h-32 w-80 shrink-0 rounded-4 text-12 text-white"
            style={buttonGround(playState ? 'common/button_default' : 'common/button_forbid')}
            onClick={state.openRoom}
          >
            {playState ? '直播中' : '未开播'}
          </button>
        )}
      </div>
      {intro && (
        <p className="border-t-[0.5px] border-line py-10 text-12 leading-18 text-slate">
          <span className="line-clamp-3 wrap-anywhere whitespace-pre-wrap">{intro}</span>
        </p>
      )}
    </section>
  );
});

/**
 * Appears only once there is a username, so neither tab asks for its list before that. The news
 * tab builds its list once, from the userId of its first render; showing another person takes a
 * new Works, not just another userId.
 */
function Works({ userId }: { userId: string }) {
  const [tab, setTab] = useState(0);
  return (
    <div className="min-h-0 grow">
      <Tabs titles={['视频', '资讯']} index={tab} onSelect={setTab} isScrollable>
        <AnchorInfoVideoPage userId={userId} />
        <AnchorInfoNewsPage userId={userId} />
      </Tabs>
    </div>
  );
}

/**
 * Works with whatever record the state holds, even one that has only an id so far, since the page
 * draws this bar without waiting for the answer.
 */
const BottomBar = observer(function BottomBar({ state }: { state: AnchorInfoPageState }) {
  // Read through state.anchor at each render, because getAnchorInfo replaces the whole record and
  // one kept from before would no longer change. Ground, picture and label all follow this one
  // value and so can't disagree.
  const isFollow = state.anchor.isFollow;
  return (
    <footer className="relative flex shrink-0 border-t-[0.5px] border-line bg-white pb-safe">
      <button className="pressable h-50 flex-1 text-15 font-semibold text-gold" onClick={state.openChat}>
        私信
      </button>
      <button
        className={clsx('pressable h-50 flex-1', isFollow ? 'bg-line text-slate' : 'bg-gold text-white')}
        aria-pressed={isFollow}
        aria-label={isFollow ? '已关注' : '+关注'}
        onClick={state.doFollowOrDelete}
      >
        <img
          src={ownPicture(isFollow ? 'live/botton_followed2' : 'live/botton_follow2')}
          alt=""
          className="size-full"
        />
      </button>
    </footer>
  );
});
