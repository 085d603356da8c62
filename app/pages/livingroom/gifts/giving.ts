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

/** After so many, their records would soon fill the page that is looked at: some backends give ten at a time. */
const MOST_COUNTED = 5;

class Giving {
  readonly #underWay = observable.set<Given & { userId: string }>([], { deep: false });
  /** What the user's records hold: the ids from one moment, and since then the kind of each gift that was given. */
  #recorded: { userId: string; entries: Promise<Answer<string[]>> } | null = null;
  #counted = 0;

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
    if (signedIn.id && !this.isUnderWay) void this.readRecords();
  }

  async give(gift: Given): Promise<Answer<unknown>> {
    const { giftId, count, roomId, cost, currency } = gift;
    const userId = signedIn.id;
    const sent = { ...gift, userId };
    this.#underWay.add(sent);
    const recorded = await (this.#recorded?.userId === userId ? this.#recorded.entries : this.readRecords());
    if (signedIn.id !== userId) {
      this.takeEnd(sent);
      return { ok: false, message: '' };
    }
    const answer = await ask.post(
      ServiceUrl.DO_USER_REWARD,
      { giftId: String(giftId), count, roomId },
      () => true,
      {
        isSeparate: true,
        // Without the records from before, nobody can tell.
        ifLost: recorded.ok
          ? { before: async () => recorded, find: (before) => findRecord(gift, before) }
          : 'tell',
      },
    );
    this.takeEnd(sent);
    if (answer.ok) {
      // An earlier one may be among the ids.
      if (recorded.ok && !answer.isEarlier) recorded.value.push(kindOf(gift));
      this.#counted += 1;
      if (answer.isEarlier || this.#counted > MOST_COUNTED) this.prepare();
      signedIn.spend(userId, currency, cost);
    }
    void UserInfoUtil.refreshUser();
    return answer;
  }

  private takeEnd(sent: Given & { userId: string }): void {
    this.#underWay.delete(sent);
  }

  private async readRecords(): Promise<Answer<string[]>> {
    const entries = gifts().then((records) =>
      records.ok ? { ok: true as const, value: records.value.map(({ id }) => id) } : records,
    );
    const latest = { userId: signedIn.id, entries };
    this.#recorded = latest;
    this.#counted = 0;
    const answer = await entries;
    // The next gift asks again.
    if (!answer.ok && this.#recorded === latest) this.#recorded = null;
    return answer;
  }
}

const gifts = () => recentRecords(ServiceUrl.GET_REWARD_LIST, Reward, { state: true });

const kindOf = ({ giftId, count, roomId }: Pick<Given, 'giftId' | 'count' | 'roomId'>) =>
  `${Number(count)} × ${giftId} in ${roomId}`;

/** There are more new records of such gifts than such gifts that are known to be given. */
async function findRecord(gift: Given, before: string[]): Promise<Answer<true | undefined>> {
  const records = await gifts();
  if (!records.ok) return records;
  const kind = kindOf(gift);
  const fresh = records.value.filter(
    ({ id, giftId, giftCount, roomId }) =>
      !before.includes(id) && kindOf({ giftId, roomId, count: String(giftCount) }) === kind,
  );
  return { ok: true, value: fresh.length > before.filter((entry) => entry === kind).length || undefined };
}

export const giving = new Giving();
