// The box that says how many gifts are sent, with the button that sends them, and the menu and keypad over it.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { Spinner } from '../../../routers/loading_dots';
import { useBack } from '../../../routers/page_context';
import { PanelPopup } from '../../../widget/dialogs/panel_popup';
import { NumberKeypad } from '../../../widget/inputs/number_keypad';
import { type GiftChoice, LONGEST_COUNT } from './gift_choice';
import { giving } from './giving';

const COUNTS = ['5', '10', '66', '88'];

export const SendGift = observer(function SendGift({ choice }: { choice: GiftChoice }) {
  return (
    <div className="ml-auto flex shrink-0 text-14">
      <button
        className="h-28 w-55 truncate rounded-l-full border border-gold px-6 tabular-nums"
        aria-label={`数量 ${choice.count}`}
        aria-expanded={choice.open === 'menu'}
        onClick={choice.toggleMenu}
      >
        {choice.count}
      </button>
      <button
        className="pressable relative h-28 w-55 rounded-r-full bg-gold text-white"
        onClick={() => void choice.send()}
      >
        赠送
        {giving.isUnderWay && (
          <span className="absolute -top-10 right-23 flex" role="progressbar" aria-label="赠送中">
            <Spinner size={9} />
          </span>
        )}
      </button>
    </div>
  );
});

/** Covers the panel around it while one of them is open; a tap beside, or Back, closes it. */
export const CountChooser = observer(function CountChooser({ choice }: { choice: GiftChoice }) {
  useBack(choice.closeCounts);
  return (
    <PanelPopup
      // The keypad is another one, on which the second tap of a double tap on "自定义" types nothing.
      key={choice.open}
      close={choice.closeCounts}
      className="inset-0 z-10"
      place="right-67 bottom-[calc(44px+var(--safe-bottom))]"
    >
      {choice.open &&
        (choice.open === 'menu' ? (
          <CountMenu choice={choice} />
        ) : (
          <NumberKeypad
            text={choice.count}
            longest={LONGEST_COUNT}
            onType={choice.setCount}
            onConfirm={choice.closeCounts}
          />
        ))}
    </PanelPopup>
  );
});

function CountMenu({ choice }: { choice: GiftChoice }) {
  // As high as the keys: so "自定义" stands above all of them, and none is taken for its second tap.
  const entry = 'flex h-40 items-center justify-center active:bg-line';
  return (
    <div className="flex w-100 flex-col overflow-hidden rounded-4 bg-white text-14 text-slate shadow-[0_2px_12px_rgb(0_0_0/25%)]">
      <button className={clsx(entry, 'bg-[#f0f2f5]')} onClick={choice.openKeypad}>
        自定义
      </button>
      {COUNTS.map((count) => (
        <button key={count} className={entry} onClick={() => choice.pickCount(count)}>
          {count}
        </button>
      ))}
    </div>
  );
}
