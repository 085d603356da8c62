// What is told about a video before it is published, and what is changed of one that was refused.
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { Constant } from '../../../constant/constant';
import { signedIn } from '../../../http/signed_in';
import { hasExtension } from '../../../model/config';
import type { Video } from '../../../model/video';
import { compressPicture } from '../../../platform/media';
import { pageStack } from '../../../routers/page_stack';
import { KeySingle } from '../../../utils/key_single';
import { ToastUtil } from '../../../utils/toast_util';
import { UserInfoUtil } from '../../../utils/user_info_util';
import { LOSES_CHANGES } from '../../../widget/dialogs/use_leaving';
import { videoConfig } from '../video_settings';
import type { SelectVideo } from './my_create_controller';
import { publishing } from './publishing';

/** A clip that is new, or a video of one's own that was refused. */
export type Draft = { clip: Blob; cover: Blob | null; selectVideo: SelectVideo } | { edited: Video };

export const ATTRIBUTES = [
  { title: '原创', id: 1 },
  { title: '转载', id: 0 },
] as const;

const SHORT_CLIPS = 1;

export class MyCreateEditController {
  title = '';
  private classifyId: number | null = null;
  /** Its place in the list of attributes. */
  attributeSelect: number | null = null;
  /** Keeps a copy on this phone. */
  select = false;
  /** Null for the one that the backend has. */
  cover: Blob | null = null;
  readonly draft: Draft;

  constructor(draft: Draft) {
    this.draft = draft;
    if ('clip' in draft) this.cover = draft.cover;
    else ({ title: this.title, classifyId: this.classifyId } = draft.edited);
    makeAutoObservable(this, { draft: false, cover: observableRef }, { autoBind: true });
  }

  get category(): { id: number; name: string } | undefined {
    return Constant.videoType?.find(({ id }) => id === this.classifyId);
  }

  get attribute(): (typeof ATTRIBUTES)[number] | undefined {
    return ATTRIBUTES[this.attributeSelect ?? -1];
  }

  get isRecorded(): boolean {
    return 'clip' in this.draft && this.draft.selectVideo === 'record';
  }

  /** What would be lost by leaving; empty when nothing would. */
  get loss(): string {
    if ('clip' in this.draft) return '关闭后当前视频将丢失，确认直接退出编辑？';
    const { title, classifyId } = this.draft.edited;
    const isSame = title === this.title && classifyId === this.classifyId;
    return isSame && !this.cover && !this.attribute ? '' : LOSES_CHANGES;
  }

  setTitle(title: string): void {
    this.title = title;
  }

  selectCategory(index: number): void {
    this.classifyId = Constant.videoType?.[index]?.id ?? null;
  }

  selectAttribute(index: number): void {
    this.attributeSelect = index;
  }

  toggleSelect(): void {
    this.select = !this.select;
  }

  takeFrame(frame: Blob): void {
    this.cover = frame;
  }

  /** Takes a picture of the phone's as cover, if it may be one. */
  async checkCover(picture: File): Promise<void> {
    const { coverSize, coverExt } = videoConfig();
    if (picture.size > (coverSize ?? Infinity)) return ToastUtil.show('封面图片大小超过限制');
    const fitting = hasExtension(picture.name, coverExt)
      ? await compressPicture(picture).catch(() => null)
      : null;
    if (fitting) runInAction(() => (this.cover = fitting.file));
    else ToastUtil.show('封面图片格式不对');
  }

  /** Leaves the user free to go on: the rest happens behind whatever page is open. */
  publish(): void {
    const { title, category, attribute, draft } = this;
    if (!title) return ToastUtil.show('请输入标题');
    if (!category) return ToastUtil.show('请选择视频类型');
    if (!attribute) return ToastUtil.show('请选择视频属性');
    // Signed out meanwhile: nobody would find the video again.
    if (!UserInfoUtil.isLoginOrGotoLogin()) return;
    const { id: userId } = signedIn;
    const type = ('edited' in draft && draft.edited.kind) || SHORT_CLIPS;
    const told = { userId, title, type, classifyId: category.id, attribute: attribute.id };
    if ('clip' in draft) {
      publishing.add({ ...told, savesCopy: this.select }, { clip: draft.clip, cover: this.cover });
    } else {
      const { id, video } = draft.edited;
      const videoCover = this.cover ? '' : draft.edited.videoCover;
      publishing.add({ ...told, editedId: id, video, videoCover }, { cover: this.cover });
    }
    KeySingle.instance.indexPageKey.currentState?.changePage();
    KeySingle.instance.goodLookingTabKey.currentState?.showTab(1);
    pageStack.popToMain();
  }
}
