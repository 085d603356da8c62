// The scores of one sport: what is on now, in play, to come, over, and followed.
import { clsx } from 'clsx';
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Constant } from '../../constant/constant';
import { MainTab, OnGameScoreTabChangeEvent } from '../../eventbus/events';
import { Lifetime } from '../../eventbus/lifetime';
import type { BallType } from '../../model/game_model';
import { isAppHidden } from '../../platform/app_visibility';
import { usePageState } from '../../routers/page_context';
import type { PageEntry } from '../../routers/page_stack';
import { KeySingle } from '../../utils/key_single';
import { TabBar, TabPager } from '../../widget/bars/tabs';
import { GameScoreFinish, GameScoreSchedule } from './game_score_days';
import { GameScoreFollow, GameScoreNow, GameScoreRunning } from './game_score_lists';

const NOW = 0;
const tabLabels = ['即时', '进行中', '赛程', '赛果', '关注'];
const pages = [GameScoreNow, GameScoreRunning, GameScoreSchedule, GameScoreFinish, GameScoreFollow];

class GameScoreState {
  tab = NOW;
  readonly #ballType: BallType;
  readonly #page: PageEntry;
  readonly #life = new Lifetime();

  constructor(ballType: BallType, page: PageEntry) {
    this.#ballType = ballType;
    this.#page = page;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  initState(): void {
    this.#life.on(OnGameScoreTabChangeEvent, () => this.showTab(NOW));
  }

  dispose(): void {
    this.#life.end();
  }

  showTab(index: number): void {
    this.tab = index;
  }

  isSeen(index: number): boolean {
    const mainTab = KeySingle.instance.indexPageKey.currentState?.tab ?? MainTab.MATCHES;
    const isInSight = mainTab === MainTab.MATCHES && !this.#page.isCovered && !isAppHidden();
    return isInSight && Constant.ballType === this.#ballType && this.tab === index;
  }
}

export const GameScore = observer(function GameScore({ ballType }: { ballType: BallType }) {
  const state = usePageState((page) => new GameScoreState(ballType, page));
  return (
    <div className="flex h-full flex-col">
      <TabBar
        titles={tabLabels}
        index={state.tab}
        onSelect={state.showTab}
        hasUnderline={false}
        className="h-[0.8rem] overflow-hidden rounded-t-4"
        tabClassName={(isSelected) =>
          clsx(
            'rounded-t-2',
            isSelected
              ? 'bg-white text-[0.28rem] font-bold text-black'
              : 'bg-[#4d5062] text-[0.24rem] text-white',
          )
        }
      />
      <TabPager index={state.tab} onSettle={state.showTab} className="min-h-0 grow bg-paper">
        {pages.map((ScorePage, index) => (
          <ScorePage
            key={index}
            ballType={ballType}
            isSeen={() => state.isSeen(index)}
            onPast={(step) => state.showTab(index + step)}
          />
        ))}
      </TabPager>
    </div>
  );
});
