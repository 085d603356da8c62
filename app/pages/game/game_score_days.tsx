// Schedule and results: six days side by side, and a calendar for the others.
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ServiceUrl } from '../../http/service_url';
import { usePageState } from '../../routers/page_context';
import { ownPicture } from '../../utils/pictures';
import { TimeUtil } from '../../utils/time_util';
import { TabBar, TabPager } from '../../widget/bars/tabs';
import { showDayPicker } from './day_picker';
import type { ScorePageProps } from './game_score_lists';
import { ScoreList } from './score_list';
import { type ScoreListOptions, ScoreListState } from './score_list_state';
import { matchRow, rowsOfResults } from './score_rows';

const DAYS = 6;
/** How far the calendar reaches. */
const REACH = 30;

interface Kind {
  url: string;
  arrange: ScoreListOptions['arrange'];
  /** From today. */
  firstDay: number;
  calendar: [from: number, to: number];
  /** The tab that takes a day that has none. */
  spareTab: number;
}
const schedule: Kind = {
  url: ServiceUrl.GET_GAME_SCHEDULE,
  arrange: (games) => games.map(matchRow),
  firstDay: 0,
  calendar: [0, REACH],
  spareTab: DAYS - 1,
};
const results: Kind = {
  url: ServiceUrl.GET_GAME_FINISH,
  arrange: rowsOfResults,
  firstDay: 1 - DAYS,
  calendar: [-REACH, 0],
  spareTab: 0,
};

/** The same time of day, so many days later. */
function dayAfter(date: Date, days: number): Date {
  const day = new Date(date);
  day.setDate(day.getDate() + days);
  return day;
}

const today = () => new Date(new Date().setHours(0, 0, 0, 0));

export class GameDaysState {
  /** The midnight at which each day begins. They stay for as long as the app runs. */
  days: Date[];
  tab: number;

  readonly #kind: Kind;

  constructor(kind: Kind) {
    this.#kind = kind;
    this.days = Array.from({ length: DAYS }, (_, index) => dayAfter(today(), kind.firstDay + index));
    this.tab = -kind.firstDay;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  showTab(index: number): void {
    this.tab = index;
  }

  chooseDay(): void {
    const [from, to] = this.#kind.calendar;
    showDayPicker({
      first: dayAfter(today(), from),
      last: dayAfter(today(), to),
      chosen: this.days[this.tab]!,
      onChoose: this.showDay,
    });
  }

  /** A day without a tab takes the place of the one farthest from today. */
  showDay(day: Date): void {
    const tab = this.days.findIndex((each) => each.getTime() === day.getTime());
    if (tab < 0) this.days[this.#kind.spareTab] = day;
    this.showTab(tab < 0 ? this.#kind.spareTab : tab);
  }

  stretchOf(index: number) {
    const startTime = this.days[index]!.getTime() / 1000;
    return { startTime, endTime: startTime + 86_400 };
  }
}

export const GameScoreSchedule = (props: ScorePageProps) => <GameDays kind={schedule} {...props} />;
export const GameScoreFinish = (props: ScorePageProps) => <GameDays kind={results} {...props} />;

const GameDays = observer(function GameDays({
  kind,
  ballType,
  isSeen,
  onPast,
}: ScorePageProps & { kind: Kind }) {
  const [state] = useState(() => new GameDaysState(kind));
  return (
    <div className="flex h-full flex-col">
      <header className="flex h-[0.8rem] shrink-0 bg-white">
        <TabBar
          titles={state.days.map((day) => (
            <span key={day.getTime()} className="text-[0.22rem] leading-[1.3]">
              {TimeUtil.getWeek(day)}
              <br />
              {TimeUtil.getMonthDay(day)}
            </span>
          ))}
          index={state.tab}
          onSelect={state.showTab}
          hasUnderline={false}
          className="h-full grow"
          tabClassName={(isSelected) => (isSelected ? 'font-semibold text-[#1d2023]' : 'text-slate')}
        />
        <button
          className="pressable flex w-[0.88rem] items-center justify-center"
          aria-label="选择日期"
          onClick={state.chooseDay}
        >
          <img src={ownPicture('competition/icon_date2')} alt="" className="size-[0.48rem]" />
        </button>
      </header>
      <TabPager
        index={state.tab}
        onSettle={state.showTab}
        onPastStart={() => onPast(-1)}
        onPastEnd={() => onPast(1)}
      >
        {state.days.map((_, index) => (
          <GameScoreWeek
            key={index}
            ballType={ballType}
            url={kind.url}
            arrange={kind.arrange}
            stretch={() => state.stretchOf(index)}
            isSeen={() => isSeen() && state.tab === index}
          />
        ))}
      </TabPager>
    </div>
  );
});

function GameScoreWeek(options: ScoreListOptions) {
  const state = usePageState(() => new ScoreListState(options));
  return <ScoreList state={state} />;
}
