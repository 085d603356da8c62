// The stake that a viewer puts together for one option of a prediction, within the pool and the balance.
import { makeAutoObservable, runInAction, when } from 'mobx';
import { Constant } from '../../../constant/constant';
import { HotEventBusUtils } from '../../../eventbus/event_bus_util';
import { OnRefreshProphesyEvent } from '../../../eventbus/events';
import { Lifetime } from '../../../eventbus/lifetime';
import { type Answer, ask } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { signedIn } from '../../../http/signed_in';
import { Prophesy, ProphesyData, Wager } from '../../../model/prophesy';
import type { UserInfo } from '../../../model/user_info';
import { FunctionUtil, type PageEntry } from '../../../routers/page_stack';
import { ProphesySuccessDialog } from '../pages';
import { ToastUtil } from '../../../utils/toast_util';
import { UserInfoUtil } from '../../../utils/user_info_util';
import { type Option, getOption, isCovered, largestStake, ownStake, payout } from './prophesy_arithmetic';

/** Digits of the largest stake; what is reckoned from it stays exact. */
export const LONGEST_STAKE = 9;

export class WagerState {
  /** As it was typed; "0" is an empty field. */
  text = '0';
  hasKeypad = false;
  /** On its way, or its answer was lost. `before` is its user's record from then. */
  private sent: { userId: string; gold: number; before: UserInfo | null } | null = null;
  #isSending = false;
  readonly #life = new Lifetime();
  readonly #sheet: Pick<PageEntry, 'close' | 'isClosing'>;
  readonly #roomId: string;

  constructor(
    sheet: Pick<PageEntry, 'close' | 'isClosing'>,
    readonly prophesy: ProphesyData,
    readonly option: Option,
    roomId: string,
  ) {
    this.#sheet = sheet;
    this.#roomId = roomId;
    makeAutoObservable(this, { prophesy: false, option: false }, { autoBind: true });
  }

  initState(): void {
    // A prediction may have paid while the room's connection was cut.
    void UserInfoUtil.refreshUser();
    this.#life.add(when(() => this.isHeardOf, this.takeWord));
  }

  dispose(): void {
    this.#life.end();
  }

  get amount(): number {
    return Number(this.text);
  }

  get balance(): number {
    return signedIn.user?.gold ?? 0;
  }

  /** What the stake would win on top of itself. */
  get winnings(): number {
    return payout(getOption(this.prophesy, this.option).odds, this.amount);
  }

  /** The room tells of the stake before its answer does. */
  private get isHeardOf(): boolean {
    const stake = ownStake(this.prophesy);
    return (
      this.sent?.userId === signedIn.id && stake?.answer === this.option && stake.gold === this.sent.gold
    );
  }

  type(text: string): void {
    this.text = text;
  }

  toggleKeypad(): void {
    this.hasKeypad = !this.hasKeypad;
  }

  /** The amount is typed. False when there was no keypad to close. */
  confirm(): boolean {
    const hadKeypad = this.hasKeypad;
    this.hasKeypad = false;
    this.set(Math.min(this.amount, inTens(largestStake(this.prophesy, this.option))));
    return hadKeypad;
  }

  stakeAll(): void {
    this.set(Math.min(largestStake(this.prophesy, this.option), this.balance));
  }

  async doWager(): Promise<void> {
    if (this.#isSending || !UserInfoUtil.isLoginOrGotoLogin()) return;
    this.confirm();
    const { prophesy, option, amount } = this;
    const userId = signedIn.id;
    let { balance } = this;
    if (amount > balance) {
      // A payment may have come since. Where the balance can't be had, the backend decides.
      this.#isSending = true;
      const isKnown = await UserInfoUtil.refreshUser();
      this.#isSending = false;
      // Who has typed another amount by then means that one.
      if (this.#sheet.isClosing || signedIn.id !== userId || this.amount !== amount) return;
      balance = isKnown ? this.balance : amount;
    }
    if (amount < Constant.minWager || amount === 0) {
      ToastUtil.show(`输入钻石数量低于${Constant.minWager}`);
    } else if (this.winnings === 0) {
      ToastUtil.show('赔率过低，赢了也没有收益');
    } else if (amount > balance) {
      this.set(balance);
      if (this.amount > 0) await this.send();
      else ToastUtil.show('钻石余额不足');
    } else if (isCovered(prophesy, option, amount)) {
      await this.send();
    } else {
      ToastUtil.show('输入钻石数量超出范围');
    }
  }

  private set(amount: number): void {
    this.text = String(inTens(amount));
  }

  private async send(): Promise<void> {
    const { prophesy, option, amount } = this;
    const { id: userId, user: before } = signedIn;
    this.#isSending = true;
    this.sent = { userId, gold: amount, before };
    const fields = { prophesyId: prophesy.id, answer: option, gold: amount };
    const stake = await ask.post(ServiceUrl.DO_PROPHESY_WAGER, fields, Wager.fromJson, {
      ifLost: { find: () => this.findStake() },
    });
    this.#isSending = false;
    // The room was sooner.
    if (!this.sent) return;
    if (stake.ok || !stake.isLost) runInAction(() => (this.sent = null));
    if (!stake.ok) {
      ToastUtil.show(stake.message);
      void UserInfoUtil.refreshUser();
      return;
    }
    if (userId === signedIn.id) {
      const data = ProphesyData.create({ id: prophesy.id, wager: [stake.value] });
      HotEventBusUtils.fire(new OnRefreshProphesyEvent(8, stake.value.addTime, data));
      if (stake.isEarlier) void UserInfoUtil.refreshUser();
      else UserInfoUtil.spend(userId, 'gold', amount, before);
    }
    // That one may have been another amount, or for the other option.
    this.finish(stake.isEarlier ? '上次的支持已成功' : undefined);
  }

  private takeWord(): void {
    const { sent } = this;
    if (!sent) return;
    this.sent = null;
    UserInfoUtil.spend(sent.userId, 'gold', sent.gold, sent.before);
    this.finish();
  }

  /** There is one for each prediction at most. */
  private async findStake(): Promise<Answer<Wager | undefined>> {
    const list = await ask.get(ServiceUrl.GET_PROPHESY, { roomId: this.#roomId }, Prophesy.fromJson);
    if (!list.ok) return list;
    const prophesy = list.value.data?.find(({ id }) => id === this.prophesy.id);
    // A list without it says nothing of its stakes.
    return prophesy ? { ok: true, value: prophesy.wager[0] } : { ok: false, message: '' };
  }

  private finish(title = '支持成功！'): void {
    if (this.#sheet.isClosing) return;
    this.#sheet.close();
    FunctionUtil.popDialog2(ProphesySuccessDialog, { title, content: '' });
  }
}

/** Stakes are multiples of ten; what is smaller is left to the backend. */
function inTens(amount: number): number {
  return amount > 10 && Number.isFinite(amount) ? Math.trunc(amount / 10) * 10 : amount;
}
