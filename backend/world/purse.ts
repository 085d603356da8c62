// What a member owns. Balances change in one place, which writes down why: they are the sum of these records.
import { Refusal } from '../refusal';

type Currency = 'gold' | 'silver';

/** Why balances change; `type` names the reason in the records that clients read. */
export const reasons = {
  opening: { type: 1, title: '往期结余' },
  welcome: { type: 2, title: '新人礼包' },
  signIn: { type: 3, title: '每日签到' },
  task: { type: 4, title: '任务奖励' },
  watch: { type: 5, title: '观看视频' },
  read: { type: 6, title: '阅读资讯' },
  gift: { type: 7, title: '打赏主播' },
  exchange: { type: 8, title: '福利兑换' },
  recharge: { type: 9, title: '充值钻石' },
  stake: { type: 10, title: '参与预言' },
  payout: { type: 11, title: '预言获胜' },
  refund: { type: 12, title: '预言流局退回' },
  correction: { type: 13, title: '客服调整' },
};
type Reason = keyof typeof reasons;

interface Change {
  currency: Currency;
  old: number;
  delta: number;
  reason: Reason;
  /** What exactly, where the reason alone says too little. */
  about: string;
  time: number;
}

export class Purse {
  /** Oldest first. */
  readonly changes: Change[] = [];
  readonly #owned = { gold: 0, silver: 0 };

  get gold() {
    return this.#owned.gold;
  }
  get silver() {
    return this.#owned.silver;
  }

  /** Refuses to take more than there is. */
  change(currency: Currency, delta: number, reason: Reason, time: number, about = '') {
    const old = this.#owned[currency];
    if (old + delta < 0) throw new Refusal(currency === 'gold' ? '钻石余额不足' : '积分不足');
    if (delta === 0) return;
    this.#owned[currency] = old + delta;
    this.changes.push({ currency, old, delta, reason, about, time });
  }

  /** Brings a balance to an amount, for tests and developers. */
  correct(currency: Currency, amount: number, time: number) {
    this.change(currency, amount - this.#owned[currency], 'correction', time);
  }
}

/** For those whose past nobody asks for. */
export function purseWith(gold: number, silver: number, now: number): Purse {
  const purse = new Purse();
  purse.change('gold', gold, 'opening', now);
  purse.change('silver', silver, 'opening', now);
  return purse;
}
