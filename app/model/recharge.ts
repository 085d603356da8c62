// Buying gold.
import { int, record, text, truth, type RecordOf } from './codec';

/** A package of gold. `price` is in fen. */
export const Recharge = record('Recharge', {
  id: int,
  name: text,
  price: int,
  hour: int,
  gold: int,
  giveHour: int,
  giveGold: int,
  cover: text,
  recommend: truth,
  state: truth,
  order: int,
  select: truth,
});
export type Recharge = RecordOf<typeof Recharge>;

/** What the payment kit needs to pay an order. */
export const OrderInfo = record('OrderInfo', {
  appId: text,
  mchId: text,
  prepayId: text,
  nonceStr: text,
  timeStamp: text,
  paySign: text,
  tradeNo: text,
});
export type OrderInfo = RecordOf<typeof OrderInfo>;
