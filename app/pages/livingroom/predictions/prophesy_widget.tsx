// The sheet in which a viewer stakes diamonds on one option of a prediction.
import { observer } from 'mobx-react-lite';
import { Constant } from '../../../constant/constant';
import type { ProphesyData } from '../../../model/prophesy';
import { useBack, usePageState } from '../../../routers/page_context';
import { showLightSheet } from '../../../routers/page_stack';
import { RechargeWidget } from '../../../routers/pages';
import { ownPicture } from '../../../utils/pictures';
import { roomLook } from '../../../utils/room_look';
import { BigButton } from '../../../widget/buttons/big_button';
import { Diamond } from '../../../widget/texts/diamond';
import { PanelPopup } from '../../../widget/dialogs/panel_popup';
import { NumberKeypad } from '../../../widget/inputs/number_keypad';
import { SheetFrame, SheetHeader } from '../../../widget/dialogs/sheet_frame';
import { getOption, oddsText, poolLeft } from './prophesy_arithmetic';
import { LONGEST_STAKE, WagerState } from './wager_state';

interface Props {
  prophesy: ProphesyData;
  answer: 1 | 2;
  roomId: string;
}

export const ProphesyWidget = observer(function ProphesyWidget({ prophesy, answer, roomId }: Props) {
  const state = usePageState((page) => new WagerState(page, prophesy, answer, roomId));
  const { isBlack } = roomLook;
  const { text, odds } = getOption(prophesy, answer);
  return (
    <SheetFrame label="支持预言" isBlack={isBlack}>
      <SheetHeader>
        <span className="flex min-w-0 items-center gap-4">
          <span className="truncate tabular-nums">余额 {state.balance}</span>
          <Diamond />
        </span>
        <button
          className="pressable ml-auto shrink-0 py-10 font-semibold text-gold"
          onClick={() => showLightSheet(RechargeWidget, { isBlack })}
        >
          充值&gt;
        </button>
      </SheetHeader>
      <div className="flex flex-col gap-8 overflow-y-auto px-12 pt-12 pb-12">
        <p className="line-clamp-2 font-semibold wrap-anywhere">支持： {text}</p>
        <p className="flex items-center gap-4 whitespace-pre tabular-nums">
          {`赔率： ${oddsText(odds)}   投注池剩余： ${Math.max(0, poolLeft(prophesy, answer))}`}
          <Diamond />
        </p>
        <p className="flex items-center gap-4 tabular-nums">
          赢则获得： <b className="font-semibold text-gold">{state.winnings}</b>
          <Diamond />
        </p>
        <AmountField state={state} />
        <p className="flex items-center gap-4 text-12 text-gold">
          <img src={ownPicture('live_Horizontal/icon_explain')} alt="" className="size-12" />
          投入数量必须为10的倍数且不低于{Constant.minWager}钻石
        </p>
        <BigButton size="mt-4 h-44 w-full text-16" onTap={() => void state.doWager()}>
          立即支持
        </BigButton>
      </div>
      <Keypad state={state} />
    </SheetFrame>
  );
});

const AmountField = observer(function AmountField({ state }: { state: WagerState }) {
  return (
    <div className="flex h-44 shrink-0 items-center rounded-full bg-[#f4f5f6] night:bg-black">
      <button
        className="h-full min-w-0 grow truncate pl-16 text-left tabular-nums"
        aria-label={`参与数量 ${state.text}`}
        aria-expanded={state.hasKeypad}
        onClick={state.toggleKeypad}
      >
        {state.text === '0' ? (
          <span className="text-mist">参与数量不低于{Constant.minWager}钻石</span>
        ) : (
          <span className="text-16 font-semibold">{state.text}</span>
        )}
      </button>
      <button className="pressable h-full shrink-0 px-16 font-semibold text-gold" onClick={state.stakeAll}>
        全部
      </button>
    </div>
  );
});

/** Covers the sheet down to its button; a tap beside the keys, or Back, ends the typing. */
const Keypad = observer(function Keypad({ state }: { state: WagerState }) {
  useBack(state.confirm);
  return (
    <PanelPopup
      close={state.confirm}
      className="inset-x-0 top-0 bottom-[calc(56px+var(--safe-bottom))]"
      place="top-8 right-12"
    >
      {state.hasKeypad && (
        <NumberKeypad
          text={state.text}
          longest={LONGEST_STAKE}
          onType={state.type}
          onConfirm={state.confirm}
        />
      )}
    </PanelPopup>
  );
});
