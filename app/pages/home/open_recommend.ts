// Opens what a banner points to: an anchor, a live room or a short video.
import { type Answer, askOne } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { AnchorEntity } from '../../model/anchor_entity';
import type { Recommend } from '../../model/recommend';
import { Video } from '../../model/video';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { AnchorInfoPage, GoodLookingDetailPage } from '../../routers/pages';
import { StartPage } from '../../utils/start_live_room';
import { ToastUtil } from '../../utils/toast_util';

export async function openRecommend({ type, linkId }: Recommend): Promise<void> {
  switch (type) {
    case 1:
      pageStack.push(CustomRoute(AnchorInfoPage, { anchor: AnchorEntity.create({ id: linkId }) }));
      break;
    case 2:
      await openOnce(
        () => askOne(ServiceUrl.GET_LIVE, { roomId: linkId }, AnchorEntity),
        StartPage.startLiveRoom,
      );
      break;
    case 3:
      await openOnce(
        () => askOne(ServiceUrl.GET_STORY, { id: linkId }, Video),
        (video) => pageStack.push(CustomRoute(GoodLookingDetailPage, { video, initialTab: 0 })),
      );
  }
}

let isOpening = false;

/** Further taps while the answer is on its way open nothing more. */
async function openOnce<T>(ask: () => Promise<Answer<T>>, open: (value: T) => void): Promise<void> {
  if (isOpening) return;
  isOpening = true;
  const answer = await ask();
  isOpening = false;
  if (answer.ok) open(answer.value);
  else ToastUtil.show(answer.message);
}
