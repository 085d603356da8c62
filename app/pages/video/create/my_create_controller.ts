// Records a clip, or takes one that the phone has, and hands it to the publish form.
import { makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import { Constant } from '../../../constant/constant';
import { Lifetime } from '../../../eventbus/lifetime';
import { hasExtension } from '../../../model/config';
import { isAppHidden } from '../../../platform/app_visibility';
import type { Camera } from '../../../platform/camera';
import { type Clip, ClipRecorder } from '../../../platform/clip_recorder';
import { videoLength } from '../../../platform/media';
import { pickVideo } from '../../../platform/picture_picker';
import type { Answer } from '../../../platform/transport';
import { CustomRoute, type PageEntry, pageStack } from '../../../routers/page_stack';
import { whileLoading } from '../../../routers/waiting';
import { ToastUtil } from '../../../utils/toast_util';
import { MyCreateEditPage } from '../pages';
import { videoConfig } from '../video_settings';
import { cutCover } from './clips';
import { showProcessing } from './processing_dialog';

/** The camera is idle; it records; or a take plays again and again. */
type RecordType = 'ready' | 'start' | 'end';
export type SelectVideo = 'pick' | 'record';

const SECOND = 1000;
const COUNT_FROM = 3;
/** A tap so soon after the one that began a recording is its second half. */
const DOUBLE_TAP = 400;

export class MyCreateController {
  recordType: RecordType = 'ready';
  /** Whole seconds recorded. */
  recordCount = 0;
  /** What the countdown shows; 0 while there is none. */
  countdown = 0;
  take: Clip | null = null;
  readonly camera: Camera;
  readonly #page: Pick<PageEntry, 'isHidden' | 'loss'>;
  readonly #recorder: Pick<ClipRecorder, 'start' | 'stop'>;
  readonly #life = new Lifetime();
  #endTicks = () => {};
  #stopping: Promise<void> | null = null;
  #startedAt = 0;
  #isOver = false;

  constructor(
    page: Pick<PageEntry, 'isHidden' | 'loss'>,
    camera: Camera,
    recorder: Pick<ClipRecorder, 'start' | 'stop'> = new ClipRecorder(),
  ) {
    this.#page = page;
    this.camera = camera;
    this.#recorder = recorder;
    makeAutoObservable(this, { camera: false, take: observableRef }, { autoBind: true });
  }

  /** Nobody sees the camera's picture. */
  private get isAway(): boolean {
    return this.#page.isHidden || isAppHidden();
  }

  get loss(): string {
    return this.recordType === 'ready' ? '' : '关闭后当前视频将丢失，确认直接退出编辑？';
  }

  get shootDuration(): number {
    return videoConfig().shootDuration ?? 15;
  }

  initState(): void {
    this.#page.loss = () => this.loss;
    this.#life.add(reaction(() => this.isAway, this.lendOrReturnCamera));
  }

  dispose(): void {
    this.#isOver = true;
    this.#life.end();
    void this.#recorder.stop();
    this.camera.close();
  }

  pressRecord(): void {
    this.cancelCountdown();
    if (this.recordType === 'ready') this.startVideoRecording();
    else if (this.recordType === 'start' && Date.now() - this.#startedAt > DOUBLE_TAP)
      void this.stopVideoRecording();
  }

  startCountdown(): void {
    if (!this.camera.stream) return;
    this.countdown = COUNT_FROM;
    this.#endTicks = this.#life.every(SECOND, this.countDown);
  }

  cancelCountdown(): void {
    if (this.countdown === 0) return;
    this.countdown = 0;
    this.#endTicks();
  }

  discardTake(): void {
    this.take = null;
    this.recordType = 'ready';
  }

  /** To be called right in a tap. */
  async pickVideo(): Promise<void> {
    const file = await pickVideo('gallery');
    if (file && !this.#isOver) await this.dealVideo(file, 'pick');
  }

  async useTake(): Promise<void> {
    if (this.take) await this.dealVideo(this.take.file, 'record');
  }

  private countDown(): void {
    if (this.countdown === 1) this.pressRecord();
    else this.countdown -= 1;
  }

  private startVideoRecording(): void {
    const { stream } = this.camera;
    this.recordCount = 0;
    if (!stream || !this.#recorder.start(stream, this.stopVideoRecording)) return;
    this.recordType = 'start';
    this.#startedAt = Date.now();
    this.#endTicks = this.#life.every(SECOND, this.tick);
  }

  private tick(): void {
    if (this.recordCount >= this.shootDuration) void this.stopVideoRecording();
    else this.recordCount += 1;
  }

  /** However often it is asked for: by a tap, by the limit, by the camera's end. */
  private stopVideoRecording(): Promise<void> {
    this.#stopping ??= this.takeOver().finally(() => (this.#stopping = null));
    return this.#stopping;
  }

  private async takeOver(): Promise<void> {
    this.#endTicks();
    const take = await this.#recorder.stop();
    if (this.#isOver || this.recordType !== 'start') return;
    runInAction(() => {
      this.take = take;
      this.recordType = take ? 'end' : 'ready';
    });
    if (!take) ToastUtil.show('录制失败，请重试');
  }

  /** What was recorded until then stays, unless the form has it. */
  private async lendOrReturnCamera(): Promise<void> {
    this.cancelCountdown();
    if (this.#page.isHidden && !Constant.openLogin) this.discardTake();
    if (this.isAway && this.recordType === 'start') await this.stopVideoRecording();
    if (this.isAway) this.camera.close();
    else if (!this.camera.stream && !this.#isOver) await this.camera.open();
  }

  /** The take stays where the way on is barred for now. */
  private async dealVideo(clip: Blob, selectVideo: SelectVideo): Promise<void> {
    const cover = await whileLoading(examine(clip), showProcessing());
    if (!cover.ok) {
      ToastUtil.show(cover.message);
      return;
    }
    const draft = { clip, cover: cover.value, selectVideo };
    pageStack.push(CustomRoute(MyCreateEditPage, { draft }));
  }
}

/** Answers its cover. A clip without one can be published all the same. */
async function examine(clip: Blob): Promise<Answer<Blob | null>> {
  const refusal = await whyRefused(clip);
  return refusal ? { ok: false, message: refusal } : { ok: true, value: await cutCover(clip) };
}

/** Empty for a clip that may be published. */
async function whyRefused(clip: Blob): Promise<string> {
  const { shortSize, shortDuration, videoExt } = videoConfig();
  if (clip.size > (shortSize ?? Infinity)) return '视频文件大小超过限制';
  // A take becomes an MP4 on its way.
  if (!(clip instanceof File)) return '';
  if (!hasExtension(clip.name, videoExt)) return '视频格式不支持，请换一个';
  const seconds = Math.floor((await videoLength(clip)) ?? 0);
  return seconds > (shortDuration ?? Infinity) ? `视频时长不能超过${shortDuration}秒` : '';
}
