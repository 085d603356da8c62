// The hot anchors, page after page.
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { AnchorEntity } from '../../model/anchor_entity';
import { usePageState } from '../../routers/page_context';
import { FollowUtil } from '../../utils/follow_util';
import { Lifetime } from '../../eventbus/lifetime';
import { PagedList } from '../../utils/paged_list';
import { signedIn } from '../../http/signed_in';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { RefreshList } from '../../widget/lists/refresh_list';
import { TitleBar } from '../../widget/bars/title_bar';
import { AnchorItem } from '../people/anchor_item';

class AnchorListPageState {
  readonly anchors = new PagedList<AnchorEntity>({
    load: (page) => ask.get(ServiceUrl.GET_LIVE_ANCHOR, { page, num: 10 }, rowsOf(AnchorEntity)),
    id: (anchor) => anchor.id,
  });
  private readonly life = new Lifetime();

  initState(): void {
    void this.anchors.refresh();
    this.life.add(signedIn.onChange(() => void this.anchors.reload()));
    FollowUtil.hear(this.life, this.anchors.find);
  }

  dispose(): void {
    this.life.end();
  }
}

export function AnchorListPage() {
  const { anchors } = usePageState(() => new AnchorListPageState());
  return (
    <div className="flex h-full flex-col bg-paper">
      <TitleBar title="热门主播" />
      <div className="min-h-0 grow pt-10">
        <RefreshList
          list={anchors}
          className="pb-safe"
          empty={<EmptyWidget image="video_message/blank_message" text="暂无数据~" />}
        >
          {(anchor) => <AnchorItem anchor={anchor} />}
        </RefreshList>
      </div>
    </div>
  );
}
