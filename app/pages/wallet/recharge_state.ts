// Buying diamonds: what is for sale, what is chosen, and the way to WeChat's window. Every recharge screen has one.
// What becomes of an order, `payments` follows and tells; it outlasts the screen.
import { makeAutoObservable, runInAction } from 'mobx';
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { OrderInfo, Recharge } from '../../model/recharge';
import { network } from '../../platform/network';
import { type PayResult, wechat } from '../../platform/wechat';
import { Lifetime } from '../../eventbus/lifetime';
import type { PageEntry } from '../../routers/page_stack';
import { showLoading } from '../../routers/waiting';
import { ToastUtil } from '../../utils/toast_util';
import { signedIn } from '../../http/signed_in';
import { UserInfoUtil } from '../../utils/user_info_util';
import { TRADE_TYPE, type Verdict, payments } from './payments';

/** WeChat's code for users who changed their mind. */
const CANCELLED = -2;

interface Options {
  /** Runs when diamonds bought here have come, unless the user is already paying for more. */
  onPaid?: () => void;
}

export class RechargeState {
  chargeList: Recharge[] = [];
  /** -1 while there is nothing to choose. */
  chargeIndex = -1;
  isLoading = false;
  isOrdering = false;
  readonly #life = new Lifetime();
  /** Orders placed here, and whether WeChat's window is still open for them. */
  readonly #ordered = new Map<string, boolean>();
  readonly #options: Options;

  constructor(options: Options = {}) {
    this.#options = options;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get chosen(): Recharge | null {
    return this.chargeList[this.chargeIndex] ?? null;
  }

  initState(): void {
    this.loadMissingPackages();
    this.#life.add(payments.onPaid(this.takePaid));
    this.#life.add(network.onReturn(this.loadMissingPackages));
  }

  dispose(): void {
    this.#life.end();
  }

  choose(index: number): void {
    this.chargeIndex = index;
  }

  /** Asks again for the packages if they couldn't be had. */
  loadMissingPackages(): void {
    if (this.chargeList.length === 0 && !this.isLoading) void this.getChargeList();
  }

  private async getChargeList(): Promise<void> {
    this.isLoading = true;
    const packages = await ask.get(ServiceUrl.GET_RECHARGE_LIST, {}, rowsOf(Recharge));
    runInAction(() => {
      this.isLoading = false;
      if (!packages.ok) return;
      this.chargeList = packages.value;
      this.chargeIndex = packages.value.length > 0 ? 0 : -1;
    });
  }

  /** Orders the chosen package and has it paid. Runs right in the tap: later, browsers open no window. */
  async getTradeNo(): Promise<void> {
    const { chosen } = this;
    if (!UserInfoUtil.isLoginOrGotoLogin() || !chosen || this.isOrdering) return;
    let tradeNo = '';
    this.isOrdering = true;
    const cover = new Lifetime();
    const result = await wechat.pay(async (hasWindow) => {
      // A late order mustn't put WeChat in the place of what its user has gone on to.
      const leaving = hasWindow ? null : showLoading();
      if (leaving) cover.add(leaving.close);
      const order = await this.placeOrder(chosen, leaving);
      runInAction(() => (this.isOrdering = false));
      tradeNo = order?.tradeNo ?? '';
      return order;
    });
    cover.end();
    runInAction(() => (this.isOrdering = false));
    if (!result) return;
    if (tradeNo) {
      this.#ordered.set(tradeNo, false);
      payments.answer(tradeNo, verdictOf(result), result.isReplaced);
    } else ToastUtil.show(result.errStr ?? '支付失败');
  }

  /** Null when there is nothing to pay. */
  private async placeOrder({ id }: Recharge, leaving: PageEntry | null): Promise<OrderInfo | null> {
    const userId = signedIn.id;
    const fields = { roomId: '', tradeType: TRADE_TYPE, rechargeId: String(id) };
    const order = await ask.post(ServiceUrl.DO_WECHAT_PAY_APP, fields, OrderInfo.fromJson, {
      ifLost: 'retry',
    });
    if (signedIn.id !== userId || leaving?.isClosing) return null;
    if (!order.ok || !order.value.tradeNo) {
      ToastUtil.show(order.ok ? '支付失败' : order.message);
      return null;
    }
    payments.add(order.value.tradeNo);
    this.#ordered.set(order.value.tradeNo, true);
    return order.value;
  }

  private takePaid(tradeNo: string): void {
    if (!this.#ordered.has(tradeNo)) return;
    // The backend may know it before WeChat's window has said so.
    this.#ordered.set(tradeNo, false);
    const isPaying = this.isOrdering || [...this.#ordered.values()].includes(true);
    if (!isPaying) this.#options.onPaid?.();
  }
}

function verdictOf({ errCode }: PayResult): Verdict {
  if (errCode === null) return 'silent';
  if (errCode === 0) return 'paid';
  return errCode === CANCELLED ? 'cancelled' : 'failed';
}
