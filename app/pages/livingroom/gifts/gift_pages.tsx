// The gifts of a panel, so many a page, and under them which page is in sight.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { useLayoutEffect, useRef } from 'react';
import { type Currency, type Gift, giftPicture, priceOf } from '../../../model/gift';
import { ownPicture } from '../../../utils/pictures';
import { Diamond } from '../../../widget/texts/diamond';
import { NetImage } from '../../../widget/pictures/net_image';
import { Indicator } from '../../../widget/bars/indicator';
import { Silver } from '../../../widget/texts/silver';
import type { GiftChoice } from './gift_choice';

interface Props {
  choice: GiftChoice;
  perPage: number;
  /** How the gifts of a page stand. */
  className: string;
}

export const GiftPages = observer(function GiftPages({ choice, perPage, className }: Props) {
  const pager = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const { current } = pager;
    if (current) current.scrollLeft = choice.page * current.clientWidth;
  }, [choice]);
  const count = Math.ceil(choice.gifts.length / perPage);
  return (
    <>
      <div
        ref={pager}
        className="no-scrollbar flex min-h-0 shrink-0 snap-x snap-mandatory overflow-x-auto overscroll-x-contain"
        data-swiped
        onScroll={({ currentTarget }) =>
          choice.showPage(Math.round(currentTarget.scrollLeft / currentTarget.clientWidth))
        }
      >
        {Array.from({ length: count }, (_, page) => (
          <div key={page} className={clsx('grid w-full shrink-0 snap-center snap-always', className)}>
            {choice.gifts.slice(page * perPage, (page + 1) * perPage).map((gift) => (
              <GiftTile key={gift.id} gift={gift} choice={choice} />
            ))}
          </div>
        ))}
      </div>
      <div className="mx-auto my-8 w-fit rounded-2 bg-[#f0f2f5] night:bg-[#4e4e4e]">
        <Indicator index={choice.page} count={count} className="bg-gold night:bg-[#9da7b3]" />
      </div>
    </>
  );
});

const GiftTile = observer(function GiftTile({ gift, choice }: { gift: Gift; choice: GiftChoice }) {
  const isChosen = choice.chosen === gift;
  const { amount, currency } = priceOf(gift);
  return (
    <button
      aria-pressed={isChosen}
      className={clsx(
        'relative flex min-w-0 flex-col items-center justify-center gap-4 rounded-4 border text-12',
        isChosen ? 'border-gold night:border-transparent night:bg-midnight' : 'border-transparent',
      )}
      onClick={() => choice.choose(gift)}
    >
      <NetImage src={giftPicture(gift.id)} className="size-40 bg-transparent!" />
      <span className="max-w-full truncate px-2">{gift.name}</span>
      <span className="flex items-center gap-3 text-11 text-mist tabular-nums">
        {amount}
        <Coin currency={currency} className="size-9" />
      </span>
      {gift.hot && (
        <img src={ownPicture('live/label_hot')} alt="热门" className="absolute top-0 left-0 h-14 w-25" />
      )}
    </button>
  );
});

export function Coin({ currency, className }: { currency: Currency; className: string }) {
  return currency === 'gold' ? <Diamond className={className} /> : <Silver className={className} />;
}
