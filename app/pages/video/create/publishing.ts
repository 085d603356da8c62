// The videos that are being published, one after the other, whatever page is open. What fails, or is cut off by the
// app's end, stays on this phone until it is tried again or given up.
import { makeAutoObservable, observable, runInAction } from 'mobx';
import { holdAlone } from '../../../platform/hold_alone';
import { saveCopy } from '../../../platform/save_copy';
import { randomId } from '../../../platform/random_id';
import { Queue } from '../../../utils/queue';
import { ToastUtil } from '../../../utils/toast_util';
import { keptJobs } from './kept_jobs';
import { type Files, Publication, PublishJob } from './publish_job';

const BAR_STAYS = 2000;

export class Publishing {
  readonly jobs = observable.array<PublishJob>([], { deep: false });
  /** Those whose bar is shown. */
  readonly barred = observable.array<PublishJob>([], { deep: false });
  /** How many have arrived, for lists that are open meanwhile. */
  arrived = 0;
  readonly #line = new Queue();

  constructor() {
    makeAutoObservable(this, { jobs: false, barred: false }, { autoBind: true });
  }

  /** Of the signed-in user, newest first. */
  get unfinished(): PublishJob[] {
    return this.jobs.filter(({ isOurs }) => isOurs).toReversed();
  }

  /** Nobody else who has signed in meanwhile is told of them. */
  get bars(): PublishJob[] {
    return this.barred.filter(({ isOurs }) => isOurs);
  }

  add(told: Partial<Publication>, sent: Files): void {
    const job = new PublishJob(randomId(), Publication.create(told), sent);
    this.jobs.push(job);
    keptJobs.keep(job);
    this.start(job);
  }

  retry(job: PublishJob): void {
    if (job.progress === 'failed') this.start(job);
  }

  giveUp(job: PublishJob): void {
    this.jobs.remove(job);
    this.barred.remove(job);
    keptJobs.forget(job);
  }

  /** Finds what the app's end has cut off. */
  async restore(): Promise<void> {
    const kept = await keptJobs.readAll().catch(() => []);
    runInAction(() => {
      const news = kept.filter(({ id }) => !this.jobs.some((job) => job.id === id));
      this.jobs.unshift(...news);
    });
  }

  private start(job: PublishJob): void {
    job.progress = 'waiting';
    void this.#line.add(() => this.run(job));
  }

  private async run(job: PublishJob): Promise<void> {
    if (!this.jobs.includes(job)) return;
    if (!job.isEdit && !this.barred.includes(job)) this.barred.push(job);
    const isAlone = await holdAlone(`publish ${job.id}`, () =>
      job.run(
        () => keptJobs.keepTold(job),
        () => this.finish(job),
      ),
    );
    if (!isAlone) job.fail('正在另一个窗口中上传');
    if (!job.isEdit) setTimeout(() => this.endBar(job), BAR_STAYS);
    if (job.isOurs) ToastUtil.show(job.toast);
  }

  private finish(job: PublishJob): void {
    if (!this.jobs.remove(job)) return;
    this.arrived += 1;
    keptJobs.forget(job);
    const { told, files, isOurs } = job;
    if (told.savesCopy && files.clip && isOurs) saveCopy(files.clip, told.title);
  }

  private endBar(job: PublishJob): void {
    // It has been tried again meanwhile.
    if (job.progress === 'waiting' || job.progress === 'running') return;
    this.barred.remove(job);
    if (this.unfinished.includes(job)) ToastUtil.show('视频已保留，可在“我的创作”中重新上传');
  }
}

export const publishing = new Publishing();
