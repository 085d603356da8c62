// Gifts that viewers can send.
import { always, int, record, text, truth, type RecordOf } from './codec';

/** An entry of the gift panel. */
export const Gift = record('Gift', {
  id: always(int),
  name: always(text),
  gold: always(int),
  discount: always(int),
  exp: always(int),
  effectId: always(int),
  cover: always(text),
  hot: always(truth),
  state: always(truth),
  order: always(int),
  select: always(truth),
  silver: always(int),
});
export type Gift = RecordOf<typeof Gift>;

/** What a gift is paid with. */
export type Currency = 'gold' | 'silver';

export function priceOf({ gold, silver }: Gift): { amount: number; currency: Currency } {
  return gold ? { amount: gold, currency: 'gold' } : { amount: silver, currency: 'silver' };
}

/** The address of its picture, for `picture` and `NetImage`. */
export const giftPicture = (id?: number | null) => `images/gift/${id}.png`;
