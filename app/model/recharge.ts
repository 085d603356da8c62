// Buying gold.
import { always, int, record, required, text, truth, type RecordOf } from './codec';

/** A package of gold. `price` is in fen; what has none isn't for sale. */
export const Recharge = record('Recharge', {
  id: always(int),
  name: always(text),
  price: required(always(int)),
  hour: always(int),
  gold: always(int),
  giveHour: always(int),
  giveGold: always(int),
  cover: always(text),
  recommend: always(truth),
  state: always(truth),
  order: always(int),
  select: always(truth),
});
export type Recharge = RecordOf<typeof Recharge>;

/** What the payment kit needs to pay an order. */
export const OrderInfo = record('OrderInfo', {
  appId: always(text),
  mchId: always(text),
  prepayId: always(text),
  nonceStr: always(text),
  timeStamp: always(text),
  paySign: always(text),
  tradeNo: always(text),
});
export type OrderInfo = RecordOf<typeof OrderInfo>;
