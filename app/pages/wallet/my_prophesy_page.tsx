// The user's own stakes on predictions, month by month.
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ServiceUrl } from '../../http/service_url';
import { WyWager } from '../../model/prophesy';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { MyProphesyDetailPage } from '../../routers/pages';
import { DateUtil } from '../../utils/date_util';
import { ownPicture } from '../../utils/pictures';
import { TitleBar } from '../../widget/bars/title_bar';
import { ChosenMonth, MonthButton } from '../../widget/dialogs/month_choice';
import { Diamond } from '../../widget/texts/diamond';
import { MonthRecords, type RecordKind } from './month_records';
import { type StakeOutcome, outcomeNames, outcomeOf } from './stake_outcome';

const STAKES: RecordKind<WyWager> = {
  url: ServiceUrl.GET_WAGER_LIST,
  record: WyWager,
  empty: '什么都没有找到啊~',
};

export function MyProphesyPage() {
  const [month] = useState(() => new ChosenMonth());
  return (
    <div className="flex h-full flex-col bg-white">
      <TitleBar title="我的预言" />
      <div className="flex shrink-0 items-center gap-6 border-t-8 border-b-[0.5px] border-t-paper border-b-line pl-16">
        <img src={ownPicture('live_Horizontal/icon_prediction')} alt="" className="size-20" />
        <h2 className="grow text-14 font-semibold">我参与的</h2>
        <MonthButton month={month} />
      </div>
      <div className="min-h-0 grow">
        <MonthRecords kind={STAKES} month={month}>
          {(wager) => <ProphesyRecordItem wager={wager} />}
        </MonthRecords>
      </div>
    </div>
  );
}

const ProphesyRecordItem = observer(function ProphesyRecordItem({ wager }: { wager: WyWager }) {
  const result = outcomeOf(wager);
  return (
    <button
      className="block w-full border-b-[0.5px] border-line px-16 py-14 text-left active:bg-paper"
      onClick={() => pageStack.push(CustomRoute(MyProphesyDetailPage, { wager }))}
    >
      <span className="flex items-center gap-12">
        <span className="min-w-0 grow truncate text-14 font-semibold">{result?.title ?? '预言已失效'}</span>
        {result && <Gain result={result} />}
      </span>
      <span className="mt-8 flex items-center gap-4 text-12 text-slate">
        {result?.outcome === 'won' && <Seal name="prediction_win" label="获胜" />}
        {result?.outcome === 'lost' && <Seal name="prediction_lose" label="败北" />}
        <span className="min-w-0 grow truncate">{result && `我选：${result.chosen}`}</span>
        <time className="shrink-0 text-mist">{DateUtil.getFormatTime3(wager.addTime)}</time>
      </span>
    </button>
  );
});

function Seal({ name, label }: { name: string; label: string }) {
  return <img src={ownPicture(`live_Horizontal/${name}`)} alt={label} className="size-16 shrink-0" />;
}

function Gain({ result: { outcome, winnings } }: { result: StakeOutcome }) {
  if (outcome === 'lost') return null;
  if (outcome !== 'won') return <span className="shrink-0 text-12 text-mist">{outcomeNames[outcome]}</span>;
  return (
    <span className="flex shrink-0 items-center gap-4 text-16 font-semibold text-[#e0782f] tabular-nums">
      +{winnings}
      <Diamond />
    </span>
  );
}
