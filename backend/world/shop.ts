// The shop in which members spend their silver.
import { startOfMonth, unixNow } from '../clock';
import { Refusal } from '../refusal';
import { wares, type Ware } from './catalogue';
import type { Member } from './members';

/**
 * Exchanges silver for wares and keeps one list of exchanges, from which both the stock used up
 * and a member's count for the month are worked out.
 */
export class Shop {
  readonly #exchanges: { ware: Ware; memberId: string; time: number }[] = [];

  sold(ware: Ware) {
    return this.#exchanges.filter((exchange) => exchange.ware === ware).length;
  }

  /** Why the member can't have one more; undefined when only silver decides. */
  objection(ware: Ware, member: Member | null, now = unixNow()) {
    if (this.sold(ware) >= ware.stock) return '商品已兑完';
    const since = startOfMonth(now);
    // Without a member nothing matches, so the count is 0.
    const own = this.#exchanges.filter(
      (exchange) => exchange.ware === ware && exchange.memberId === member?.id && exchange.time >= since,
    );
    return own.length >= ware.limit ? '本月兑换次数已用完' : undefined;
  }

  exchange(id: number, member: Member, now = unixNow()) {
    const ware = wares.find((each) => each.id === id);
    if (!ware) throw new Refusal('商品不存在');
    const problem = this.objection(ware, member, now);
    if (problem) throw new Refusal(problem);
    // Throws when silver is short. It comes before the record, so that a failed exchange uses up
    // neither stock nor the monthly limit.
    member.purse.change('silver', -ware.silver, 'exchange', now, ware.title);
    this.#exchanges.push({ ware, memberId: member.id, time: now });
  }
}
