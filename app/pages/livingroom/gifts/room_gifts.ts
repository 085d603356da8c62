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

  async load(): Promise<void> {
    const gifts = await ask.get(ServiceUrl.GET_GIFT_LIST, {}, rowsOf(Gift));
    if (!this.#isOpen()) return;
    if (!gifts.ok) {
      ToastUtil.show(gifts.message);
      return;
    }
    // What has no price isn't for sale; 0 is one.
    const priced = gifts.value.filter((gift) => !leftOut(gift).has('gold') || !leftOut(gift).has('silver'));
    runInAction(() => this.list.splice(0, Infinity, ...priced));
  }

  /** Asks again if they couldn't be had. */
  loadMissing(): void {
    if (this.list.length === 0) void this.load();
  }

  coverOf(giftId: number | null): string {
    return picture(this.list.find(({ id }) => id === giftId)?.cover ?? null);
  }
}
