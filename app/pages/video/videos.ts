// The short videos that the app knows: one record each, read by every feed, page and list, the marks on them, and who
// watches them.
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import {
  OnRefreshFollowStatusEvent,
  OnRefreshShareEvent,
  OnRefreshVideoDetailEvent,
} from '../../eventbus/events';
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { Video } from '../../model/video';
import { network } from '../../platform/network';
import { type Followable, FollowUtil } from '../../utils/follow_util';
import { Mark, readToggled, standsAs } from '../../utils/mark';
import { CustomRoute, CustomScaleRoute, pageStack } from '../../routers/page_stack';
import { GoodLookingDetailPage } from '../../routers/pages';
import { openAnchor } from '../../utils/open_anchor';
import { Queue } from '../../utils/queue';
import { SharedRecords } from '../../utils/shared_records';
import { ToastUtil } from '../../utils/toast_util';
import { FullVideoVerticalPage } from './pages';

export const videos = new SharedRecords<Video>(({ id }) => id);

/** To the backend, who reads a video watches it: it counts a view, and the video comes into the watch history. */
export const readVideo = (id: string) => videos.one(ask.get(ServiceUrl.GET_STORY, { id }, Video.fromJson));

/** What began to play last, until the backend has heard of it. */
let untold: { id: string; viewer: string; tries: number } | null = null;
/** A record that never comes isn't waited for: each try would count as another outage, and hold up all that asks again. */
const TRIES = 3;
const tellings = new Queue();

/**
 * For each video that begins to play. Several slow answers at a time would hold up the next one: while one is told, only
 * the latest waits, as those before it were hardly looked at.
 */
export function tellWatched({ id }: Video): void {
  untold = { id, viewer: signedIn.id, tries: 0 };
  void tellings.add(tellLatest);
}

async function tellLatest(): Promise<void> {
  const video = untold;
  if (video?.viewer !== signedIn.id) return;
  const answer = await readVideo(video.id);
  video.tries += 1;
  if ((answer.ok || video.tries === TRIES) && untold === video) untold = null;
}

network.onReturn(() => void tellings.add(tellLatest));

function videoMark(url: string, flag: 'isGood' | 'isCollect', count: 'good' | 'collect') {
  return new Mark<Video>({
    id: ({ id }) => id,
    isOn: (video) => video[flag],
    send({ id }, on) {
      const read = async () => {
        const video = await readVideo(id);
        return video.ok ? { ok: true as const, value: video.value[flag] } : video;
      };
      return ask.put(url, { selectId: id }, readToggled, { ifLost: standsAs(on, read) });
    },
    take(video, isOn) {
      const change = Number(isOn) - Number(video[flag]);
      videos.change(video, { [flag]: isOn, [count]: Math.max(0, video[count] + change) });
      HotEventBusUtils.fire(new OnRefreshVideoDetailEvent(video, flag));
    },
  });
}

export const likes = videoMark(ServiceUrl.DO_STORY_GOOD, 'isGood', 'good');
export const collections = videoMark(ServiceUrl.DO_STORY_COLLECT, 'isCollect', 'collect');

/** For buttons that show a tap at once: how many marks there will be if nothing goes wrong. */
export const likesWanted = (video: Video) =>
  Math.max(0, video.good + Number(likes.isWanted(video)) - Number(video.isGood));
export const collectionsWanted = (video: Video) =>
  Math.max(0, video.collect + Number(collections.isWanted(video)) - Number(video.isCollect));

/** Who has published it, to be followed. */
function authorOf({ userId: id, isFollow, fans }: Video): Followable {
  return { id, isFollow, fans };
}

export async function followAuthor(video: Video): Promise<void> {
  const { isFollow } = video;
  await FollowUtil.doFollowOrDelete(authorOf(video));
  if (video.isFollow !== isFollow) ToastUtil.show(isFollow ? '取消关注成功' : '关注成功');
}

HotEventBusUtils.on(OnRefreshFollowStatusEvent, ({ userId, isFollow }) => {
  for (const video of videos) {
    if (video.userId !== userId) continue;
    const author = authorOf(video);
    FollowUtil.take(author, isFollow);
    videos.change(video, { isFollow, fans: author.fans ?? 0 });
  }
});

HotEventBusUtils.on(OnRefreshShareEvent, ({ type, targetId }) => {
  const video = type === 'story' && videos.find(targetId);
  if (video) videos.change(video, { share: video.share + 1 });
});

/** Opens the video in full screen, with the others to come after it. */
export function openPager(video: Video, others: readonly Video[]): void {
  const listVideoAll = [video, ...others.filter(({ id }) => id !== video.id)];
  pageStack.push(CustomScaleRoute(FullVideoVerticalPage, { listVideoAll }));
}

/** The video's own page. */
export function openVideo(video: Video): void {
  pageStack.push(CustomRoute(GoodLookingDetailPage, { video, initialTab: 0 }));
}

/** The same page, with the comments first. */
export function openComments(video: Video): void {
  pageStack.push(CustomRoute(GoodLookingDetailPage, { video, initialTab: 1 }));
}

export function openAuthor({ userId }: Video): void {
  openAnchor(userId);
}
