// What the signed-in user changes of the own data.
import { makeAutoObservable, runInAction } from 'mobx';
import { type Answer, ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { PictureKind, uploadPicture } from '../../http/upload_picture';
import { UserInfo } from '../../model/user_info';
import { pickPicture } from '../../platform/picture_picker';
import { temporaryFiles } from '../../platform/temporary_files';
import { wechat } from '../../platform/wechat';
import {
  CustomRoute,
  CustomScaleRoute,
  type PageEntry,
  pageStack,
  showSheet,
} from '../../routers/page_stack';
import { PictureCropPage, PreviewImagesWidget, UserLevelPage } from '../../routers/pages';
import { ModifyPasswordPage, ModifyUsernamePage } from './pages';
import { ownPicture, picture } from '../../utils/pictures';
import { carryOut } from '../../utils/carry_out';
import { ToastUtil } from '../../utils/toast_util';
import { signedIn } from '../../http/signed_in';
import { ListDialogWidget } from '../../widget/dialogs/list_dialog_widget';
import { Account } from './account_requests';

export class PersonalInfoPageState {
  /** The file with the newest avatar, which needn't come back over the network. */
  pickedFace = '';
  readonly #page: PageEntry;

  constructor(page: PageEntry) {
    this.#page = page;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  initState(): void {
    if (wechat.hasLateAnswer) void this.bindWechat();
  }

  /** Empty while the page leaves after the user has signed out. */
  get user(): UserInfo {
    return signedIn.user ?? UserInfo.create();
  }

  get hasPassword(): boolean {
    return Boolean(this.user.password);
  }

  openFaceMenu(): void {
    const actions = [() => this.pickFace('camera'), () => this.pickFace('gallery'), this.showFace];
    showSheet(ListDialogWidget, {
      list: ['拍摄', '相册', '查看大图'],
      onItemClick: (index) => void actions[index]?.(),
    });
  }

  private showFace(): void {
    const images = [picture(this.user.face) || ownPicture('personal_center/origin_profile')];
    pageStack.push(CustomScaleRoute(PreviewImagesWidget, { images }));
  }

  private async pickFace(source: 'camera' | 'gallery'): Promise<void> {
    const { id } = signedIn;
    const picked = await pickPicture(source);
    if (!picked || signedIn.id !== id) return;
    pageStack.push(CustomRoute(PictureCropPage, { picture: picked, onCrop: this.changeFace }));
  }

  async changeFace(cropped: Blob): Promise<void> {
    const before = this.pickedFace;
    const file = await temporaryFiles.write('face.jpg', cropped).catch(() => '');
    const show = (face: string) => runInAction(() => (this.pickedFace = face));
    show(file);
    const isDone = await carryOut(this.saveFace(cropped), () => show(file));
    if (!isDone) show(before);
  }

  private async saveFace(cropped: Blob): Promise<Answer<unknown>> {
    const uploaded = await uploadPicture(cropped, PictureKind.FACE);
    if (!uploaded.ok) return uploaded;
    return Account.changeProfile(ServiceUrl.DO_USER_FACE, { face: uploaded.value });
  }

  openUsername(): void {
    pageStack.push(CustomRoute(ModifyUsernamePage, {}));
  }

  openLevel(): void {
    pageStack.push(CustomRoute(UserLevelPage, {}));
  }

  openPassword(): void {
    const { phone, area } = this.user;
    pageStack.push(
      CustomRoute(ModifyPasswordPage, {
        kind: this.hasPassword ? 'another' : 'first',
        phone,
        area: String(area ?? ''),
        onDone: this.notePassword,
      }),
    );
  }

  /** The backend doesn't send the record again. */
  private notePassword(): void {
    const user = signedIn.copy();
    signedIn.refresh(user.id, { ...user, password: '********' });
  }

  async bindWechat(): Promise<void> {
    const askedFor = signedIn.id;
    const allowed = await wechat.authorize();
    if (this.#page.isClosing) return;
    if (!allowed.ok) {
      ToastUtil.show(allowed.message);
      return;
    }
    let isTaken = false;
    const isDone = await carryOut(Account.signInByWechat(allowed.value), (user) => {
      isTaken = user !== null && Account.takeProfile(askedFor, user, user.token);
    });
    if (isDone) ToastUtil.show(isTaken ? '绑定成功' : '绑定失败，请重试');
  }

  async unbindWechat(): Promise<void> {
    const askedFor = signedIn.id;
    const isDone = await carryOut(ask.put(ServiceUrl.DO_USER_RESET_WECHAT), () => {
      Account.takeProfile(askedFor, { ...signedIn.copy(), wxName: '', wxOpenid: '' });
    });
    if (isDone) ToastUtil.show('解除绑定成功');
  }
}
