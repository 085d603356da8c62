// Which gift is chosen, how many of it, and whether that can be paid. Every gift panel has one.
import { makeAutoObservable } from 'mobx';
import { Constant } from '../../../constant/constant';
import { Lifetime } from '../../../eventbus/lifetime';
import { type Gift, priceOf } from '../../../model/gift';
import { showLightSheet } from '../../../routers/page_stack';
import { RechargeWidget } from '../../../routers/pages';
import { ToastUtil } from '../../../utils/toast_util';
import { signedIn } from '../../../http/signed_in';
import { UserInfoUtil } from '../../../utils/user_info_util';
import { askFirst } from '../../../widget/dialogs/show_confirm_dialog';
import { giving } from './giving';

/** Digits of the largest count. No price times such a count is rounded. */
export const LONGEST_COUNT = 5;
const RECHARGE_AFTER = 200;

export class GiftChoice {
  /** As the backend gets it. */
  count = '1';
  /** Of the gifts' pages, the one in sight. */
  page = 0;
  open: 'menu' | 'keypad' | null = null;
  private chosenId: number | null = null;
  /** Whose choice it is: a drawer may outlast its user. */
  #userId = signedIn.id;
  readonly #life = new Lifetime();
  readonly #roomId: string;
  readonly #isBlack: boolean;
  #isCounting = false;
  /** Once sent, the count was meant for that gift, and not for the next one, which may be dearer. */
  #isSent = false;
  #isGone = false;

  constructor(
    /** The room's; it may still grow. */
    readonly gifts: readonly Gift[],
    roomId: string,
    isBlack: boolean,
  ) {
    this.#roomId = roomId;
    this.#isBlack = isBlack;
    makeAutoObservable(this, { gifts: false }, { autoBind: true });
  }

  /** The balance may have changed elsewhere, or a payment been confirmed since. */
  initState(): void {
    void UserInfoUtil.refreshUser();
    if (signedIn.id !== this.#userId) this.beginAnew();
    else if (this.#isSent) this.setCount('1');
  }

  dispose(): void {
    this.#isGone = true;
    this.#life.end();
  }

  private beginAnew(): void {
    this.#userId = signedIn.id;
    this.setCount('1');
    this.page = 0;
    this.chosenId = null;
  }

  get chosen(): Gift | undefined {
    return this.gifts.find(({ id }) => id === this.chosenId) ?? this.gifts[0];
  }

  choose(gift: Gift): void {
    if (this.#isSent && gift.id !== this.chosen?.id) this.setCount('1');
    this.chosenId = gift.id;
  }

  showPage(page: number): void {
    this.page = page;
  }

  setCount(count: string): void {
    this.count = count;
    this.#isSent = false;
  }

  toggleMenu(): void {
    this.open = this.open === 'menu' ? null : 'menu';
  }

  pickCount(count: string): void {
    this.setCount(count);
    this.open = null;
  }

  openKeypad(): void {
    this.open = 'keypad';
  }

  /** False when neither menu nor keypad was open. */
  closeCounts(): boolean {
    const wasOpen = this.open !== null;
    this.open = null;
    return wasOpen;
  }

  openRecharge(): void {
    showLightSheet(RechargeWidget, { isBlack: this.#isBlack });
  }

  async send(): Promise<void> {
    const { chosen, count } = this;
    if (!chosen || this.#isCounting || !UserInfoUtil.isLoginOrGotoLogin()) return;
    const wasSent = this.#isSent;
    // Before any answer: another gift may be chosen meanwhile.
    this.#isSent = true;
    const { amount, currency } = priceOf(chosen);
    const gift = { giftId: chosen.id, count, roomId: this.#roomId, cost: Number(count) * amount, currency };
    const userId = signedIn.id;
    const canPay = () => giving.canPay(gift);
    if (!canPay()) {
      // A payment may have come since. Where the balance can't be had, the backend decides.
      this.#isCounting = true;
      const isKnown = await UserInfoUtil.refreshUser();
      this.#isCounting = false;
      if (this.#isGone || signedIn.id !== userId) return;
      if (isKnown && !canPay()) {
        this.#isSent = wasSent;
        if (currency === 'gold') this.offerRecharge();
        else ToastUtil.show(`${Constant.check_str1}不足`);
        return;
      }
    }
    const given = await giving.give(gift);
    if (!given.ok) ToastUtil.show(given.message);
    else if (given.isEarlier) ToastUtil.show('上次的礼物已送出');
  }

  private offerRecharge(): void {
    const recharge = () => this.#life.after(RECHARGE_AFTER, this.openRecharge);
    askFirst('您的钻石余额不足，请先充值？', recharge, '去充值');
  }
}
