// A card of the feed: the author, the video or its cover, and the marks.
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import type { Video } from '../../model/video';
import { showSheet } from '../../routers/page_stack';
import { uprightScreen } from '../../platform/landscape';
import { StorySheets } from '../../utils/story_sheets';
import { IconButton } from '../../widget/buttons/icon_button';
import { ListDialogWidget } from '../../widget/dialogs/list_dialog_widget';
import { FaceImage } from '../../widget/pictures/face_image';
import { NetImage } from '../../widget/pictures/net_image';
import { PlayerControlOverlay } from '../../widget/video_controls/player_control_overlay';
import type { NewGoodLookingPageState } from './new_good_looking_page';
import type { StoryPlayer } from './story_player';
import { StoryScreen } from './story_screen';
import { CoverTexts, VideoMarks, VideoTitle } from './video_card_parts';
import { followAuthor, openAuthor, openComments } from './videos';

interface Props {
  video: Video;
  feed: NewGoodLookingPageState;
}

export const GoodLookingItem = observer(function GoodLookingItem({ video, feed }: Props) {
  const { stories } = feed;
  return (
    <article className="mb-8 bg-white">
      <header className="flex h-60 items-center gap-12 px-16">
        <button className="pressable shrink-0" aria-label="作者主页" onClick={() => openAuthor(video)}>
          <FaceImage src={video.face} className="size-24 rounded-full" />
        </button>
        <span className="min-w-0 grow truncate text-14">{video.username}</span>
        <IconButton icon="common/icon_more" label="更多" size="size-24" onClick={() => openMenu(video)} />
        <IconButton
          icon="common/icon_fullscreen"
          label="全屏"
          size="size-24"
          onClick={() => feed.openPager(video)}
        />
      </header>
      {/* Nothing clips here: WebKit would draw the video over its title. */}
      <div className="relative bg-[#111]" style={{ height: displayHeight(video, uprightScreen()) }}>
        <NetImage
          src={video.videoCover}
          fallback="cover.jpg"
          className="absolute inset-0 size-full"
          style={{ background: 'none' }}
        />
        {stories.video === video ? (
          <PlayingVideo video={video} feed={feed} />
        ) : (
          <div className="absolute inset-0" onDoubleClick={() => feed.play(video)}>
            <CoverTexts video={video} onPlay={() => feed.play(video)} />
          </div>
        )}
      </div>
      <VideoMarks video={video} onComment={() => openComments(video)} />
    </article>
  );
});

const LEAST = 210;

/** As wide as the screen, and not so tall that a card fills it. */
export function displayHeight(
  { videoWidth, videoHeight }: Pick<Video, 'videoWidth' | 'videoHeight'>,
  screen: { width: number; height: number },
): number {
  if (videoWidth <= 0 || videoHeight <= 0) return LEAST;
  const whole = (screen.width * videoHeight) / videoWidth;
  return Math.max(LEAST, Math.ceil(Math.min(whole, (screen.height * 2) / 3)));
}

const PlayingVideo = observer(function PlayingVideo({ video, feed }: Props) {
  const { stories, loseSight } = feed;
  const { isLent } = stories;
  const place = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (!place.current || isLent) return;
    // Back from its side, the phone draws the card elsewhere at first: it must be seen before it can be lost.
    let isSeen = false;
    const sight = new IntersectionObserver(([entry]) => {
      if (entry?.isIntersecting) isSeen = true;
      else if (isSeen) loseSight();
    });
    sight.observe(place.current);
    return () => sight.disconnect();
  }, [isLent, loseSight]);
  return (
    <div ref={place} className="absolute inset-0">
      <StoryScreen stories={stories} />
      <PlayerControlOverlay
        controller={stories}
        playOnDoubleTap
        seekOnHorizontalDrag={false}
        pauseOthersOnPlay
        showTitleBar={false}
        onFullScreen={stories.openFullScreen}
      />
      <VideoTitle video={video} />
      <PlayedLine stories={stories} />
    </div>
  );
});

const PlayedLine = observer(function PlayedLine({ stories }: { stories: StoryPlayer }) {
  const { currentPosition, duration } = stories;
  return (
    <div className="pointer-events-none absolute inset-x-0 bottom-0 h-4 bg-[#e5e5e5]/60">
      <div
        className="h-full origin-left bg-gold"
        style={{ transform: `scaleX(${duration > 0 ? currentPosition / duration : 0})` }}
      />
    </div>
  );
});

function openMenu(video: Video): void {
  showSheet(ListDialogWidget, {
    list: ['分享', video.isFollow ? '取消关注' : '关注', '举报'],
    onItemClick: (index) =>
      [StorySheets.share, (each: Video) => void followAuthor(each), StorySheets.report][index]?.(video),
  });
}
