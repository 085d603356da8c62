// Silver for reading articles and watching short videos: time counts while somebody really reads or watches, and
// brings a reward at its end.
//
//   const reward = new SilverReward(WATCHING, () => player.isPlaying);
//   reward.initState() … dispose();   <SilverRing reward={reward} />
//
// Both count in `Constant.getSilverSecond`, of which whoever counts takes possession, and never ask at the same time.
import { makeAutoObservable, observable, runInAction } from 'mobx';
import { Constant } from '../../constant/constant';
import { Lifetime } from '../../eventbus/lifetime';
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { int, record, truth } from '../../model/codec';
import { isAppHidden } from '../../platform/app_visibility';
import { network } from '../../platform/network';
import { ToastUtil } from '../../utils/toast_util';
import { UserInfoUtil } from '../../utils/user_info_util';

interface Task {
  /** Seconds that bring a reward. */
  goal: number;
  statusUrl: string;
  rewardUrl: string;
}

export const READING: Task = {
  goal: 10,
  statusUrl: ServiceUrl.GET_DAILY_TASK_WATCH_NEWS_STATUS,
  rewardUrl: ServiceUrl.GET_DAILY_TASK_WATCH_NEWS,
};
export const WATCHING: Task = {
  goal: 20,
  statusUrl: ServiceUrl.GET_DAILY_TASK_WATCH_VIDEO_STATUS,
  rewardUrl: ServiceUrl.GET_DAILY_TASK_WATCH_VIDEO,
};

/** `status` tells whether there is more to earn today. */
const Won = record('Won', { silver: int, status: truth });

const TICK = 100;
const SHOWN_FOR = 3000;

/** Who counts; others begin anew. */
const counting = observable.box<symbol | null>(null);

export class SilverReward {
  /** There is something to earn, for who is signed in. */
  isOpen = false;
  /** Silver of a reward that has just come. */
  won = 0;
  /** A reward is asked for, or has just come. */
  #isPausing = false;
  #endPause = () => {};
  /** Nobody knows yet whether there is something to earn. */
  #isUnsure = false;
  readonly #id = Symbol('reward');
  readonly #life = new Lifetime();
  readonly #task: Task;
  readonly #mayCount: (seconds: number) => boolean;

  /** `mayCount` tells whether somebody reads or watches right now; it gets the seconds that count already. */
  constructor(task: Task, mayCount: (seconds: number) => boolean) {
    this.#task = task;
    this.#mayCount = mayCount;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  /** How far it is to the next reward, from 0 to 1. */
  get progress(): number {
    return Math.min(1, this.seconds / this.#task.goal);
  }

  private get seconds(): number {
    return counting.get() === this.#id ? Constant.getSilverSecond : 0;
  }

  initState(): void {
    this.#life.add(signedIn.onChange(this.begin));
    this.#life.add(network.onReturn(() => this.#isUnsure && this.begin()));
    this.#life.every(TICK, this.tick);
    this.begin();
  }

  dispose(): void {
    this.#life.end();
    if (counting.get() === this.#id) counting.set(null);
  }

  private begin(): void {
    this.#endPause();
    this.isOpen = this.#isPausing = false;
    this.won = 0;
    if (counting.get() === this.#id) Constant.getSilverSecond = 0;
    void this.askStatus();
  }

  private async askStatus(): Promise<void> {
    const { id } = signedIn;
    if (!id) return;
    this.#isUnsure = true;
    const status = await ask.get(this.#task.statusUrl, {}, (answer) => answer === '1');
    // The network may have returned meanwhile, and a second question been answered first.
    if (id !== signedIn.id || !this.#isUnsure) return;
    this.#isUnsure = !status.ok;
    if (status.ok) runInAction(() => (this.isOpen = status.value));
    // Otherwise it is asked again as soon as that may help.
    else if ((status.status ?? 500) < 500) ToastUtil.show(status.message);
  }

  private tick(): void {
    if (!this.isOpen || this.#isPausing || isAppHidden() || !this.#mayCount(this.seconds)) return;
    if (counting.get() !== this.#id) {
      counting.set(this.#id);
      Constant.getSilverSecond = 0;
    }
    if (Constant.getSilverSecond < this.#task.goal) Constant.getSilverSecond += TICK / 1000;
    if (Constant.getSilverSecond >= this.#task.goal && !Constant.silverHttp) void this.getSilver();
  }

  private async getSilver(): Promise<void> {
    const { id } = signedIn;
    this.#isPausing = Constant.silverHttp = true;
    const reward = await ask.post(this.#task.rewardUrl, {}, Won.fromJson, { isQuiet: true });
    runInAction(() => {
      Constant.silverHttp = false;
      if (reward.ok) void UserInfoUtil.refreshUser();
      if (id !== signedIn.id) return;
      if (reward.ok) this.show(reward.value.silver ?? 0, reward.value.status === true);
      // It may have come all the same: the backend knows whether there is one left.
      else this.begin();
    });
    if (!reward.ok && !reward.isLost && id === signedIn.id) ToastUtil.show(reward.message);
  }

  private show(silver: number, isMoreToCome: boolean): void {
    this.won = silver;
    this.#endPause = this.#life.after(SHOWN_FOR, () => this.goOn(isMoreToCome));
  }

  private goOn(isMoreToCome: boolean): void {
    this.#isPausing = false;
    this.won = 0;
    this.isOpen = isMoreToCome;
    if (counting.get() === this.#id) Constant.getSilverSecond = 0;
  }
}
