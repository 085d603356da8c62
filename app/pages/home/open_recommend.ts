// Opens what a banner points to: an anchor, a live room or a short video.
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { AnchorEntity } from '../../model/anchor_entity';
import type { Recommend } from '../../model/recommend';
import { Video } from '../../model/video';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { AnchorInfoPage, GoodLookingDetailPage } from '../../routers/pages';
import { StartPage, openFetched } from '../../utils/start_live_room';

export async function openRecommend({ type, linkId }: Recommend): Promise<void> {
  switch (type) {
    case 1:
      pageStack.push(CustomRoute(AnchorInfoPage, { anchor: AnchorEntity.create({ id: linkId }) }));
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
