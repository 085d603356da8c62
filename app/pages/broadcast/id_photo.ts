// One of the three photos that prove who wants to broadcast. It is kept nowhere but in this page and in the upload.
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { type PictureKind, uploadPicture } from '../../http/upload_picture';
import { compressPicture } from '../../platform/media';
import { fetchPicture } from '../../platform/private_picture';
import { picture } from '../../utils/pictures';
import { ToastUtil } from '../../utils/toast_util';

interface Look {
  kind: PictureKind;
  name: string;
  sample: string;
  /** What to say when it is missing. */
  request: string;
}

export class IdPhoto {
  /** What its tile shows. */
  file: Blob | null = null;
  /** Where the backend has it; empty until it has the picture that is shown. */
  path = '';
  progress: '' | 'uploading' | 'failed' = '';
  /** How often the user has picked one: what belongs to an earlier pick is dropped. */
  private picks = 0;

  constructor(readonly look: Look) {
    makeAutoObservable(this, { look: false, file: observableRef }, { autoBind: true });
  }

  get isPicked(): boolean {
    return this.picks > 0;
  }

  async pick(picked: Blob): Promise<void> {
    const pick = ++this.picks;
    const isLatest = () => pick === this.picks;
    this.file = picked;
    this.path = '';
    this.progress = 'uploading';
    const jpeg = await compressPicture(picked).catch(() => null);
    if (!isLatest()) return;
    const sent = jpeg
      ? await uploadPicture(jpeg.file, this.look.kind)
      : { ok: false as const, message: '图片无法打开，请换一张' };
    if (!isLatest()) return;
    runInAction(() => {
      this.progress = sent.ok ? '' : 'failed';
      if (sent.ok) this.path = sent.value;
    });
    if (!sent.ok) ToastUtil.show(sent.message);
  }

  /** That of an earlier application, unless the user has picked another meanwhile. */
  async restore(path: string): Promise<void> {
    if (this.picks > 0 || !path) return;
    this.path = path;
    const file = await fetchPicture(picture(path));
    if (this.picks === 0) runInAction(() => (this.file = file));
  }

  /** Nothing of it comes any more. */
  drop(): void {
    this.picks = Infinity;
    this.file = null;
  }
}
