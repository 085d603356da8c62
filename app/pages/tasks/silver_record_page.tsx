// What has changed the user's silver, newest first.
import { Constant } from '../../constant/constant';
import { Lifetime } from '../../eventbus/lifetime';
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { SilverRecord } from '../../model/shop';
import { usePageState } from '../../routers/page_context';
import { PagedList } from '../../utils/paged_list';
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
          endTime: Math.floor(Date.now() / 1000),
        },
        rowsOf(SilverRecord),
      ),
    id: ({ id }) => id,
  });
  readonly #life = new Lifetime();

  initState(): void {
    void this.records.refresh();
    this.#life.add(signedIn.onChange(() => void this.records.restart()));
  }

  dispose(): void {
    this.#life.end();
  }
}

export function SilverRecordPage() {
  const { records } = usePageState(() => new SilverRecordPageState());
  return (
    <div className="flex h-full flex-col bg-white">
      <TitleBar title={`${Constant.check_str1}明细`} />
      <div className="min-h-0 grow border-t-8 border-paper">
        <RefreshList
          list={records}
          empty={<EmptyWidget image="video_message/blank_message" text="暂无数据~" />}
        >
          {(record) => <Row record={record} />}
        </RefreshList>
      </div>
    </div>
  );
}

function Row({ record: { title, addTime, delta } }: { record: SilverRecord }) {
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
