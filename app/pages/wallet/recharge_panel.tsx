// What every recharge panel shows: the balance, the packages, the way to pay, and the button.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { Recharge } from '../../model/recharge';
import { ownPicture } from '../../utils/pictures';
import { formatPrice } from '../../utils/number_util';
import { ToastUtil } from '../../utils/toast_util';
import { signedIn } from '../../http/signed_in';
import { buttonGround } from '../../widget/buttons/button_ground';
import { Diamond } from '../../widget/texts/diamond';
import { Spinner } from '../../routers/loading_dots';
import { SheetClose, SheetHeader } from '../../widget/dialogs/sheet_frame';
import { payments } from './payments';
import type { RechargeState } from './recharge_state';

const TILE = 'aspect-[1.9] max-h-64 w-full rounded-4';
/** Keep the packages' room until they are there. */
const PLACES = [1, 2, 3, 4, 5, 6];

/** Fills the sheet or drawer in which it stands. */
export const RechargePanel = observer(function RechargePanel({ state }: { state: RechargeState }) {
  return (
    <>
      <SheetHeader>
        <p className="flex min-w-0 grow items-center gap-4">
          当前余额：
          <b className="truncate font-semibold tabular-nums">{signedIn.user?.gold ?? 0}</b>
          <Diamond />
        </p>
        <SheetClose />
      </SheetHeader>
      <div className="min-h-0 grow overflow-y-auto overscroll-contain">
        <RechargeChoice state={state} />
      </div>
      <PayRow state={state} />
    </>
  );
});

/** The packages and the way to pay. */
export const RechargeChoice = observer(function RechargeChoice({ state }: { state: RechargeState }) {
  const { chargeList, chargeIndex, isLoading } = state;
  return (
    <div className="px-12 pb-12">
      <Group name="充值金额">
        {isLoading &&
          PLACES.map((place) => <div key={place} className={`${TILE} bg-[#f4f5f6] night:bg-[#424244]`} />)}
        {chargeList.map((each, index) => (
          <Tile key={each.id} isChosen={index === chargeIndex} onTap={() => state.choose(index)}>
            <PackageOffer offer={each} />
          </Tile>
        ))}
        {!isLoading && chargeList.length === 0 && (
          <button
            className="pressable col-span-3 h-64 text-13 text-slate"
            onClick={state.loadMissingPackages}
          >
            加载失败，点击重试
          </button>
        )}
      </Group>
      <Group name="支付方式">
        <Tile isChosen>
          <span className="flex items-center gap-6 font-semibold">
            <img src={ownPicture('live/share_wechat')} alt="" className="size-24" />
            微信
          </span>
        </Tile>
      </Group>
    </div>
  );
});

function Group({ name, children }: { name: string; children: ReactNode }) {
  return (
    <>
      <h2 className="py-12 font-semibold">{name}</h2>
      <div role="radiogroup" aria-label={name} className="grid grid-cols-3 gap-8">
        {children}
      </div>
    </>
  );
}

interface TileProps {
  isChosen: boolean;
  onTap?: () => void;
  children: ReactNode;
}

function Tile({ isChosen, onTap, children }: TileProps) {
  return (
    <button
      role="radio"
      aria-checked={isChosen}
      className={clsx(
        TILE,
        'relative flex flex-col items-center justify-center border',
        isChosen
          ? 'border-gold bg-paper night:bg-midnight'
          : 'border-transparent bg-[#f4f5f6] active:opacity-60 night:bg-[#424244]',
      )}
      onClick={onTap}
    >
      {children}
      {isChosen && (
        <img
          src={ownPicture('personal_center/selected')}
          alt=""
          className="absolute right-0 bottom-0 size-20 rounded-br-4"
        />
      )}
    </button>
  );
}

function PackageOffer({ offer }: { offer: Recharge }) {
  return (
    <>
      <span className="flex items-center gap-4 text-16 font-semibold tabular-nums">
        <Diamond />
        {offer.gold}
      </span>
      <span className="text-12 text-mist">￥{formatPrice(offer.price)}</span>
      {offer.recommend && (
        <img
          src={ownPicture('personal_center/label_hot')}
          alt="热门"
          className="absolute -top-1 -left-1 h-14 w-24"
        />
      )}
    </>
  );
}

/** Says so while a payment is being confirmed. */
export const Confirming = observer(function Confirming() {
  if (!payments.isConfirming) return null;
  return (
    <span className="flex items-center gap-6 text-12 text-mist" role="status">
      <Spinner size={16} />
      正在确认支付
    </span>
  );
});

const PayRow = observer(function PayRow({ state }: { state: RechargeState }) {
  const { chosen } = state;
  return (
    <footer className="flex h-50 shrink-0 items-center gap-8 border-t-[0.5px] border-line px-12 night:border-[#4e4e4e]">
      <p className="grow font-semibold tabular-nums" onClick={() => ToastUtil.show('充值')}>
        待支付：{chosen ? formatPrice(chosen.price) : 0}元
      </p>
      <Confirming />
      <button
        className={clsx(
          'h-30 w-72 shrink-0 rounded-4 font-semibold text-white',
          chosen ? 'pressable' : 'opacity-50',
        )}
        style={buttonGround('common/button_default')}
        aria-busy={state.isOrdering}
        aria-disabled={!chosen}
        onClick={() => void state.getTradeNo()}
      >
        支付
      </button>
    </footer>
  );
});
