// The daily tasks and the daily sign-in of the signed-in user.
import { makeAutoObservable, reaction, runInAction } from 'mobx';
import { Constant } from '../../constant/constant';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { OnSwitchHomeTabEvent } from '../../eventbus/events';
import { Lifetime } from '../../eventbus/lifetime';
import { type Answer, ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { always, int, readSettings, record, type RecordOf } from '../../model/codec';
import { DailySilver, DailyTask, DailyTaskType } from '../../model/daily_task';
import type { Reader } from '../../platform/host';
import { network } from '../../platform/network';
import { CustomRoute, FunctionUtil, type PageEntry, pageStack } from '../../routers/page_stack';
import { Loaded } from '../../utils/loaded';
import { today } from '../../utils/passing_time';
import { ToastUtil } from '../../utils/toast_util';
import { UserInfoUtil } from '../../utils/user_info_util';
import { AnchorListPage } from '../home/pages';
import { ProphesySuccessDialog } from '../livingroom/pages';
import { type TaskKind, tasks } from './task_kinds';
import { type TaskRow, taskRows } from './task_rows';

const Received = record('Received', { silver: always(int) });
type Received = RecordOf<typeof Received>;
const days = ['day1', 'day2', 'day3', 'day4', 'day5', 'day6', 'day7'] as const;

export class MyTaskPageState {
  readonly progress = new Loaded(() => ask.get(ServiceUrl.GET_DAILY_TASK, {}, DailyTask.fromJson));
  readonly rules = dictionary('mrrw', DailyTaskType);
  readonly rewards = dictionary('qrqd', DailySilver);
  isSigningIn = false;
  /** When the day began on which the user has signed in here: the progress may not know it yet. */
  private signedInOn = 0;
  /** The tasks whose rewards are on their way. */
  readonly receiving = new Set<TaskKind>();
  /** Tells of the latest reward. */
  #notice: PageEntry | undefined;
  readonly #page: PageEntry;
  readonly #life = new Lifetime();

  constructor(page: PageEntry) {
    this.#page = page;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get rows(): TaskRow[] {
    return taskRows(this.rules.value, this.progress.value);
  }

  /** The silver for each day of a run; null while it isn't known. */
  get dayRewards(): (number | null)[] {
    return days.map((day) => this.rewards.value?.[day]?.silver ?? null);
  }

  /** Undecided (null) until the progress is known, and the reward that the request names. */
  get canSignIn(): boolean | null {
    const { value: progress } = this.progress;
    if (!progress) return null;
    if (this.isAhead || progress.signIn >= today.startInChina) return false;
    return this.rewards.value ? true : null;
  }

  /** How many days of the run are done. */
  get daysDone(): number {
    return (this.progress.value?.signInTimes ?? 0) + Number(this.isAhead);
  }

  /** Today's sign-in is missing in the progress. */
  private get isAhead(): boolean {
    return this.signedInOn === today.startInChina && (this.progress.value?.signIn ?? 0) < today.startInChina;
  }

  initState(): void {
    this.reload();
    this.#life.add(reaction(() => today.startInChina, this.reload));
    this.#life.add(signedIn.onChange(this.reload));
    this.#life.add(network.onReturn(() => void this.rewards.retry()));
  }

  dispose(): void {
    this.#life.end();
    void UserInfoUtil.refreshUser();
  }

  reload(): void {
    void this.progress.load();
    if (!this.rules.value) void this.rules.load();
    if (!this.rewards.value) void this.rewards.load();
  }

  async doSignIn(): Promise<void> {
    void this.rewards.retry();
    if (!this.canSignIn || this.isSigningIn) return;
    this.isSigningIn = true;
    const day = today.startInChina;
    const reward = this.rewards.value?.[days[this.daysDone]];
    const done = await ask.post(
      ServiceUrl.DO_DAILY_TASK_SIGN_IN,
      reward ? { gold: reward.gold, silver: reward.silver } : {},
      () => true,
      { ifLost: { find: () => this.findOut((now) => now.signIn >= day) } },
    );
    runInAction(() => {
      this.isSigningIn = false;
      if (done.ok) this.signedInOn = day;
    });
    void this.progress.load();
    void UserInfoUtil.refreshUser();
    UserInfoUtil.awaitBooking();
    if (!done.ok && !this.#page.isClosing) ToastUtil.show(done.message);
  }

  async doReceiver({ kind, type }: TaskRow): Promise<void> {
    if (this.receiving.has(kind)) return;
    this.receiving.add(kind);
    const isTaken = (now: DailyTask) =>
      taskRows(this.rules.value, now).every((row) => row.kind !== kind || row.state !== 'waiting');
    const received = await ask.post(ServiceUrl.DO_DAILY_TASK_RECEIVE, { type }, Received.fromJson, {
      ifLost: { find: () => this.findOut((now) => isTaken(now) && Received.create()) },
    });
    if (!this.#page.isClosing) this.tell(received);
    void UserInfoUtil.refreshUser();
    UserInfoUtil.awaitBooking();
    const reload = this.progress.load();
    // Until then, its row still offers the reward.
    if (received.ok) await reload;
    runInAction(() => this.receiving.delete(kind));
  }

  private tell(received: Answer<Received>): void {
    if (!received.ok) return ToastUtil.show(received.message);
    // How much it was, only the answer tells.
    const { silver } = received.value;
    const content = silver > 0 ? `${Constant.check_str1} +${silver}` : '';
    this.#notice?.close();
    this.#notice = FunctionUtil.popDialog2(ProphesySuccessDialog, { title: '领取成功', content });
  }

  /** After a lost answer: what today's progress says has been done. */
  private async findOut<T>(read: (now: DailyTask) => T | false): Promise<Answer<T | undefined>> {
    const now = await ask.get(ServiceUrl.GET_DAILY_TASK, {}, DailyTask.fromJson);
    return now.ok ? { ok: true, value: read(now.value) || undefined } : now;
  }

  /** Goes to where the task is done. */
  goTo(kind: TaskKind): void {
    const tab = tasks.find((task) => task.kind === kind)?.tab ?? null;
    if (tab === null) pageStack.replace(this.#page, CustomRoute(AnchorListPage, {}));
    else {
      HotEventBusUtils.fire(new OnSwitchHomeTabEvent(tab));
      pageStack.popToMain();
    }
  }
}

/** An entry of the dictionary that holds settings. */
function dictionary<T>(key: string, { fromJson }: Reader<T>): Loaded<T> {
  return new Loaded(() => ask.get(ServiceUrl.GET_DICT, { key }, (json) => fromJson(readSettings(json))));
}
