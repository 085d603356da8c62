// The card of one prediction: the question, how it stands, the two options, and how the stakes divide.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Constant } from '../../../constant/constant';
import { type ProphesyData, prophesyResult } from '../../../model/prophesy';
import { showLightSheet } from '../../../routers/page_stack';
import { ProphesyWidget } from '../pages';
import { DateUtil } from '../../../utils/date_util';
import { ownPicture } from '../../../utils/pictures';
import { ToastUtil } from '../../../utils/toast_util';
import { UserInfoUtil } from '../../../utils/user_info_util';
import { buttonGround } from '../../../widget/buttons/button_ground';
import { Diamond } from '../../../widget/texts/diamond';
import type { RoomPredictions } from './room_predictions';
import {
  type Option,
  firstShare,
  getOption,
  isOpen,
  isSoldOut,
  oddsText,
  ownStake,
  ownWinnings,
  stakedOption,
} from './prophesy_arithmetic';

interface Props {
  prophesy: ProphesyData;
  /** Whose clock counts. */
  prophesies: RoomPredictions;
}

export const ProphesyItem = observer(function ProphesyItem({ prophesy, prophesies }: Props) {
  const choose = (option: Option) => doProphesy(prophesy, option, prophesies);
  return (
    <article className="mx-12 my-6 rounded-4 bg-white px-12 pt-12 pb-20 text-center night:bg-night">
      <h3 className="text-14 wrap-anywhere text-ink night:text-white">{prophesy.title}</h3>
      <p className="mt-6 mb-12 flex items-center justify-center gap-4 text-12 text-slate tabular-nums night:text-white">
        <StateLine prophesy={prophesy} prophesies={prophesies} />
      </p>
      <div className="flex items-center gap-12">
        <OptionTile prophesy={prophesy} option={1} choose={choose} />
        <img src={ownPicture('live_Horizontal/VS')} alt="" className="h-11 w-16" />
        <OptionTile prophesy={prophesy} option={2} choose={choose} />
      </div>
      <PoolBar prophesy={prophesy} />
    </article>
  );
});

function doProphesy(prophesy: ProphesyData, answer: Option, { now, roomId }: RoomPredictions): void {
  if (!UserInfoUtil.isLoginOrGotoLogin()) return;
  if (isOpen(prophesy, now) && !ownStake(prophesy))
    showLightSheet(ProphesyWidget, { prophesy, answer, roomId });
  else ToastUtil.show('该预言已不能参与~');
}

const StateLine = observer(function StateLine({ prophesy, prophesies }: Props) {
  const stake = ownStake(prophesy);
  const result = prophesyResult(prophesy);
  if (result === null) {
    const left = prophesy.endTime - prophesies.now;
    if (left < 0) return stake ? '等待预言结果' : '已结束';
    const time = DateUtil.durationTransform2(left);
    return stake ? <span className="whitespace-pre">{`已投注    ${time}`}</span> : time;
  }
  if (result !== 0 && result !== 1 && result !== 2) return '流局';
  if (result === 0 || !stake) return '已结束';
  const winnings = ownWinnings(prophesy);
  if (winnings === null) return <span className="text-gold">很遗憾，您答错了，再接再厉~</span>;
  return (
    <>
      <span className="text-gold">恭喜你，您答对了！赢得{winnings}</span>
      <Diamond className="size-8" />
    </>
  );
});

interface TileProps {
  prophesy: ProphesyData;
  option: Option;
  choose: (option: Option) => void;
}

const OptionTile = observer(function OptionTile({ prophesy, option, choose }: TileProps) {
  const result = prophesyResult(prophesy);
  const isDecided = result === 1 || result === 2;
  const stake = ownStake(prophesy);
  const isStaked = stake !== null && stakedOption(stake) === option && (result === null || isDecided);
  const isFull = result === null && isSoldOut(prophesy, option, Constant.minWager);
  const { text, odds } = getOption(prophesy, option);
  const colour = option === 1 ? 'orange' : 'blue';
  const ground = result === null || result === option ? colour : 'grey';

  let label: ReactNode = `赔率：${oddsText(odds)}`;
  if (isFull) {
    label = '已售罄';
  } else if (isStaked) {
    label = (
      <>
        已投{stake.gold} <Diamond className="size-8" />
      </>
    );
  }
  return (
    <button
      className={clsx(
        'relative flex h-59 min-w-0 flex-1 items-center justify-center rounded-6 px-24 text-12 font-semibold text-white',
        !isFull && 'pressable',
      )}
      style={buttonGround(`live_Horizontal/prediction_${ground}`)}
      disabled={isFull}
      onClick={() => choose(option)}
    >
      {isDecided && (
        <img
          src={ownPicture(`live_Horizontal/prediction_${result === option ? 'win' : 'lose'}`)}
          alt={result === option ? '赢' : '输'}
          className="absolute left-4 size-24"
        />
      )}
      <span className="min-w-0">
        <span className="line-clamp-2 leading-tight wrap-anywhere">{text}</span>
        <span className="mt-4 flex items-center justify-center gap-4 leading-none">{label}</span>
      </span>
      {isStaked && (
        <img
          src={ownPicture('live_Horizontal/selected')}
          alt="我的选择"
          className="absolute top-0 right-0 size-22"
        />
      )}
    </button>
  );
});

const PoolBar = observer(function PoolBar({ prophesy }: { prophesy: ProphesyData }) {
  const result = prophesyResult(prophesy);
  const shows = (option: Option) => result === null || result === option;
  const part = (colour: string) => buttonGround(`live_Horizontal/progressbar_${colour}`);
  return (
    <div
      className="relative mt-12 flex h-14 items-center justify-between overflow-hidden rounded-full bg-size-[100%_100%] px-8 text-10 font-semibold text-white"
      style={part('grey_max2')}
    >
      <div className="absolute inset-0 flex *:h-full *:bg-size-[100%_100%]">
        <div
          className="shrink-0 transition-[width] duration-300"
          style={{
            // Even the smaller part can be seen.
            width: `clamp(20px, ${firstShare(prophesy) * 100}%, 100% - 20px)`,
            ...(shows(1) && part('orange_max')),
          }}
        />
        <div className="grow" style={shows(2) ? part('blue_max') : undefined} />
      </div>
      <span className="relative">{prophesy.wager1}</span>
      <img
        src={ownPicture('live_Horizontal/PK')}
        alt=""
        className="absolute left-1/2 h-14 w-25 -translate-x-1/2"
      />
      <span className="relative">{prophesy.wager2}</span>
    </div>
  );
});
