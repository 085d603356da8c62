// One page of the full-screen videos: the picture, who made it, and what one can do about it.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import type { Video } from '../../model/video';
import { showLightSheet } from '../../routers/page_stack';
import { usePage } from '../../routers/page_context';
import { ownPicture } from '../../utils/pictures';
import { StorySheets } from '../../utils/story_sheets';
import { SubStringUtil } from '../../utils/sub_string_util';
import { IconButton } from '../../widget/buttons/icon_button';
import { LikeButton, type LikeButtonState } from '../../widget/buttons/like_button';
import { FaceImage } from '../../widget/pictures/face_image';
import { NetImage } from '../../widget/pictures/net_image';
import { SeekBar } from '../../widget/video_controls/seek_bar';
import { DoubleTapLikeLayer } from './double_tap_like_layer';
import { FullVideoCommentWidget } from './pages';
import type { StoryPlayer } from './story_player';
import { StoryScreen } from './story_screen';
import { collections, collectionsWanted, followAuthor, likes, likesWanted, openAuthor } from './videos';

interface Props {
  video: Video;
  stories: StoryPlayer;
  /** The others wait above and below. */
  isShown: boolean;
  /** The picture at which its playing was left. */
  still: HTMLCanvasElement | null;
}

export const FullVideoItem = observer(function FullVideoItem({ video, stories, isShown, still }: Props) {
  const page = usePage();
  const heart = useRef<LikeButtonState>(null);

  function like(isWanted = !likes.isWanted(video)) {
    if (isWanted === likes.isWanted(video)) return;
    void likes.tap(video, isWanted);
    heart.current?.onPressed();
  }

  return (
    <div className="absolute inset-0 text-white">
      <DoubleTapLikeLayer onAddFavourite={() => like(true)} onSingleTap={stories.playOrPause}>
        <Picture video={video} still={still}>
          {isShown && <StoryScreen stories={stories} />}
        </Picture>
        {isShown && <PausedSign stories={stories} />}
        <div className="pointer-events-none absolute inset-x-0 bottom-0 h-200 bg-linear-to-t from-black/45" />
        <div className="pointer-events-none absolute right-0 bottom-36 left-12 flex items-end gap-6 *:pointer-events-auto">
          <div className="min-w-0 grow text-shadow-md">
            <button
              className="pressable block max-w-full truncate text-16 font-bold"
              onClick={() => openAuthor(video)}
            >
              @{video.username}
            </button>
            <p className="mt-6 truncate text-14 font-light">{video.title}</p>
          </div>
          <Actions video={video} onLike={() => like()} heart={heart} />
        </div>
        {isShown && <Progress stories={stories} />}
      </DoubleTapLikeLayer>
      <div className="absolute top-12 right-12">
        <IconButton icon="common/icon_screen" label="关闭" size="size-24" onClick={page.close} />
      </div>
    </div>
  );
});

/** As wide as the screen; of one that is too tall for it, all is seen nevertheless. */
function Picture({
  video,
  still,
  children,
}: {
  video: Video;
  still: HTMLCanvasElement | null;
  children: ReactNode;
}) {
  const { videoWidth, videoHeight, videoCover } = video;
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    place.current?.replaceChildren(...(still ? [still] : []));
  }, [still]);
  const aspectRatio = videoWidth > 0 && videoHeight > 0 ? videoWidth / videoHeight : undefined;
  return (
    <div
      className={clsx('absolute inset-0 m-auto max-h-full w-full', !aspectRatio && 'h-full')}
      style={{ aspectRatio }}
    >
      <NetImage
        src={videoCover}
        fallback="cover.jpg"
        className="absolute inset-0 size-full"
        style={{ background: 'none' }}
      />
      <div ref={place} className="absolute inset-0 *:size-full *:object-contain" />
      {children}
    </div>
  );
}

/** Paused by a tap. */
const PausedSign = observer(function PausedSign({ stories: { player } }: { stories: StoryPlayer }) {
  if (player.isPlaying || player.isRefused || !player.hasPicture) return null;
  return (
    <img
      src={ownPicture('home/icon_play2')}
      alt="已暂停"
      className="pointer-events-none absolute inset-0 m-auto size-55 animate-[fade-in_.15s_.15s_both] opacity-80"
    />
  );
});

interface ActionsProps {
  video: Video;
  heart: React.RefObject<LikeButtonState | null>;
  onLike: () => void;
}

const Actions = observer(function Actions({ video, heart, onLike }: ActionsProps) {
  const isCollected = collections.isWanted(video);
  return (
    <div className="flex w-80 shrink-0 flex-col items-center gap-8 text-14 leading-20 text-shadow-md">
      <div className="relative mb-12 size-55">
        <button
          className="pressable block size-55 rounded-full border-2 border-white"
          aria-label="作者主页"
          onClick={() => openAuthor(video)}
        >
          <FaceImage src={video.face} className="size-full rounded-full" />
        </button>
        <button
          className="pressable absolute -bottom-12 left-1/2 size-24 -translate-x-1/2"
          aria-label="关注"
          aria-pressed={video.isFollow}
          onClick={() => void followAuthor(video)}
        >
          <img src={ownPicture(`video_message/icon_${video.isFollow ? 'follow' : 'unfollowed'}`)} alt="" />
        </button>
      </div>
      <button className="pressable" aria-label="点赞" aria-pressed={likes.isWanted(video)} onClick={onLike}>
        <LikeButton ref={heart} isLiked={likes.isWanted(video)} likeCount={likesWanted(video)} />
      </button>
      <Action
        icon={isCollected ? 'video_message/icon_collect_pressed' : 'video_message/icon_collect'}
        label="收藏"
        text={SubStringUtil.formatSubString(collectionsWanted(video))}
        isPressed={isCollected}
        onClick={() => void collections.tap(video, !isCollected)}
      />
      <Action
        icon="video_message/icon_comment2"
        label="评论"
        text={SubStringUtil.formatSubString(video.comment)}
        onClick={() => showLightSheet(FullVideoCommentWidget, { video })}
      />
      <Action
        icon="video_message/icon_share2"
        label="分享"
        text="分享"
        onClick={() => StorySheets.share(video)}
      />
    </div>
  );
});

interface ActionProps {
  icon: string;
  label: string;
  text: string;
  isPressed?: boolean;
  onClick: () => void;
}

function Action({ icon, label, text, isPressed, onClick }: ActionProps) {
  return (
    <button
      className={clsx('pressable w-full', isPressed && 'text-[#fe5467]')}
      aria-label={label}
      aria-pressed={isPressed}
      onClick={onClick}
    >
      <img src={ownPicture(icon)} alt="" className="mx-auto size-36" />
      <span className="block truncate">{text}</span>
    </button>
  );
}

/** Follows the video; under a finger it stays where that has put it. */
const Progress = observer(function Progress({ stories: { player } }: { stories: StoryPlayer }) {
  const [aim, setAim] = useState<number | null>(null);
  const { duration, currentPosition } = player;
  function seek() {
    if (aim !== null) player.seekTo(aim * duration);
    setAim(null);
  }
  return (
    <div className="absolute inset-x-0 bottom-0 h-10">
      <SeekBar
        value={100 * (aim ?? (duration > 0 ? currentPosition / duration : 0))}
        progresseight={2}
        indicatorRadius={0}
        trackColor="rgb(255 255 255 / 25%)"
        fillColor="rgb(255 255 255 / 80%)"
        onValueChanged={({ progress }) => setAim(progress)}
        onReleased={seek}
      />
    </div>
  );
});
