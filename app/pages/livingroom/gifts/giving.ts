// Gifts on their way to the backend. Each tap is a gift of its own; what its answer doesn't tell, the records do.
import { makeAutoObservable, observable, reaction } from 'mobx';
import { type Answer, ask } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { signedIn } from '../../../http/signed_in';
import type { Currency } from '../../../model/gift';
import { Reward } from '../../../model/reward';
import { Ledger } from '../../../utils/ledger';
import { recentRecords } from '../../../utils/recent_records';
import { UserInfoUtil } from '../../../utils/user_info_util';

interface Given {
  giftId: number;
  /** As the backend gets it. */
  count: string;
  roomId: string;
  cost: number;
  currency: Currency;
}

interface Sent extends Given {
  userId: string;
  /** The balance that the backend tells is without its cost already. */
  isPaid: boolean;
}

const entryOf = ({ id, giftId, giftCount, roomId, createTime }: Reward) => ({
  id,
  mark: kindOf({ giftId, roomId, count: String(giftCount) }),
  time: createTime,
});
const ledger = new Ledger(
  'gifts',
  (since) => recentRecords(since, ServiceUrl.GET_REWARD_LIST, Reward, entryOf, { state: true }),
  // The records promise the room's name, not its id.
  (mark) => mark.replace(/ in .*/, ' in '),
);

class Giving {
  readonly #underWay = observable.set<Sent>([], { deep: false });

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
    reaction(
      () => signedIn.user,
      (user, earlier) => {
        if (user && user.id === earlier?.id) {
          this.notePaid('gold', earlier.gold - user.gold);
          this.notePaid('silver', earlier.silver - user.silver);
        }
      },
    );
  }

  /** What the user has left once all that is on its way has arrived. */
  balance(currency: Currency): number {
    const open = this.own.filter((gift) => gift.currency === currency && !gift.isPaid);
    return Math.max(0, (signedIn.user?.[currency] ?? 0) - open.reduce((sum, { cost }) => sum + cost, 0));
  }

  /** Some of the user's gifts haven't been answered yet. */
  get isUnderWay(): boolean {
    return this.own.length > 0;
  }

  /** One that may have been paid is looked for first, and needs no balance. */
  canPay(gift: Given): boolean {
    return this.balance(gift.currency) >= gift.cost || ledger.isInDoubt(kindOf(gift));
  }

  async give(gift: Given): Promise<Answer<unknown>> {
    const { giftId, count, roomId, cost, currency } = gift;
    const userId = signedIn.id;
    const kind = kindOf(gift);
    const sent: Sent = observable({ ...gift, userId, isPaid: ledger.isInDoubt(kind) });
    this.#underWay.add(sent);
    const answer = await ask.post(
      ServiceUrl.DO_USER_REWARD,
      { giftId: String(giftId), count, roomId },
      () => true,
      { isSeparate: true, ifLost: ledger.payment(kind) },
    );
    this.takeEnd(sent);
    // The next record may not know it yet.
    if (answer.ok && !sent.isPaid) UserInfoUtil.spend(userId, currency, cost);
    else void UserInfoUtil.refreshUser();
    return answer;
  }

  private get own(): Sent[] {
    return [...this.#underWay].filter(({ userId }) => userId === signedIn.id);
  }

  /** The balance has fallen by so much: that was for those that were sent first. */
  private notePaid(currency: Currency, paid: number): void {
    let left = paid;
    for (const gift of this.own) {
      if (gift.currency !== currency || gift.isPaid || gift.cost > left) continue;
      gift.isPaid = true;
      left -= gift.cost;
    }
  }

  private takeEnd(sent: Sent): void {
    this.#underWay.delete(sent);
  }
}

const kindOf = ({ giftId, count, roomId }: Pick<Given, 'giftId' | 'count' | 'roomId'>) =>
  `${Number(count)} × ${giftId} in ${roomId}`;

export const giving = new Giving();
