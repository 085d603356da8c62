// Whom an agent has brought in, and what each has earned.
import { clsx } from 'clsx';
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { MembersResponse } from '../../model/agent';
import { usePageState } from '../../routers/page_context';
import { formatDate } from '../../utils/date_util';
import { Loaded } from '../../utils/loaded';
import { ownPicture } from '../../utils/pictures';
import { TitleBar } from '../../widget/bars/title_bar';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { LoadedScroll } from '../../widget/lists/loaded_scroll';
import { FaceImage } from '../../widget/pictures/face_image';
import { toDate } from './distribution_state';

const NEWEST = 10;

class MemberListState {
  readonly members = new Loaded(() =>
    ask.get(
      ServiceUrl.Get_AGENT_USERS,
      { agentId: signedIn.id, orderCol: 'income' },
      rowsOf(MembersResponse),
    ),
  );
  order: 'income' | 'addTime' = 'income';
  /** Until one sorts them, they stand as the backend sends them, which was asked for this order. */
  private isSorted = false;

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get sorted(): MembersResponse[] {
    return this.isSorted ? this.by(this.order) : (this.members.value ?? []);
  }

  get newest(): MembersResponse[] {
    return this.by('addTime').slice(-NEWEST).reverse();
  }

  initState(): void {
    void this.members.load();
  }

  sortBy(order: 'income' | 'addTime'): void {
    if (order === this.order) return;
    this.order = order;
    this.isSorted = true;
  }

  private by(order: 'income' | 'addTime'): MembersResponse[] {
    return this.members.value?.toSorted((a, b) => a[order] - b[order]) ?? [];
  }
}

const joined = ({ addTime }: MembersResponse) => `${formatDate('yyyy-MM-dd', toDate(addTime))} 加入`;

export const MemberListPage = observer(function MemberListPage() {
  const state = usePageState(() => new MemberListState());
  const { newest, sorted } = state;
  return (
    <div
      className="flex h-full flex-col bg-paper"
      style={{
        background: `var(--color-paper) url(${ownPicture('distribution/BG3')}) top / 100% auto no-repeat`,
      }}
    >
      <TitleBar title="成员名单" className="bg-transparent" />
      {newest.length > 0 && (
        <ul className="no-scrollbar flex shrink-0 gap-10 overflow-x-auto px-12 pt-8 pb-12" tabIndex={0}>
          {newest.map((member) => (
            <li
              key={member.id}
              className="flex w-96 shrink-0 flex-col items-center overflow-hidden rounded-8 border-b-3 border-gold bg-white pb-10 text-center"
            >
              <img src={ownPicture('distribution/title')} alt="新成员" className="h-20 w-80" />
              <FaceImage src={member.face} className="mt-8 size-44 rounded-full" />
              <b className="mt-6 w-full truncate px-6 text-12">{member.nickname}</b>
              <span className="text-9 text-mist">{joined(member)}</span>
            </li>
          ))}
        </ul>
      )}
      <section className="mx-12 flex min-h-0 grow flex-col rounded-t-12 bg-white">
        <header className="flex h-48 shrink-0 items-center border-b-[0.5px] border-line pl-12">
          <img src={ownPicture('common/titleicon_man')} alt="" className="mr-6 size-18" />
          <h2 className="grow text-15 font-semibold">成员名单({sorted.length})</h2>
          <Sort state={state} order="income" label="按收益" />
          <i className="h-12 w-1 bg-line" />
          <Sort state={state} order="addTime" label="按时间" />
        </header>
        <div className="min-h-0 grow">
          <LoadedScroll loaded={state.members} empty={<EmptyWidget text="还没有成员哦~" />}>
            {() =>
              sorted.length > 0 && (
                <ul className="px-12 pb-safe">
                  {sorted.map((member) => (
                    <li
                      key={member.id}
                      className="flex items-center gap-12 border-b-[0.5px] border-line py-12"
                    >
                      <FaceImage src={member.face} className="size-40 shrink-0 rounded-full" />
                      <p className="min-w-0 grow truncate text-12 text-mist">
                        <b className="block truncate text-14 text-ink">{member.nickname}</b>
                        {joined(member)}
                      </p>
                      <b className="shrink-0 text-16 text-alert tabular-nums">+{member.income}</b>
                    </li>
                  ))}
                </ul>
              )
            }
          </LoadedScroll>
        </div>
      </section>
    </div>
  );
});

interface SortProps {
  state: MemberListState;
  order: 'income' | 'addTime';
  label: string;
}

const Sort = observer(function Sort({ state, order, label }: SortProps) {
  const isChosen = state.order === order;
  return (
    <button
      className={clsx('pressable h-full px-12', isChosen ? 'text-14 font-bold' : 'text-12 text-mist')}
      aria-pressed={isChosen}
      onClick={() => state.sortBy(order)}
    >
      {label}
    </button>
  );
});
