// The daily tasks and the daily sign-in: what members did today, and what they get for it.
//
// Whatever a task asks for calls `did` where it happens: `world.tasks.did(member, 'comment')`. Rewards for
// following, commenting, giving and sharing wait until they are taken, till midnight; those for watching and
// reading are paid at once.
import { startOfDay, unixNow } from '../clock';
import { Refusal } from '../refusal';
import { signInRewards, taskRules, watchReward, watchSteps } from './catalogue';
import type { Member } from './members';

export type CountedTask = keyof typeof taskRules;

/** The numbers by which clients take rewards, and the notices that tell them of a task done. */
const numbers: Record<CountedTask, { type: number; notice?: number }> = {
  follow: { type: 1, notice: 400 },
  comment: { type: 2, notice: 401 },
  news: { type: 3 },
  gift: { type: 4, notice: 402 },
  shareLive: { type: 5, notice: 403 },
  shareVideo: { type: 6, notice: 404 },
  shareNews: { type: 7, notice: 405 },
};
const countedTasks = Object.keys(numbers) as CountedTask[];
const RUN = 7;

interface Progress {
  day: number;
  done: Record<CountedTask, number>;
  received: Record<CountedTask, number>;
  /** What has counted once today: the same room shared again doesn't. */
  subjects: Set<string>;
  watchTime: number;
  watchSilver: number;
}

const none = () => ({ follow: 0, comment: 0, news: 0, gift: 0, shareLive: 0, shareVideo: 0, shareNews: 0 });

export class Tasks {
  readonly #progress = new Map<string, Progress>();
  /** Hears of each task done that has a notice. */
  tell: (member: Member, notice: number) => void = () => {};

  today(member: Member, now = unixNow()): Progress {
    const day = startOfDay(now);
    const known = this.#progress.get(member.id);
    if (known?.day === day) return known;
    const fresh = {
      day,
      done: none(),
      received: none(),
      subjects: new Set<string>(),
      watchTime: 0,
      watchSilver: 0,
    };
    this.#progress.set(member.id, fresh);
    return fresh;
  }

  /** The member did what a task asks for. With a subject, that one counts once a day. */
  did(member: Member, task: CountedTask, subject = '', now = unixNow()) {
    const today = this.today(member, now);
    const key = `${task} ${subject}`;
    if (today.done[task] >= taskRules[task].total || (subject && today.subjects.has(key))) return;
    today.subjects.add(key);
    today.done[task]++;
    const { notice } = numbers[task];
    if (notice) this.tell(member, notice);
  }

  /** The tasks that have a reward waiting, by their numbers. */
  waiting(member: Member, now = unixNow()): number[] {
    const { done, received } = this.today(member, now);
    return countedTasks.filter((task) => done[task] > received[task]).map((task) => numbers[task].type);
  }

  /** All that waits for a task; the answer is the silver. */
  receive(member: Member, type: number, now = unixNow()): number {
    const task = countedTasks.find((each) => numbers[each].type === type);
    const { done, received } = this.today(member, now);
    if (!task || done[task] <= received[task]) throw new Refusal('没有可领取的奖励');
    const silver = (done[task] - received[task]) * taskRules[task].silver;
    received[task] = done[task];
    member.purse.change('silver', silver, 'task', now, taskRules[task].name);
    return silver;
  }

  canRead(member: Member, now = unixNow()) {
    return this.today(member, now).done.news < taskRules.news.total;
  }

  read(member: Member, now = unixNow()): number {
    if (!this.canRead(member, now)) return 0;
    const today = this.today(member, now);
    this.did(member, 'news', '', now);
    today.received.news = today.done.news;
    member.purse.change('silver', taskRules.news.silver, 'read', now);
    return taskRules.news.silver;
  }

  canWatch(member: Member, now = unixNow()) {
    return this.today(member, now).watchTime < watchSteps[2].time;
  }

  /** Another stretch of video watched; `draw` picks the silver between two amounts. */
  watch(member: Member, draw: (low: number, high: number) => number, now = unixNow()): number {
    if (!this.canWatch(member, now)) return 0;
    const today = this.today(member, now);
    const silver = draw(watchReward.least, watchReward.most);
    today.watchTime += watchReward.every;
    today.watchSilver += silver;
    member.purse.change('silver', silver, 'watch', now);
    return silver;
  }

  /** Days signed in one after the other, up to today or yesterday; a full run starts again the next day. */
  run(member: Member, now = unixNow()): number {
    const today = startOfDay(now);
    if (member.signIn >= today) return member.signInTimes;
    const isUnbroken = member.signIn >= startOfDay(today - 1) && member.signInTimes < RUN;
    return isUnbroken ? member.signInTimes : 0;
  }

  /** Pays what the client names, up to what the day is worth. */
  signIn(member: Member, now = unixNow(), named = { gold: Infinity, silver: Infinity }) {
    if (member.signIn >= startOfDay(now)) throw new Refusal('今天已经签到过了');
    const days = this.run(member, now);
    const due = signInRewards[days];
    member.signInTimes = days + 1;
    member.signIn = now;
    for (const currency of ['gold', 'silver'] as const) {
      const paid = Math.max(0, Math.min(named[currency], due[currency]));
      member.purse.change(currency, paid, 'signIn', now);
    }
  }
}
