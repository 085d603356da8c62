// What has changed the user's silver, newest first.
import { makeAutoObservable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Constant } from '../../constant/constant';
import { Lifetime } from '../../eventbus/lifetime';
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { readSettings } from '../../model/codec';
import { SilverRecord } from '../../model/shop';
import { serviceTime } from '../../platform/service_time';
import { usePageState } from '../../routers/page_context';
import type { PageEntry } from '../../routers/page_stack';
import { PagedList } from '../../utils/paged_list';
import { ToastUtil } from '../../utils/toast_util';
import { TitleBar } from '../../widget/bars/title_bar';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { RefreshList } from '../../widget/lists/refresh_list';
import { AboutTime } from '../../widget/texts/about_time';
import { Silver } from '../../widget/texts/silver';

class SilverRecordPageState {
  readonly records = new PagedList<SilverRecord>({
    load: (page) =>
      ask.get(
        ServiceUrl.GET_DETAIL_LIST,
        {
          page,
          num: 20,
          type: 'silverDetail',
          userId: signedIn.id,
          startTime: 0,
          endTime: serviceTime.now(),
        },
        rowsOf(SilverRecord),
      ),
    id: ({ id }) => id,
  });
  /** What each kind of record is called, for those without a title. */
  kinds: Record<string, unknown> = {};
  readonly #life = new Lifetime();
  readonly #page: PageEntry;

  constructor(page: PageEntry) {
    this.#page = page;
    makeAutoObservable(this, { records: false }, { autoBind: true });
  }

  initState(): void {
    void this.records.refresh();
    void this.loadKinds();
    this.#life.add(signedIn.onChange(() => void this.records.restart()));
  }

  dispose(): void {
    this.#life.end();
  }

  titleOf({ title, type }: SilverRecord): string {
    return title || String(this.kinds[type] ?? '');
  }

  private async loadKinds(): Promise<void> {
    const answer = await ask.get(ServiceUrl.GET_DICT, { key: 'sliverType' }, readSettings);
    if (answer.ok) runInAction(() => (this.kinds = answer.value ?? {}));
    else if (!this.#page.isClosing) ToastUtil.show(answer.message);
  }
}

export const SilverRecordPage = observer(function SilverRecordPage() {
  const state = usePageState((page) => new SilverRecordPageState(page));
  return (
    <div className="flex h-full flex-col bg-white">
      <TitleBar title={`${Constant.check_str1}明细`} />
      <div className="min-h-0 grow border-t-8 border-paper">
        <RefreshList
          list={state.records}
          className="pb-safe"
          empty={<EmptyWidget image="video_message/blank_message" text="暂无数据~" />}
        >
          {(record) => <Row record={record} title={state.titleOf(record)} />}
        </RefreshList>
      </div>
    </div>
  );
});

function Row({ record: { addTime, delta }, title }: { record: SilverRecord; title: string }) {
  return (
    <div className="flex items-center gap-12 border-b-[0.5px] border-line px-16 py-12">
      <div className="min-w-0 grow">
        <p className="line-clamp-2 text-14 font-semibold wrap-anywhere">{title}</p>
        <p className="mt-4 text-12 text-mist">
          <AboutTime time={addTime} />
        </p>
      </div>
      <p className="flex shrink-0 items-center gap-4 text-15 font-semibold tabular-nums">
        {delta < 0 ? delta : `+${delta}`}
        <Silver className="size-14" />
      </p>
    </div>
  );
}
