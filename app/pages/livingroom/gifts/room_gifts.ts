// The gifts that can be given in a room, for its panels and its chat lines.
import { observable, runInAction } from 'mobx';
import { ask, rowsOf } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { leftOut } from '../../../model/codec';
import { Gift } from '../../../model/gift';
import { picture } from '../../../utils/pictures';
import { ToastUtil } from '../../../utils/toast_util';

export class RoomGifts {
  /** The array stays the same: a gift panel may be open before its gifts are there. */
  readonly list: Gift[] = observable.array();
  readonly #isOpen: () => boolean;

  /** Whoever has left the room hears no more of it. */
  constructor(isOpen: () => boolean) {
    this.#isOpen = isOpen;
  }

  /** Again for whoever is about to give one: prices change. */
  async load(): Promise<void> {
    const gifts = await ask.get(ServiceUrl.GET_GIFT_LIST, {}, rowsOf(Gift));
    if (!this.#isOpen()) return;
    if (!gifts.ok) {
      if (this.list.length === 0) ToastUtil.show(gifts.message);
      return;
    }
    // What has no price isn't for sale; 0 is one.
    const priced = gifts.value.filter((gift) => !leftOut(gift).has('gold') || !leftOut(gift).has('silver'));
    const newer = new Map(priced.map((gift) => [gift.id, gift]));
    runInAction(() => {
      // In an open room only what they cost changes: none takes the place of one that is about to be given.
      for (const gift of this.list) Object.assign(gift, newer.get(gift.id));
      if (this.list.length === 0) this.list.push(...priced);
    });
  }

  coverOf(giftId: number | null): string {
    return picture(this.list.find(({ id }) => id === giftId)?.cover ?? null);
  }
}
