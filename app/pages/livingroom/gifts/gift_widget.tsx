// The sheet in which a viewer sends gifts to a room's anchor.
import { observer } from 'mobx-react-lite';
import type { Currency, Gift } from '../../../model/gift';
import { usePageState } from '../../../routers/page_context';
import { roomLook } from '../../../utils/room_look';
import { SheetClose, SheetFrame, SheetHeader } from '../../../widget/dialogs/sheet_frame';
import { CountChooser, SendGift } from './count_picker';
import { GiftChoice } from './gift_choice';
import { Coin, GiftPages } from './gift_pages';
import { giving } from './giving';

interface Props {
  mListGifts: readonly Gift[];
  roomId: string;
  /** May be light, if the room is. */
  canChangeMode: boolean;
}

export const GiftWidget = observer(function GiftWidget({ mListGifts, roomId, canChangeMode }: Props) {
  const isBlack = !canChangeMode || roomLook.isBlack;
  const choice = usePageState(() => new GiftChoice(mListGifts, roomId, isBlack));
  return (
    // So high that a finger which just misses the menu of counts doesn't close the sheet by a tap beside it.
    <SheetFrame label="礼物" isBlack={isBlack} className="min-h-[calc(270px+var(--safe-bottom))]">
      <SheetHeader>
        <p className="min-w-0 grow truncate">赠主播一份小礼物吧~</p>
        <button className="pressable py-10 font-semibold text-gold" onClick={choice.openRecharge}>
          充值
        </button>
        <SheetClose />
      </SheetHeader>
      <GiftPages choice={choice} perPage={5} className="grid-cols-5 px-8 pt-16 *:aspect-[75/112]" />
      <footer className="mt-auto flex h-50 shrink-0 items-center gap-8 border-t-[0.5px] border-line px-12 night:border-[#4e4e4e]">
        <Balance currency="silver" />
        <Balance currency="gold" />
        <SendGift choice={choice} />
      </footer>
      <CountChooser choice={choice} />
    </SheetFrame>
  );
});

const Balance = observer(function Balance({ currency }: { currency: Currency }) {
  return (
    <span className="flex min-w-0 items-center gap-3 text-12 tabular-nums">
      <span className="truncate">{giving.balance(currency)}</span>
      <Coin currency={currency} className="size-14" />
    </span>
  );
});
