// A single stake on a prediction: what it was on, and how it ended.
import type { ReactNode } from 'react';
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { WyWager } from '../../model/prophesy';
import { DateUtil } from '../../utils/date_util';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { Diamond } from '../../widget/texts/diamond';
import { DetailFrame } from './detail_frame';
import { outcomeNames, outcomeOf } from './stake_outcome';

/** A wager that holds nothing but its id, as notices name it, is loaded first. */
export function MyProphesyDetailPage({ wager }: { wager: WyWager }) {
  return (
    <DetailFrame
      title="预言详情"
      known={wager.answer ? wager : undefined}
      load={() => ask.get(ServiceUrl.GET_WAGER, { id: wager.id }, WyWager.fromJson)}
    >
      {(known) => <Stake wager={known} />}
    </DetailFrame>
  );
}

function Stake({ wager }: { wager: WyWager }) {
  const result = outcomeOf(wager);
  if (!result) return <EmptyWidget text="预言已失效" />;
  const { title, outcome, chosen, winner, odds, winnings } = result;
  return (
    <dl className="flex flex-col gap-20 py-20 text-14">
      <div>
        <dt className="font-semibold">【预言主题】</dt>
        <dd className="mt-6 px-8 leading-21 wrap-anywhere">{title}</dd>
      </div>
      <Fact name="主播">{wager.anchorName}</Fact>
      <Fact name="结果">{outcomeNames[outcome]}</Fact>
      <Fact name="参与项">{chosen}</Fact>
      {winner && <Fact name="获胜方">{winner}</Fact>}
      <Fact name="赔率">{odds}</Fact>
      <Fact name="投入">
        {wager.gold}
        <Diamond />
      </Fact>
      {outcome === 'won' && (
        <Fact name="盈亏">
          +{winnings}
          <Diamond />
        </Fact>
      )}
      <Fact name="参与时间">{DateUtil.getFormatTime3(wager.addTime)}</Fact>
    </dl>
  );
}

function Fact({ name, children }: { name: string; children: ReactNode }) {
  return (
    <div className="flex items-baseline justify-between gap-16">
      <dt className="shrink-0 font-semibold">【{name}】</dt>
      <dd className="flex min-w-0 items-center gap-4 text-right wrap-anywhere">{children}</dd>
    </div>
  );
}
