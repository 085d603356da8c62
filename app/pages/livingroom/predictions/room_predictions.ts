// A room's predictions: loaded once, then kept current by the room's chat and the viewer's own stakes.
import { makeAutoObservable, observable, runInAction, when } from 'mobx';
import { ask } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { Prophesy, type ProphesyData, type Wager } from '../../../model/prophesy';
import { FunctionUtil } from '../../../routers/page_stack';
import { ProphesyResultDialog } from '../pages';
import { Lifetime } from '../../../eventbus/lifetime';
import { ToastUtil } from '../../../utils/toast_util';
import { signedIn } from '../../../http/signed_in';
import type { PredictionNews } from '../chat/room_protocol';
import { network } from '../../../platform/network';
import { UserInfoUtil } from '../../../utils/user_info_util';
import { paidOut } from './prophesy_arithmetic';

const BANNER_SHOWN_FOR = 5000;

export class RoomPredictions {
  /** Newest first. */
  readonly data = observable.array<ProphesyData>();
  /** The one that has just opened, for a moment. */
  bannerProphesy: ProphesyData | null = null;
  /** Server time minus the phone's, in seconds. */
  private offset = 0;
  private clock = seconds();
  readonly #life = new Lifetime();
  #endBanner = () => {};
  /** What happened while a list was on its way, which it may not know yet. */
  #meanwhile: PredictionNews[] | null = null;
  #loads = 0;
  /** The list couldn't be had. */
  #isBehind = false;
  /** Predictions whose result the viewer was told; the room may say it again. */
  readonly #told = new Set<string>();
  /** Nothing that the viewer does would be interrupted. */
  readonly #isFree: () => boolean;

  constructor(
    readonly roomId: string,
    isFree = () => true,
  ) {
    this.#isFree = isFree;
    makeAutoObservable(this, { data: false, roomId: false }, { autoBind: true });
  }

  /** The server's time in unix seconds; moves on every second. */
  get now(): number {
    return this.clock + this.offset;
  }

  open(): void {
    this.#life.every(1000, this.tick);
    this.#life.add(network.onReturn(() => this.#isBehind && void this.getProphesy()));
  }

  close(): void {
    this.#loads += 1;
    this.#life.end();
  }

  async getProphesy(): Promise<void> {
    const load = ++this.#loads;
    this.#meanwhile ??= [];
    const answer = await ask.get(ServiceUrl.GET_PROPHESY, { roomId: this.roomId }, Prophesy.fromJson);
    if (load !== this.#loads) return;
    runInAction(() => {
      const missed = this.#meanwhile ?? [];
      this.#meanwhile = null;
      const wasBehind = this.#isBehind;
      this.#isBehind = !answer.ok;
      if (!answer.ok) {
        if (!wasBehind) ToastUtil.show(answer.message);
        return;
      }
      this.data.replace((answer.value.data ?? []).map(this.renew));
      this.setTime(answer.value.now);
      for (const news of missed) this.apply(news);
    });
  }

  take(news: PredictionNews): void {
    this.setTime(news.time);
    // Asking comes first, as it begins `#meanwhile`, which keeps this news, too: the list may be from just before it.
    if (news.kind === 'opened' && signedIn.id === this.roomId) void this.getProphesy();
    if (news.kind === 'staked' && news.userId && news.userId === signedIn.id) void this.getProphesy();
    this.#meanwhile?.push(news);
    this.apply(news);
    if (news.kind === 'opened') this.showBanner(news.prophesy);
  }

  /** The viewer's own stake, as soon as it is placed. The server's word of it may come before or after. */
  addStake(prophesyId: string, stake: Wager): void {
    const prophesy = this.find(prophesyId);
    if (!prophesy || prophesy.wager?.some(({ id }) => id === stake.id)) return;
    prophesy.wager = [...prophesy.wager, stake];
  }

  /** They were another user's. */
  forgetStakes(): void {
    for (const prophesy of this.data) prophesy.wager = [];
  }

  hideBanner(): void {
    this.#endBanner();
    this.bannerProphesy = null;
  }

  private find(id: string | null): ProphesyData | undefined {
    return this.data.find((prophesy) => prophesy.id === id);
  }

  /** The same record stays: a sheet may be open on it. So does a stake, which a list from right after it may not know. */
  private renew(prophesy: ProphesyData): ProphesyData {
    const known = this.find(prophesy.id);
    if (!known) return prophesy;
    const wager = prophesy.wager.length > 0 ? prophesy.wager : known.wager;
    return Object.assign(known, prophesy, { wager });
  }

  /** Not over what the viewer has opened meanwhile, nor to who has signed in meanwhile. */
  private tellResult(prophesy: ProphesyData): void {
    const userId = signedIn.id;
    this.#told.add(prophesy.id);
    const tell = () => {
      if (signedIn.id === userId) FunctionUtil.popDialog2(ProphesyResultDialog, { prophesy });
    };
    this.#life.add(when(this.#isFree, tell));
  }

  private apply(news: PredictionNews): void {
    if (news.kind === 'opened') {
      if (!this.find(news.prophesy.id)) this.data.unshift(news.prophesy);
      return;
    }
    const prophesy = this.find(news.prophesyId);
    if (!prophesy) return;
    if (news.kind === 'staked') Object.assign(prophesy, { wager1: news.wager1, wager2: news.wager2 });
    if (news.kind === 'decided') {
      Object.assign(prophesy, { answer: news.answer, answerTime: 1 });
      if (prophesy.wager?.length) this.settle(prophesy);
    }
    if (news.kind === 'closed') prophesy.endTime = 0;
  }

  /** What was won is in the user's account now, or soon. */
  private settle(prophesy: ProphesyData): void {
    void UserInfoUtil.refreshUser();
    UserInfoUtil.awaitBooking(paidOut(prophesy));
    if (!this.#told.has(prophesy.id)) this.tellResult(prophesy);
  }

  private showBanner(prophesy: ProphesyData): void {
    this.#endBanner();
    this.bannerProphesy = prophesy;
    this.#endBanner = this.#life.after(BANNER_SHOWN_FOR, this.hideBanner);
  }

  /** Unless it was left out. */
  private setTime(now: number | null): void {
    if (!now) return;
    this.clock = seconds();
    this.offset = now - this.clock;
  }

  private tick(): void {
    const before = this.clock;
    this.clock = seconds();
    // The phone's clock was set back, and `offset` is wrong now.
    if (this.clock < before) void this.getProphesy();
  }
}

function seconds(): number {
  return Math.floor(Date.now() / 1000);
}
