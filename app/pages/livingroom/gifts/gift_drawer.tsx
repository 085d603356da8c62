// The drawer of the full-screen room: gifts, and in their place the recharge panel.
import { clsx } from 'clsx';
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Lifetime } from '../../../eventbus/lifetime';
import { type PageEntry, showDrawer } from '../../../routers/page_stack';
import { UserInfoUtil } from '../../../utils/user_info_util';
import { SheetClose, SheetHeader } from '../../../widget/dialogs/sheet_frame';
import { RechargePanel } from '../../wallet/recharge_panel';
import { RechargeState } from '../../wallet/recharge_state';
import type { RoomGifts } from './room_gifts';
import { CountChooser, SendGift } from './count_picker';
import { GiftChoice } from './gift_choice';
import { GiftPages } from './gift_pages';
import { giving } from './giving';

const BACK_TO_GIFTS_AFTER = 1000;

interface GiftRoom {
  id: string;
  gifts: Pick<RoomGifts, 'list' | 'load'>;
}

/** Lives as long as the full-screen page: choice, payments and a count not yet sent outlast a closed drawer. */
export class GiftDrawerState {
  readonly choice: GiftChoice;
  readonly recharge = new RechargeState({
    onPaid: () => this.#life.after(BACK_TO_GIFTS_AFTER, this.showGifts),
  });
  showGiftPanel = true;
  readonly #life = new Lifetime();
  #drawer: PageEntry | null = null;
  readonly #session: GiftRoom;

  constructor(session: GiftRoom) {
    this.#session = session;
    this.choice = new GiftChoice(session.gifts.list, session.id, true);
    makeAutoObservable(this, { choice: false, recharge: false }, { autoBind: true });
  }

  dispose(): void {
    this.#life.end();
    this.choice.dispose();
    if (this.#drawer) this.recharge.dispose();
    this.#drawer?.close();
  }

  open(): void {
    if (!UserInfoUtil.isLoginOrGotoLogin()) return;
    if (!this.#drawer) this.recharge.initState();
    void this.#session.gifts.load();
    this.choice.initState();
    this.choice.closeCounts();
    this.showGifts();
    this.#drawer = showDrawer(GiftDrawer, { state: this });
  }

  showRecharge(): void {
    this.recharge.loadMissingPackages();
    this.showGiftPanel = false;
  }

  private showGifts(): void {
    this.showGiftPanel = true;
  }
}

const GiftDrawer = observer(function GiftDrawer({ state }: { state: GiftDrawerState }) {
  return (
    <section
      aria-label={state.showGiftPanel ? '礼物' : '充值'}
      data-look="night"
      className={clsx(
        'relative ml-auto flex h-full flex-col bg-night pr-(--safe-right) pb-safe text-14 text-white transition-[width]',
        state.showGiftPanel ? 'w-[calc(300px+var(--safe-right))]' : 'w-[calc(400px+var(--safe-right))]',
      )}
    >
      {state.showGiftPanel ? <Gifts state={state} /> : <RechargePanel state={state.recharge} />}
    </section>
  );
});

const Gifts = observer(function Gifts({ state: { choice, showRecharge } }: { state: GiftDrawerState }) {
  return (
    <>
      <SheetHeader>
        <p className="grow">赠主播一份小礼物吧~</p>
        <SheetClose />
      </SheetHeader>
      <GiftPages choice={choice} perPage={6} className="h-210 grid-cols-3 grid-rows-2 gap-8 px-8 pt-8" />
      <footer className="mt-auto flex h-45 shrink-0 items-center gap-6 border-t-[0.5px] border-[#4e4e4e] px-12 text-12">
        <p className="min-w-0 truncate tabular-nums">金额：{giving.balance('gold')}钻石</p>
        <button className="pressable shrink-0 py-10 text-[#ffe081]" onClick={showRecharge}>
          充值
        </button>
        <SendGift choice={choice} />
      </footer>
      <CountChooser choice={choice} />
    </>
  );
});
