// What an agent earns: in all, today, and on each day of a month.
import { makeAutoObservable, reaction } from 'mobx';
import { Lifetime } from '../../eventbus/lifetime';
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { Agent, Profit } from '../../model/agent';
import { readNumber } from '../../model/codec';
import { MyDate } from '../../widget/dialogs/date_picker';
import { ChosenMonth } from '../../widget/dialogs/month_choice';
import { network } from '../../platform/network';
import { Loaded } from '../../utils/loaded';

export class DistributionState {
  readonly month = new ChosenMonth();
  readonly agent = new Loaded(() => ask.get(ServiceUrl.GET_AGENT, {}, Agent.fromJson));
  readonly today = new Loaded(() => ask.get(ServiceUrl.GET_PROFIT, {}, readNumber));
  readonly profits = new Loaded(() =>
    ask.get(ServiceUrl.GET_PROFITS, daysOf(this.month.date), rowsOf(Profit)),
  );
  readonly #life = new Lifetime();

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get todayIncome(): number {
    return this.today.value ?? 0;
  }

  get profitAll(): number {
    const { cashout = 0, income = 0 } = this.agent.value ?? {};
    // Sums of cents aren't exact.
    return Math.round((this.todayIncome + cashout + income) * 100) / 100;
  }

  initState(): void {
    this.#life.add(
      reaction(
        () => this.month.date,
        () => void this.profits.loadAnother(),
      ),
    );
    this.#life.add(signedIn.onChange(this.fillGaps));
    this.#life.add(reaction(() => this.agent.value, this.takeJoining));
    this.#life.add(network.onReturn(this.fillGaps));
    void this.load();
  }

  dispose(): void {
    this.#life.end();
  }

  async load(): Promise<void> {
    await Promise.all([this.agent.load(), this.today.load(), this.profits.load()]);
  }

  /** What couldn't be had without a network or a user; the days have a button of their own for that. */
  private fillGaps(): void {
    void this.agent.retry();
    void this.today.retry();
  }

  private takeJoining(agent: Agent | null): void {
    this.month.firstYear = agent?.addTime ? toDate(agent.addTime).getFullYear() : 0;
  }
}

/** Times of the programme come in seconds or in milliseconds. */
export function toDate(time: number): Date {
  return new Date(String(time).length === 10 ? time * 1000 : time);
}

/** The first and the last day of a month, as the backend writes days: 20210301. */
export function daysOf(month: Date): { startTime: number; endTime: number } {
  const before = month.getFullYear() * 10_000 + (month.getMonth() + 1) * 100;
  return { startTime: before + 1, endTime: before + MyDate.daysInMonth(month) };
}
