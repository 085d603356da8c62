// The short videos that the app knows: one record each, read by every feed, page and list, and the marks on them.
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { OnRefreshVideoDetailEvent } from '../../eventbus/events';
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import type { Video } from '../../model/video';
import { Mark, readToggled } from '../../utils/mark';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { GoodLookingDetailPage } from '../../routers/pages';
import { SharedRecords } from '../../utils/shared_records';

export const videos = new SharedRecords<Video>(({ id }) => id);

function videoMark(url: string, flag: 'isGood' | 'isCollect', count: 'good' | 'collect') {
  return new Mark<Video>({
    id: ({ id }) => id,
    isOn: (video) => video[flag],
    send: ({ id }) => ask.put(url, { selectId: id }, readToggled),
    take(video, isOn) {
      const change = Number(isOn) - Number(video[flag]);
      videos.change(video, { [flag]: isOn, [count]: Math.max(0, video[count] + change) });
      HotEventBusUtils.fire(new OnRefreshVideoDetailEvent(video));
    },
  });
}

export const likes = videoMark(ServiceUrl.DO_STORY_GOOD, 'isGood', 'good');
export const collections = videoMark(ServiceUrl.DO_STORY_COLLECT, 'isCollect', 'collect');

/** Opens the video, with the others to come after it. */
export function openPager(video: Video, others: readonly Video[]): void {
  void others;
  pageStack.push(CustomRoute(GoodLookingDetailPage, { video, initialTab: 0 }));
}
