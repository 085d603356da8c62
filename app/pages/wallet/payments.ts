// Orders for diamonds, followed from their payment to their end: over pages, a closed app and a change of user.
// Recharge panels place them; everything after that happens here, and each end is told once, to its buyer.
import { makeAutoObservable, reaction, when } from 'mobx';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { OnRefreshFollowStatusEvent } from '../../eventbus/events';
import { Lifetime } from '../../eventbus/lifetime';
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { type RecordOf, always, int, readList, record, text, truth } from '../../model/codec';
import { isAppHidden } from '../../platform/app_visibility';
import { network } from '../../platform/network';
import { SpUtil } from '../../platform/sp_util';
import { ToastUtil } from '../../utils/toast_util';
import { UserInfoUtil } from '../../utils/user_info_util';

export const TRADE_TYPE = 'WECHAT_APP';
const STORE = 'orders';
/** An order is asked about ever less often, by this part of the time that it has waited. */
const PATIENCE = 0.1;
const SHORTEST_PAUSE = 1000;
const LONGEST_PAUSE = 60_000;
/** Most payments are confirmed by then; the others are spoken of. */
const USUALLY_CONFIRMED = 3000;
/** WeChat takes no money for an order that is older than two hours. */
const PAYABLE_FOR = 2.2 * 3600_000;
const FORGOTTEN_AFTER = 7 * 24 * 3600_000;

/** What WeChat's window said of a payment: it may also have gone without a word. */
export type Verdict = 'paid' | 'cancelled' | 'failed' | 'silent';

const Order = record('Order', {
  tradeNo: always(text),
  userId: always(text),
  placedAt: always(int),
  /** 0 while WeChat's window is open. */
  answeredAt: always(int),
  /** A `Verdict`, or empty. */
  verdict: always(text),
  /** The buyer knows how it stands, as far as that can be told. */
  isTold: always(truth),
});
type Order = RecordOf<typeof Order>;

const OrderCheck = record('OrderCheck', { code: always(text) });
/** The backend's word for orders that can't be paid any more. */
const DEAD = ['CLOSED', 'REVOKED', 'PAYERROR'];

/** How an order stands by the backend's word (null: couldn't be asked), and what its buyer should hear now. */
function standing(order: Order, code: string | null, now: number): { isOver: boolean; news: string } {
  const { verdict, isTold, answeredAt } = order;
  const isOld = now - order.placedAt > PAYABLE_FOR;
  const over = (news: string) => ({ isOver: true, news });
  const open = (news: string) => ({ isOver: false, news: isTold ? '' : news });

  if (code === 'SUCCESS') return over('充值成功');
  if (code === 'REFUND') return over('充值已退款');
  if (code !== null && DEAD.includes(code)) {
    if (verdict === 'paid') return over('支付失败');
    return over(isTold || isOld ? '' : '取消支付');
  }
  const isBeingPaid = code === 'USERPAYING';
  if (isOld && (verdict === 'cancelled' || (code === 'NOTPAY' && verdict !== 'paid'))) return over('');
  if (now - order.placedAt > FORGOTTEN_AFTER) return over('');

  // WeChat's window says so of some payments, too, that were made.
  if (verdict === 'cancelled' && !isBeingPaid) return open('取消支付');
  if (verdict === 'failed' && code !== null && !isBeingPaid) return open('支付失败');
  if (!answeredAt || now - answeredAt < USUALLY_CONFIRMED) return open('');
  return open(
    code === 'NOTPAY' && verdict !== 'paid'
      ? '暂未收到付款，如已支付，到账后会通知您'
      : '支付确认中，到账后会通知您',
  );
}

class Payments {
  readonly #life = new Lifetime();
  readonly #followed = new Set<string>();
  readonly #pauses = new Set<() => void>();
  readonly #listeners = new Set<(tradeNo: string) => void>();
  #isWatching = false;

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  /** Follows the orders of whoever is signed in, as long as the app runs; returns what ends it. */
  watch(): () => void {
    this.#isWatching = true;
    const seeAllThrough = () => this.own.forEach((order) => void this.seeThrough(order));
    this.#life.add(
      reaction(() => this.own.map(({ tradeNo }) => tradeNo).join(), seeAllThrough, { fireImmediately: true }),
    );
    this.#life.add(reaction(isAppHidden, this.askNow));
    this.#life.add(network.onReturn(this.askNow));
    return () => {
      this.#isWatching = false;
      this.#life.end();
      this.askNow();
    };
  }

  /** To be called before there is anything to pay. */
  add(tradeNo: string): void {
    const placedAt = Date.now();
    this.store([...this.orders, Order.create({ tradeNo, userId: signedIn.id, placedAt })]);
  }

  /** WeChat's window has spoken or gone. What another order has taken the place of needs no word. */
  answer(tradeNo: string, verdict: Verdict, isReplaced = false): void {
    this.change(tradeNo, { verdict, answeredAt: Date.now(), isTold: isReplaced });
    this.askNow();
  }

  /** The backend is about to say whether the signed-in user has paid. */
  get isConfirming(): boolean {
    return this.own.some(
      ({ answeredAt, verdict, isTold }) => answeredAt > 0 && (verdict === 'paid' || !isTold),
    );
  }

  /** Hears of every order whose diamonds have come. */
  onPaid(handler: (tradeNo: string) => void): () => void {
    this.#listeners.add(handler);
    return () => void this.#listeners.delete(handler);
  }

  /** Those of every user of this phone whose end isn't known yet. */
  private get orders(): Order[] {
    return readList(SpUtil.getObjectList(STORE), Order.fromJson);
  }

  private get own(): Order[] {
    return this.orders.filter(({ userId }) => userId === signedIn.id);
  }

  private find(tradeNo: string): Order | undefined {
    return this.orders.find((each) => each.tradeNo === tradeNo);
  }

  private store(orders: Order[]): void {
    SpUtil.putObjectList(STORE, orders.map(Order.toJson));
  }

  private change(tradeNo: string, changes: Partial<Order>): void {
    this.store(this.orders.map((each) => (each.tradeNo === tradeNo ? { ...each, ...changes } : each)));
  }

  private async seeThrough({ tradeNo, userId }: Order): Promise<void> {
    if (this.#followed.has(tradeNo)) return;
    this.#followed.add(tradeNo);
    const isFollowing = () => this.#isWatching && signedIn.id === userId;
    while (isFollowing()) {
      const answeredAt = this.find(tradeNo)?.answeredAt;
      const code = await check(tradeNo);
      // The backend has the last word: what it said before the payment ended decides nothing.
      if (code !== 'SUCCESS' && this.find(tradeNo)?.answeredAt !== answeredAt) continue;
      // Its end should be seen: what came while nobody looked is asked for again.
      if (!isAppHidden() && isFollowing() && this.take(tradeNo, code)) break;
      await this.pause(tradeNo);
      await when(() => !isAppHidden());
    }
    this.#followed.delete(tradeNo);
  }

  /** True when nothing more is to come. */
  private take(tradeNo: string, code: string | null): boolean {
    const order = this.find(tradeNo);
    const isPaid = code === 'SUCCESS';
    if (order) {
      const { isOver, news } = standing(order, code, Date.now());
      if (isOver) this.store(this.orders.filter((each) => each.tradeNo !== tradeNo));
      else if (news) this.change(tradeNo, { isTold: true });
      ToastUtil.show(news);
      if (!isOver) return false;
    }
    // Without the order, another window of the app has told its end; the balance is old in this one too.
    if (isPaid) {
      HotEventBusUtils.fire(new OnRefreshFollowStatusEvent('', false));
      UserInfoUtil.awaitBooking();
      for (const tell of this.#listeners) tell(tradeNo);
    }
    return true;
  }

  private pause(tradeNo: string): Promise<void> {
    const order = this.find(tradeNo);
    const waited = order ? Date.now() - (order.answeredAt || order.placedAt) : 0;
    const length = Math.min(Math.max(waited * PATIENCE, SHORTEST_PAUSE), LONGEST_PAUSE);
    return new Promise((resolve) => {
      const end = () => {
        clearTimeout(timer);
        this.#pauses.delete(end);
        resolve();
      };
      const timer = setTimeout(end, length);
      this.#pauses.add(end);
    });
  }

  private askNow(): void {
    for (const end of this.#pauses) end();
  }
}

async function check(tradeNo: string): Promise<string | null> {
  const fields = { tradeType: TRADE_TYPE, tradeNo };
  const answer = await ask.get(ServiceUrl.DO_WECHAT_PAY_CHECK, fields, OrderCheck.fromJson);
  return answer.ok ? answer.value.code : null;
}

export const payments = new Payments();
