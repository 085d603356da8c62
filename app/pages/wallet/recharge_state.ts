// Buying diamonds: what is for sale, what is chosen, and the payments under way. Every recharge panel has one.
import { makeAutoObservable, runInAction } from 'mobx';
import { OnRefreshFollowStatusEvent } from '../../eventbus/events';
import { type Answer, ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { record, text } from '../../model/codec';
import { OrderInfo, Recharge } from '../../model/recharge';
import { network } from '../../platform/network';
import { type PayResult, wechat } from '../../platform/wechat';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { Lifetime } from '../../eventbus/lifetime';
import { ToastUtil } from '../../utils/toast_util';
import { signedIn } from '../../http/signed_in';
import { UserInfoUtil } from '../../utils/user_info_util';

const TRADE_TYPE = 'WECHAT_APP';
/** WeChat's code for a user who changed his mind. */
const CANCELLED = -2;
const CHECK_AGAIN_AFTER = 1000;
const LATE_LOOKS = [0, 3000, 10_000];

const OrderCheck = record('OrderCheck', { code: text });

interface Options {
  /** Runs after a success, unless another payment of this panel is still under way. */
  onPaid: () => void;
  /** Goes with the news of the new balance. */
  flag?: boolean;
}

export class RechargeState {
  chargeList: Recharge[] = [];
  /** -1 while there is nothing to choose. */
  chargeIndex = -1;
  isLoading = false;
  isOrdering = false;
  /** Payments that the backend hasn't confirmed yet. */
  private confirming = 0;
  /** The same and those that aren't paid yet. */
  private underWay = 0;
  /** Of the newest order. */
  private tradeNo = '';
  private isOpen = false;
  readonly #life = new Lifetime();
  readonly #options: Options;

  constructor(options: Options) {
    this.#options = options;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get chosen(): Recharge | null {
    return this.chargeList[this.chargeIndex] ?? null;
  }

  get isConfirming(): boolean {
    return this.confirming > 0;
  }

  initState(): void {
    this.isOpen = true;
    this.loadMissingPackages();
    this.#life.add(network.onReturn(this.loadMissingPackages));
  }

  dispose(): void {
    this.isOpen = false;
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
    this.underWay += 1;
    const isPaid = await this.pay(chosen);
    runInAction(() => (this.underWay -= 1));
    if (isPaid && this.isOpen && this.underWay === 0) this.#options.onPaid();
  }

  /** Whether the diamonds have come. What happened instead has been told. */
  private async pay(chosen: Recharge): Promise<boolean> {
    const userId = signedIn.id;
    let tradeNo = '';
    this.isOrdering = true;
    const result = await wechat.pay(async () => {
      const order = await this.placeOrder(chosen);
      runInAction(() => {
        this.isOrdering = false;
        if (order?.tradeNo) this.tradeNo = tradeNo = order.tradeNo;
      });
      return order;
    });
    runInAction(() => (this.isOrdering = false));
    return result !== null && this.listenPay(result, tradeNo, userId);
  }

  /** Null when there is nothing to pay. */
  private async placeOrder({ id }: Recharge): Promise<OrderInfo | null> {
    const fields = { roomId: '', tradeType: TRADE_TYPE, rechargeId: String(id) };
    const order = await ask.post(ServiceUrl.DO_WECHAT_PAY_APP, fields, OrderInfo.fromJson);
    if (!this.isOpen) return null;
    if (order.ok) return order.value;
    ToastUtil.show(order.message);
    return null;
  }

  private async listenPay({ errCode, errStr }: PayResult, tradeNo: string, userId: string): Promise<boolean> {
    if (errCode === 0) return this.confirm(tradeNo, userId);
    if (errCode === null) {
      // Who pays and then closes the window by hand has paid all the same.
      const check = await this.checkOrderInfo(tradeNo);
      if (check.ok && check.value) return this.succeed();
      // The backend may hear of it later.
      lookLater();
    }
    // Another try has taken the place of an older one.
    const isReplaced = errCode === null && tradeNo !== this.tradeNo;
    if (this.isOpen && signedIn.id === userId && !isReplaced) {
      ToastUtil.show(errCode === null || errCode === CANCELLED ? '取消支付' : (errStr ?? '支付失败'));
    }
    return false;
  }

  /** Asks until the backend knows of the payment, for as long as the panel is open. */
  private async confirm(tradeNo: string, userId: string): Promise<boolean> {
    runInAction(() => (this.confirming += 1));
    try {
      while (this.isOpen) {
        const check = await this.checkOrderInfo(tradeNo);
        if (signedIn.id !== userId) return false;
        if (!check.ok) {
          ToastUtil.show(check.message);
          lookLater();
          return false;
        }
        if (check.value) return this.succeed();
        if (this.isOpen) await this.pause();
      }
      ToastUtil.show('支付确认中，请稍后查看余额');
      lookLater();
      return false;
    } finally {
      runInAction(() => (this.confirming -= 1));
    }
  }

  private checkOrderInfo(tradeNo: string): Promise<Answer<boolean>> {
    const fields = { tradeType: TRADE_TYPE, tradeNo };
    return ask.get(
      ServiceUrl.DO_WECHAT_PAY_CHECK,
      fields,
      (json) => OrderCheck.fromJson(json).code === 'SUCCESS',
    );
  }

  /** Ends early when the panel closes. */
  private pause(): Promise<void> {
    return new Promise((resolve) => {
      this.#life.after(CHECK_AGAIN_AFTER, this.#life.add(resolve));
    });
  }

  private succeed(): boolean {
    ToastUtil.show('充值成功');
    HotEventBusUtils.fire(new OnRefreshFollowStatusEvent('', this.#options.flag ?? false));
    return true;
  }
}

/** The diamonds of a payment that nobody asks about any more may still come. */
function lookLater(): void {
  for (const delay of LATE_LOOKS) setTimeout(() => void UserInfoUtil.refreshUser(), delay);
}
