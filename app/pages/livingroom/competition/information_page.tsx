// News from before the match that is good, bad or neither for one of its sides.
import { observer } from 'mobx-react-lite';
import type { InformationItem } from '../../../model/match_data';
import { ownPicture } from '../../../utils/pictures';
import { Card, MatchTab, TableSwitch } from './competition_common';
import type { MatchData } from './match_data';

/** By the type of a card's first item. */
const kinds: Record<number, { label: string; name: string; bar: string }> = {
  2: { label: 'good', name: '有利情报', bar: 'from-[#ff3f51] to-[#ff5d6c]/0' },
  1: { label: 'bad', name: '不利情报', bar: 'from-[#2b75ff] to-[#2b75ff]/0' },
  3: { label: 'neutral', name: '中立情报', bar: 'from-[#969ea7] to-[#b4bcc4]/0' },
};

/** One page for both sports. */
export const BasketballInformationPage = observer(function BasketballInformationPage({
  match,
}: {
  match: MatchData;
}) {
  const { homeName, awayName } = match.game;
  const sides = (
    <TableSwitch
      titles={[homeName ?? '', awayName ?? '']}
      index={match.informationSide}
      onSelect={match.showInformationOf}
    />
  );
  return (
    <MatchTab loaded={match.information} header={sides}>
      {({ home, away }) => {
        const side = match.informationSide === 0 ? home : away;
        const lists = side ? [side.good, side.bad, side.neutral].filter(({ length }) => length > 0) : [];
        return lists.length > 0 && lists.map((list, index) => <InformationCard key={index} items={list} />);
      }}
    </MatchTab>
  );
});

function InformationCard({ items }: { items: InformationItem[] }) {
  const kind = kinds[items[0]?.type ?? 0];
  return (
    <Card>
      <div className="flex h-[0.62rem] items-start border-b border-[#f0f1f3] pl-[0.26rem]">
        {kind && (
          <img
            src={ownPicture(`competition/label_${kind.label}`)}
            alt={kind.name}
            className="h-[0.45rem] w-[1.33rem]"
          />
        )}
      </div>
      <ul className="flex flex-col gap-12 px-12 py-12">
        {items.map((item, index) => (
          <li key={index} className="flex gap-8 text-[0.24rem] leading-[1.5] text-slate">
            <i className={`mt-2 h-[0.3rem] w-[0.05rem] shrink-0 bg-linear-to-b ${kind?.bar ?? ''}`} />
            <p className="long-text min-w-0 wrap-anywhere">{item.content}</p>
          </li>
        ))}
      </ul>
    </Card>
  );
}
