// Which gift is chosen, how many of it, and whether that can be paid. Every gift panel has one.
import { makeAutoObservable } from 'mobx';
import { ask } from '../../../http/ask';
import { Constant } from '../../../constant/constant';
import { Lifetime } from '../../../eventbus/lifetime';
import { ServiceUrl } from '../../../http/service_url';
import type { Gift } from '../../../model/gift';
import { FunctionUtil, showLightSheet } from '../../../routers/page_stack';
import { RechargeWidget } from '../../../routers/pages';
import { ToastUtil } from '../../../utils/toast_util';
import { signedIn } from '../../../http/signed_in';
import { UserInfoUtil } from '../../../utils/user_info_util';
import { ShowConfirmDialog } from '../../../widget/dialogs/show_confirm_dialog';

/** Digits of the largest count. No price times such a count is rounded. */
export const LONGEST_COUNT = 5;
const RECHARGE_AFTER = 200;

/** What a gift is paid with. */
export type Currency = 'gold' | 'silver';

export function priceOf({ gold, silver }: Gift): { amount: number; currency: Currency } {
  return gold ? { amount: gold, currency: 'gold' } : { amount: silver, currency: 'silver' };
}

export class GiftChoice {
  /** As the backend gets it. */
  count = '1';
  /** Of the gifts' pages, the one in sight. */
  page = 0;
  open: 'menu' | 'keypad' | null = null;
  private chosenId: number | null = null;
  readonly #life = new Lifetime();
  readonly #roomId: string;
  readonly #isBlack: boolean;
  #isCounting = false;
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
  }

  dispose(): void {
    this.#isGone = true;
    this.#life.end();
  }

  get chosen(): Gift | undefined {
    return this.gifts.find(({ id }) => id === this.chosenId) ?? this.gifts[0];
  }

  choose(gift: Gift): void {
    this.chosenId = gift.id;
  }

  showPage(page: number): void {
    this.page = page;
  }

  setCount(count: string): void {
    this.count = count;
  }

  toggleMenu(): void {
    this.open = this.open === 'menu' ? null : 'menu';
  }

  pickCount(count: string): void {
    this.count = count;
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
    const { amount, currency } = priceOf(chosen);
    const cost = Number(count) * amount;
    const userId = signedIn.id;
    const canPay = () => (signedIn.user?.[currency] ?? 0) >= cost;
    if (!canPay()) {
      // A payment may have come since. Where the balance can't be had, the backend decides.
      this.#isCounting = true;
      const isKnown = await UserInfoUtil.refreshUser();
      this.#isCounting = false;
      if (this.#isGone || signedIn.id !== userId) return;
      if (isKnown && !canPay()) {
        if (currency === 'gold') this.offerRecharge();
        else ToastUtil.show(`${Constant.check_str1}不足`);
        return;
      }
    }
    await this.doReward(String(chosen.id), count, cost, currency);
  }

  private offerRecharge(): void {
    FunctionUtil.popDialog(ShowConfirmDialog, {
      content: '您的钻石余额不足，请先充值？',
      items: ['去充值', '取消'],
      onTap: (index) => index === 0 && this.#life.after(RECHARGE_AFTER, this.openRecharge),
    });
  }

  private async doReward(giftId: string, count: string, cost: number, currency: Currency): Promise<void> {
    const userId = signedIn.id;
    const fields = { giftId, count, roomId: this.#roomId };
    const outcome = await ask.post(ServiceUrl.DO_USER_REWARD, fields);
    if (outcome.ok) {
      void UserInfoUtil.refreshUser();
      signedIn.spend(userId, currency, cost);
    } else {
      ToastUtil.show(outcome.message);
      // The answer alone may have been lost.
      void UserInfoUtil.refreshUser();
    }
  }
}
