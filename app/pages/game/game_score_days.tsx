// Schedule and results: six days side by side, and a calendar for the others.
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { usePageState } from '../../routers/page_context';
import { ownPicture } from '../../utils/pictures';
import { TimeUtil } from '../../utils/time_util';
import { TabBar, TabPager } from '../../widget/bars/tabs';
import type { ScorePageProps } from './game_score_lists';
import { ScoreList } from './score_list';
import { type ScoreListOptions, ScoreListState } from './score_list_state';
import { GameDaysState, type Kind, results, schedule } from './game_days_state';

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
