// Orders for diamonds, from the order to its payment, and what members gave and paid.
import { unixNow } from '../clock';
import { packages, type GiftKind, type Package } from './catalogue';
import type { Member } from './members';
import type { Room } from './rooms';

/** `confirming`: the payer has paid, and the service hasn't heard of it yet. */
type OrderState = 'waiting' | 'confirming' | 'paid' | 'cancelled';

export interface Order {
  tradeNo: string;
  tradeType: string;
  memberId: string;
  package: Package;
  state: OrderState;
  /** 0 until it is paid. */
  paidAt: number;
  createdAt: number;
}

export interface GivenGift {
  id: string;
  memberId: string;
  roomId: string;
  giftId: number;
  name: string;
  count: number;
  gold: number;
  silver: number;
  createdAt: number;
}

/** Silver is taken only for gifts that cost no diamonds. */
export const costOf = ({ gold, silver }: GiftKind, count: number) => ({
  gold: gold * count,
  silver: gold > 0 ? 0 : silver * count,
});

export class Orders {
  readonly orders: Order[] = [];
  readonly gifts: GivenGift[] = [];
  /** How long it takes until the service hears of a payment, in milliseconds. */
  confirmAfter = 0;

  place(member: Member, packageId: number, tradeType: string, now: number): Order | undefined {
    const chosen = packages.find((each) => each.id === packageId);
    if (!chosen) return undefined;
    const order: Order = {
      tradeNo: `${now}${String(this.orders.length + 1).padStart(6, '0')}`,
      tradeType,
      memberId: member.id,
      package: chosen,
      state: 'waiting',
      paidAt: 0,
      createdAt: now,
    };
    this.orders.push(order);
    return order;
  }

  /** The payments of one or several members, oldest first. */
  paidBy(...memberIds: string[]): Order[] {
    return this.orders.filter((order) => order.state === 'paid' && memberIds.includes(order.memberId));
  }

  find(tradeNo: string) {
    return this.orders.find((order) => order.tradeNo === tradeNo);
  }

  /** The payer's decision; an order is decided once. */
  settle(order: Order, state: 'paid' | 'cancelled', payer: Member, now = unixNow()) {
    if (order.state !== 'waiting') return;
    if (state === 'cancelled') {
      order.state = 'cancelled';
      return;
    }
    const confirm = () => {
      order.state = 'paid';
      order.paidAt = now;
      payer.purse.change('gold', order.package.gold, 'recharge', now);
    };
    order.state = 'confirming';
    if (this.confirmAfter > 0) setTimeout(confirm, this.confirmAfter).unref();
    else confirm();
  }

  keepGift(giver: Member, room: Room, kind: GiftKind, count: number, now: number): GivenGift {
    const gift = {
      id: String(600001 + this.gifts.length),
      memberId: giver.id,
      roomId: room.id,
      giftId: kind.id,
      name: kind.name,
      count,
      ...costOf(kind, count),
      createdAt: now,
    };
    this.gifts.push(gift);
    return gift;
  }
}
