// Opens what a banner points to: an anchor, a live room or a short video.
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import type { Recommend } from '../../model/recommend';
import { Video } from '../../model/video';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { GoodLookingDetailPage } from '../../routers/pages';
import { openAnchor } from '../../utils/open_anchor';
import { StartPage, openFetched } from '../../utils/start_live_room';

export async function openRecommend({ type, linkId }: Recommend): Promise<void> {
  switch (type) {
    case 1:
      openAnchor(linkId);
      break;
    case 2:
      if (linkId) await StartPage.openRoom(linkId);
      break;
    case 3:
      await openFetched(
        () => ask.get(ServiceUrl.GET_STORY, { id: linkId }, Video.fromJson),
        (video) => pageStack.push(CustomRoute(GoodLookingDetailPage, { video, initialTab: 0 })),
      );
  }
}
