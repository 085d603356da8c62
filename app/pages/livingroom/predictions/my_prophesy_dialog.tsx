// The viewer's stakes in a room, and what has become of them.
import { useState } from 'react';
import { type ProphesyData, prophesyResult } from '../../../model/prophesy';
import { usePage } from '../../../routers/page_context';
import { ownPicture } from '../../../utils/pictures';
import { Diamond } from '../../../widget/texts/diamond';
import { EmptyWidget } from '../../../widget/lists/empty_widget';
import { ownStake, ownWinnings, resultText } from './prophesy_arithmetic';

export function MyProphesyDialog({ list }: { list: readonly ProphesyData[] }) {
  const page = usePage();
  const [staked] = useState(() => list.filter(ownStake));
  return (
    <section role="dialog" aria-label="我的预言" className="relative w-300">
      <img src={ownPicture('live_Horizontal/popup_top')} alt="" className="h-80 w-full" />
      <button className="pressable absolute -top-4 -right-14 p-6" aria-label="关闭" onClick={page.close}>
        <img src={ownPicture('live_Horizontal/icon_popup_delete')} alt="" className="size-28" />
      </button>
      <div className="h-300 overflow-y-auto overscroll-contain rounded-b-12 bg-white p-12">
        {staked.length === 0 ? (
          <EmptyWidget image="home/img_blank" text="暂无我的预言~" />
        ) : (
          staked.map((prophesy) => <StakeRow key={prophesy.id} prophesy={prophesy} />)
        )}
      </div>
    </section>
  );
}

function StakeRow({ prophesy }: { prophesy: ProphesyData }) {
  return (
    <div className="mb-8 rounded-4 bg-[#f4f5f6] p-12">
      <h3 className="text-14 font-semibold wrap-anywhere text-ink">{prophesy.title}</h3>
      <p className="mt-6 flex items-center gap-4 text-12 text-slate">
        <StateLine prophesy={prophesy} />
      </p>
    </div>
  );
}

function StateLine({ prophesy }: { prophesy: ProphesyData }) {
  const result = prophesyResult(prophesy);
  const stake = ownStake(prophesy);
  if (result === null || !stake) return '等待预言结果';
  if (result !== 1 && result !== 2) return '结果： 流局';
  const winnings = ownWinnings(prophesy);
  return (
    <>
      <img
        src={ownPicture(`live_Horizontal/prediction_${winnings === null ? 'lose' : 'win'}`)}
        alt={winnings === null ? '输' : '赢'}
        className="size-18"
      />
      <span className="min-w-0 grow truncate">结果： {resultText(prophesy)}</span>
      {winnings !== null && (
        <>
          <b className="font-semibold text-[#f4662f] tabular-nums">+{winnings}</b>
          <Diamond />
        </>
      )}
    </>
  );
}
