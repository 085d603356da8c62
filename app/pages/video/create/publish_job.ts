// One video on its way to the backend: cover, clip, and what is told about them. It carries all that it needs, so that
// neither another form nor another video changes it.
import { makeAutoObservable, runInAction } from 'mobx';
import { ask, rowsOf } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { signedIn } from '../../../http/signed_in';
import { PictureKind, uploadPicture } from '../../../http/upload_picture';
import { always, int, record, text, truth, type RecordOf } from '../../../model/codec';
import type { Answer } from '../../../platform/transport';

/** The host makes an MP4 of it and hands that on. */
const UPLOAD_CLIP = '/clip/upload';

/** What a job is, as it is also kept for the app's next start. */
export const Publication = record('Publication', {
  userId: always(text),
  title: always(text),
  type: always(int),
  classifyId: always(int),
  attribute: always(int),
  /** A published video that is changed; empty for a new one. */
  editedId: always(text),
  /** Where the backend has them; empty until it has. */
  video: always(text),
  videoCover: always(text),
  savesCopy: always(truth),
});
export type Publication = RecordOf<typeof Publication>;

/** Of a video that the backend has: the rest may be of any form. */
const Published = record('Published', { title: text, video: text, videoCover: text });

export interface Files {
  clip?: Blob | null;
  /** Left out: the one that the backend has. */
  cover?: Blob | null;
}

const NOT_OURS = { ok: false, message: '' } as const;

type Progress = 'waiting' | 'running' | 'done' | 'failed';

export class PublishJob {
  /** Those from before the app's start wait for the user. */
  progress: Progress = 'failed';
  failure = '';
  /** Nobody has refused it. */
  private isLost = false;
  /** Bytes of the clip. */
  sent = 0;
  total = 100;
  readonly id: string;
  readonly files: Files;
  readonly told: Publication;

  constructor(id: string, told: Publication, files: Files) {
    this.id = id;
    this.told = told;
    this.files = files;
    makeAutoObservable(this, { id: false, files: false }, { autoBind: true });
  }

  get isEdit(): boolean {
    return this.told.editedId !== '';
  }

  /** Nobody else publishes it, or is told of it. */
  get isOurs(): boolean {
    return signedIn.id === this.told.userId;
  }

  get isDone(): boolean {
    return this.progress === 'done';
  }

  /** What its bar says. */
  get news(): { text: string; icon: string } {
    if (this.progress === 'done')
      return { text: '上传成功！审核通过后将在视频列表显示~', icon: 'icon_complete' };
    if (this.progress !== 'failed') return { text: '视频上传中...', icon: 'icon_waiting' };
    // Once the clip has arrived, a lost answer has words of its own.
    const isCutOff = this.isLost && !this.told.video;
    const reason = isCutOff ? '' : this.failure;
    return { text: reason || '上传失败！请检查网络是否正常', icon: 'icon_fail' };
  }

  /** What its user is told wherever the bar can't be seen. */
  get toast(): string {
    const { clip, cover } = this.files;
    const { video, videoCover } = this.told;
    const isUploaded = (!clip || video !== '') && (!cover || videoCover !== '');
    if (!isUploaded) return this.failure;
    if (!this.isEdit) return '';
    return this.isDone ? '编辑成功' : '编辑失败';
  }

  fail(why: string, isLost = false): void {
    this.progress = 'failed';
    this.failure = why;
    this.isLost = isLost;
  }

  /**
   * Goes on where it stopped. `keep` is called after every step, `onDone` once the backend has it: that may be later,
   * when its user has gone and the answer is nobody's.
   */
  async run(keep: () => void, onDone = () => {}): Promise<void> {
    this.progress = 'running';
    this.failure = '';
    const finish = () => {
      runInAction(() => (this.progress = 'done'));
      onDone();
    };
    const answer = await this.goThrough(keep, finish);
    if (answer.ok) finish();
    else if (!this.isDone) this.fail(answer.message, answer.isLost);
  }

  private async goThrough(keep: () => void, finish: () => void): Promise<Answer<unknown>> {
    const steps = [this.sendCover, this.sendClip, () => this.tell(finish)];
    let answer: Answer<unknown> = { ok: true, value: null };
    for (const step of steps) {
      // Whoever else has signed in meanwhile must not publish it.
      if (!this.isOurs) return NOT_OURS;
      answer = await step();
      if (!answer.ok) break;
      if (!this.isDone) keep();
    }
    return answer;
  }

  private async sendCover(): Promise<Answer<unknown>> {
    const { cover } = this.files;
    if (!cover || this.told.videoCover) return { ok: true, value: null };
    const answer = await uploadPicture(cover, PictureKind.VIDEO_COVER);
    if (answer.ok) runInAction(() => (this.told.videoCover = answer.value));
    return answer;
  }

  private async sendClip(): Promise<Answer<unknown>> {
    const { clip } = this.files;
    if (!clip || this.told.video) return { ok: true, value: null };
    const answer = await ask.upload(UPLOAD_CLIP, clip, readPath, this.count);
    if (answer.ok) runInAction(() => (this.told.video = answer.value));
    return answer;
  }

  private count(sent: number, total: number): void {
    this.sent = sent;
    this.total = total || this.total;
  }

  private async tell(onDone: () => void): Promise<Answer<unknown>> {
    const { title, type, classifyId, attribute, videoCover, video, editedId } = this.told;
    const story = { title, type, classifyId, attribute, videoCover, video };
    if (editedId) {
      const changes = { ...story, id: editedId };
      return ask.put(ServiceUrl.ADD_STORY, changes, String, { isQuiet: true, onDone });
    }
    // It may have been told before the app's end.
    const known = await this.findStory();
    if (!known.ok || known.value) return known;
    if (!this.isOurs) return NOT_OURS;
    return ask.post(ServiceUrl.ADD_STORY, story, () => true as const, {
      ifLost: { find: this.findStory },
      isQuiet: true,
      onDone,
    });
  }

  private async findStory(): Promise<Answer<true | undefined>> {
    const { type, userId, title, video, videoCover } = this.told;
    const own = await ask.get(ServiceUrl.GET_STORY_LIST, { type, userId, state: 'all' }, rowsOf(Published));
    // A backend that converts clips may give them other names. Some clips have no cover.
    const isThis = (story: RecordOf<typeof Published>) =>
      story.video === video ||
      (videoCover !== '' && story.title === title && story.videoCover?.includes(videoCover));
    return own.ok ? { ok: true, value: own.value.some(isThis) || undefined } : own;
  }
}

function readPath(json: unknown): string {
  if (typeof json === 'object' && json && 'path' in json && typeof json.path === 'string') return json.path;
  throw new TypeError('no path');
}
