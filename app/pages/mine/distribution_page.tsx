// The agent programme: what bringing in others has earned.
import { observer } from 'mobx-react-lite';
import { LoadingDots } from '../../routers/loading_dots';
import { usePageState } from '../../routers/page_context';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { ownPicture } from '../../utils/pictures';
import { TitleBar } from '../../widget/bars/title_bar';
import { MonthButton } from '../../widget/dialogs/month_choice';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { LoadedView } from '../../widget/lists/loaded_view';
import { RefreshScroll } from '../../widget/lists/refresh_scroll';
import { DistributionState } from './distribution_state';
import { MemberListPage } from './pages';

const CARD = 'mx-12 mb-12 rounded-12 bg-white shadow-[0_2px_12px_rgb(0_0_0/5%)]';

const PICKER_TEXTS = { year: ' 年', month: ' 月', confirm: '确定' };

interface Props {
  state: DistributionState;
}

export function DistributionPage() {
  const state = usePageState(() => new DistributionState());
  return (
    <div
      className="flex h-full flex-col bg-paper"
      style={{
        background: `url(${ownPicture('distribution/BG_content')}) top / 100% auto no-repeat, url(${ownPicture('distribution/BG')}) top / 100% 100%`,
      }}
    >
      <TitleBar title="推广中心" className="bg-transparent" />
      <div className="min-h-0 grow">
        <RefreshScroll onRefresh={state.load} className="pb-safe">
          <Figures state={state} />
          <Functions state={state} />
          <DailyIncomes state={state} />
        </RefreshScroll>
      </div>
    </div>
  );
}

const Figures = observer(function Figures({ state }: Props) {
  const { profitAll, todayIncome, agent } = state;
  return (
    <section
      className={`${CARD} mt-8 p-16`}
      style={{ background: `white url(${ownPicture('distribution/BG2')}) center / 100% 100%` }}
    >
      <div className="flex items-center justify-between gap-12">
        <Figure name="当前总收益(元)" amount={profitAll} isLarge />
        <img src={ownPicture('distribution/button_earn')} alt="" className="h-32 w-84 shrink-0" />
      </div>
      <div className="mt-16 grid grid-cols-2 gap-12">
        <Figure name="今日收益(元)" amount={todayIncome} />
        <Figure name="待结算(元)" amount={agent.value?.income ?? 0} />
      </div>
    </section>
  );
});

function Figure({ name, amount, isLarge = false }: { name: string; amount: number; isLarge?: boolean }) {
  return (
    <p className="min-w-0">
      <b
        className={`block truncate font-bold tabular-nums ${isLarge ? 'text-28 leading-34 text-alert' : 'text-18 leading-24'}`}
      >
        {amount}
      </b>
      <span className="text-12 text-mist">{name}</span>
    </p>
  );
}

const Functions = observer(function Functions({ state }: Props) {
  const { newMember = 0, newSettlement = 0 } = state.agent.value ?? {};
  return (
    <section className={`${CARD} pb-8`}>
      <Heading icon="common/titleicon_more" title="相关功能" />
      <div className="flex">
        <Entry
          icon="icon_member"
          name="成员名单"
          badge={newMember}
          onTap={() => pageStack.push(CustomRoute(MemberListPage, {}))}
        />
        <Entry icon="icon_detail" name="收益明细" />
        <Entry icon="icon_detail2" name="结算记录" badge={newSettlement} />
        <Entry icon="icon_card" name="推广名片" />
      </div>
    </section>
  );
});

interface EntryProps {
  icon: string;
  name: string;
  badge?: number;
  onTap?: () => void;
}

function Entry({ icon, name, badge = 0, onTap }: EntryProps) {
  return (
    <button
      className={`flex min-w-0 flex-1 flex-col items-center gap-6 py-8 text-12 text-slate ${onTap ? 'pressable' : ''}`}
      aria-disabled={!onTap}
      onClick={onTap}
    >
      <span className="relative">
        <img src={ownPicture(`distribution/${icon}`)} alt="" className="size-40" />
        {badge !== 0 && (
          <span className="absolute -top-4 -right-6 flex h-16 min-w-16 items-center justify-center rounded-full bg-alert px-4 text-10 leading-none text-white">
            {badge}
          </span>
        )}
      </span>
      {name}
    </button>
  );
}

function Heading({ icon, title }: { icon: string; title: string }) {
  return (
    <h2 className="flex h-44 grow items-center gap-6 px-12 text-15 font-semibold">
      <img src={ownPicture(icon)} alt="" className="size-18" />
      {title}
    </h2>
  );
}

const DailyIncomes = observer(function DailyIncomes({ state }: Props) {
  const { profits, month } = state;
  return (
    <section className={CARD}>
      <header className="flex items-center border-b-[0.5px] border-line">
        <Heading icon="common/titleicon_rise" title="日收益" />
        <span className="text-13 text-mist">全部</span>
        <MonthButton month={month} pattern="yyyy-MM" texts={PICKER_TEXTS} />
      </header>
      <div className="min-h-220">
        {profits.isOutdated ? (
          <div className="h-220">
            <LoadingDots />
          </div>
        ) : (
          <LoadedView of={profits}>
            {(days) =>
              days.length === 0 ? (
                <EmptyWidget text="暂时没有收益哦，继续努力～" />
              ) : (
                <table className="w-full text-center text-14">
                  <thead className="text-12 text-mist">
                    <tr>
                      <th className="w-1/2 py-10 font-normal">日期</th>
                      <th className="font-normal">收益（元）</th>
                    </tr>
                  </thead>
                  <tbody>
                    {days.map(({ id, date, income }) => (
                      <tr key={id} className="border-t-[0.5px] border-line">
                        <td className="py-12">
                          {Math.trunc((date % 10_000) / 100)}月{date % 100}日
                        </td>
                        <td className="font-bold text-alert tabular-nums">+{income}</td>
                      </tr>
                    ))}
                  </tbody>
                </table>
              )
            }
          </LoadedView>
        )}
      </div>
    </section>
  );
});
