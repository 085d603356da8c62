// Gifts on their way to the backend. Each tap is a gift of its own; what its answer doesn't tell, the records do.
import { makeAutoObservable, observable } from 'mobx';
import { type Answer, ask } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { signedIn } from '../../../http/signed_in';
import type { Currency } from '../../../model/gift';
import { Reward } from '../../../model/reward';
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

class Giving {
  readonly #underWay = observable.set<Given & { userId: string }>([], { deep: false });
  /** The records from before the first gift that is counted below, and whose they are. */
  #known: { userId: string; ids: Promise<Answer<string[]>> } | null = null;
  /** Gifts given since then, each of which has a record. */
  #given: Given[] = [];

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  /** What the user has left once all that is on its way has arrived. */
  balance(currency: Currency): number {
    const own = [...this.#underWay].filter(
      (gift) => gift.userId === signedIn.id && gift.currency === currency,
    );
    return Math.max(0, (signedIn.user?.[currency] ?? 0) - own.reduce((sum, { cost }) => sum + cost, 0));
  }

  /** Some of the user's gifts haven't been answered yet. */
  get isUnderWay(): boolean {
    return [...this.#underWay].some(({ userId }) => userId === signedIn.id);
  }

  /** To be called before there is anything to give. */
  prepare(): void {
    const userId = signedIn.id;
    if (!userId || this.isUnderWay) return;
    this.#given = [];
    const ids = gifts().then((records) =>
      records.ok ? { ok: true as const, value: records.value.map(({ id }) => id) } : records,
    );
    this.#known = { userId, ids };
  }

  async give(gift: Given): Promise<Answer<unknown>> {
    const { giftId, count, roomId, cost, currency } = gift;
    const userId = signedIn.id;
    const sent = { ...gift, userId };
    this.#underWay.add(sent);
    const answer = await ask.post(
      ServiceUrl.DO_USER_REWARD,
      { giftId: String(giftId), count, roomId },
      () => true,
      { isSeparate: true, ifLost: { find: () => this.findRecord(gift) } },
    );
    this.takeEnd(sent);
    if (answer.ok) {
      this.#given.push(gift);
      signedIn.spend(userId, currency, cost);
    }
    void UserInfoUtil.refreshUser();
    return answer;
  }

  private takeEnd(sent: Given & { userId: string }): void {
    this.#underWay.delete(sent);
  }

  /** There are more records of such gifts than such gifts that are known to be given. */
  private async findRecord(gift: Given): Promise<Answer<true | undefined>> {
    const known = this.#known?.userId === signedIn.id ? await this.#known.ids : null;
    const records = await gifts();
    if (!records.ok) return records;
    if (!known?.ok) return { ok: false, message: '' };
    const fits = ({ giftId, count, roomId }: Given) =>
      giftId === gift.giftId && Number(count) === Number(gift.count) && roomId === gift.roomId;
    const fresh = records.value.filter(
      ({ id, giftCount, ...record }) =>
        !known.value.includes(id) && fits({ ...gift, ...record, count: String(giftCount) }),
    );
    return { ok: true, value: fresh.length > this.#given.filter(fits).length || undefined };
  }
}

const gifts = () => recentRecords(ServiceUrl.GET_REWARD_LIST, Reward, { state: true });

export const giving = new Giving();
