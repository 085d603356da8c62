// The match centre: football and basketball, each with its own page of scores.
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Constant } from '../../constant/constant';
import { BASKETBALL, FOOTBALL, type BallType } from '../../model/game_model';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { GameScoreSelect } from '../../routers/pages';
import { ownPicture } from '../../utils/pictures';
import { TabBar, TabPager } from '../../widget/bars/tabs';
import { GameScore } from './game_score';

const SPORTS: readonly BallType[] = [FOOTBALL, BASKETBALL];

/** By a tap or a swipe: the filter belongs to the sport that is seen. */
const showSport = (tab: number) => runInAction(() => (Constant.ballType = SPORTS[tab]!));
const openFilter = () => pageStack.push(CustomRoute(GameScoreSelect, {}));

export const GamePageNew = observer(function GamePageNew() {
  const tab = Constant.ballType === BASKETBALL ? 1 : 0;
  return (
    <div
      className="flex h-full flex-col bg-white bg-[length:100%_3rem] bg-no-repeat pt-safe"
      // What stands on the picture is white, also where that couldn't be had.
      style={{
        backgroundImage: `url(${ownPicture('competition/bg_competition')}), linear-gradient(var(--color-midnight) 0 0)`,
      }}
    >
      <header className="relative flex h-[1.16rem] shrink-0 items-center justify-center">
        <TabBar
          titles={['足球', '篮球']}
          index={tab}
          onSelect={showSport}
          hasUnderline={false}
          className="h-[0.68rem] w-[2.8rem] rounded-4 border-[0.5px] border-gold bg-white p-[0.06rem]"
          tabClassName={(isSelected) =>
            isSelected
              ? 'rounded-4 bg-linear-to-r from-[#ffdf9b] to-gold text-[0.28rem] font-bold'
              : 'text-[0.28rem] text-black'
          }
        />
        <button
          className="pressable absolute right-0 flex h-full w-[1.04rem] items-center justify-center text-white"
          aria-label="赛事选择"
          onClick={openFilter}
        >
          <img src={ownPicture('competition/icon_selected')} alt="" className="size-[0.56rem]" />
        </button>
      </header>
      <TabPager index={tab} onSettle={showSport}>
        {SPORTS.map((ballType) => (
          <GameScore key={ballType} ballType={ballType} />
        ))}
      </TabPager>
    </div>
  );
});
