// The application to become an anchor: who one is, proved by an SMS code and photos, and how the review stands.
import { makeAutoObservable, runInAction } from 'mobx';
import { Lifetime } from '../../eventbus/lifetime';
import { type Answer, ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { PictureKind } from '../../http/upload_picture';
import { ApplyInfo, readApplyInfo } from '../../model/broadcast';
import { RoomType } from '../../model/config';
import { SpUtil } from '../../platform/sp_util';
import { CustomRoute, FunctionUtil, type PageEntry, pageStack } from '../../routers/page_stack';
import { carryOut } from '../../utils/carry_out';
import { countDown } from '../../utils/count_down';
import { ToastUtil } from '../../utils/toast_util';
import { LOSES_CHANGES } from '../../widget/dialogs/use_leaving';
import { ApplyPlayDialog } from './apply_play_dialog';
import { IdPhoto } from './id_photo';
import { ApplySuccessPage } from './pages';

/**
 * Keeps the application form, checks and sends it, and follows its review. initState loads the
 * saved application, and fill copies it into the fields without touching what was typed, unless it
 * is under review. submitApplyInfo lets findFault look first, sends the form and then loads again,
 * so the review's state always comes from the backend and is never set here. Loads and code
 * requests that are answered while the page is closing change nothing on it.
 */
export const Review = { APPROVED: 1, WAITING: 2, REFUSED: 3 } as const;

/** Seconds until another code may be sent. */
const CODE_EVERY = 30;

export class ApplyPlayState {
  realname = '';
  idcard = '';
  code = '';
  /** Place in `types`, -1 for none. */
  selectedType = -1;
  /** As last loaded. */
  applyInfo: ApplyInfo | null = null;
  /** Seconds until another code may be sent; 0 when one may. */
  countdown = 0;
  /**
   * Read once, when the state is made. selectedType is a place in this list, so its order must not
   * change afterwards.
   */
  readonly types = (SpUtil.getObjectList('roomType') ?? []).map(RoomType.fromJson);
  /**
   * The order is part of the contract: submitApplyInfo and fill take the photos apart by position
   * as front, back and hand. findFault also asks for them in this order.
   */
  readonly photos = [
    new IdPhoto({
      kind: PictureKind.ID_CARD_FRONT,
      name: '正面照',
      sample: 'img_IDcard_front',
      request: '请上传正面照',
    }),
    new IdPhoto({
      kind: PictureKind.ID_CARD_BACK,
      name: '反面照',
      sample: 'img_IDcard_back',
      request: '请上传背面照',
    }),
    new IdPhoto({
      kind: PictureKind.ID_CARD_IN_HAND,
      name: '手持照',
      sample: 'img_IDcard_in_hand',
      request: '请上传手持照',
    }),
  ] as const;
  /**
   * Stays true when a load fails, so that loadLate may try again after a sign-in.
   */
  #isFirstLoad = true;
  /**
   * Covers the time between the tap and the answer, when countdown is still 0 and wouldn't stop a
   * second request.
   */
  #isAskingForCode = false;
  readonly #life = new Lifetime();
  readonly #page: PageEntry;

  constructor(page: PageEntry) {
    this.#page = page;
    // Methods are bound because they are handed over bare, as loadLate, showLeft and selectType
    // are. MobX doesn't see the # fields, so nothing on screen may depend on them.
    makeAutoObservable(this, { types: false, photos: false }, { autoBind: true });
  }

  /**
   * 0 while no application is loaded, which equals none of the values in Review.
   */
  get state(): number {
    return this.applyInfo?.state ?? 0;
  }

  /** What leaving would cost, as a question. */
  get loss(): string {
    // A waiting application can't be edited, so there is nothing to lose.
    if (this.state === Review.WAITING) return '';
    // The form is compared with what was loaded, or with empty fields if nothing was. A refused
    // application that was filled in and left alone therefore costs nothing.
    const { realname = '', idcard = '' } = this.applyInfo ?? {};
    const isTyped = this.realname !== realname || this.idcard !== idcard || this.code !== '';
    return isTyped || this.photos.some(({ isPicked }) => isPicked) ? LOSES_CHANGES : '';
  }

  get codeButtonText(): string {
    return this.countdown > 0 ? `获取(${this.countdown})s` : '获取';
  }

  initState(): void {
    this.#life.add(signedIn.onChange(this.loadLate));
    void this.getMyApplyInfo();
  }

  dispose(): void {
    this.#life.end();
    for (const photo of this.photos) photo.drop();
  }

  /** For whoever had to sign in again first; what is typed by then stays. */
  private loadLate(): void {
    // All three must hold: someone is signed in, no load has succeeded yet, and filling the form
    // wouldn't meet unsaved input.
    if (signedIn.user && this.#isFirstLoad && !this.loss) void this.getMyApplyInfo();
  }

  type(field: 'realname' | 'idcard' | 'code', text: string): void {
    this[field] = text;
  }

  selectType(index: number): void {
    this.selectedType = index;
  }

  async getSms(): Promise<void> {
    if (this.countdown > 0 || this.#isAskingForCode) return;
    this.#isAskingForCode = true;
    // Taken before the request, so the message names the number the code was asked for.
    const { phone, area } = signedIn.copy();
    const sent = await ask.post(ServiceUrl.GET_SMS_User_CODE, { phone, area });
    this.#isAskingForCode = false;
    if (this.#page.isClosing) return;
    // Only a code that was sent starts the wait of 30 seconds. After a failure the user may try
    // again at once.
    if (sent.ok) countDown(this.#life, CODE_EVERY, this.showLeft);
    ToastUtil.show(sent.ok ? `已发送验证码到${phone}` : sent.message);
  }

  async submitApplyInfo(): Promise<void> {
    const fault = this.findFault();
    if (fault) {
      ToastUtil.show(fault);
      return;
    }
    const [cardFront, cardBack, cardHand] = this.photos.map(({ path }) => path);
    // findFault has made sure that selectedType is not -1 and that each photo has a path. With
    // types 1 and 2 stored, place 1 sends roomTypeId 2.
    const form = {
      roomTypeId: this.types[this.selectedType].id,
      realname: this.realname.trim(),
      idcard: this.idcard.trim(),
      code: this.code.trim(),
      cardFront,
      cardBack,
      cardHand,
    };
    // If the answer is lost, findApplication looks whether a waiting application is there, the
    // sign that the form got through.
    const sent = ask.put(ServiceUrl.GET_ANCHOR, form, String, { ifLost: { find: findApplication } });
    const isDone = await carryOut(sent, () => {
      // A code left in the field would count as unsaved input until the reload shows the
      // application as waiting.
      this.type('code', '');
      void this.getMyApplyInfo();
    });
    if (isDone) ToastUtil.show('申请成功');
  }

  /**
   * Gives the message for the first thing missing, or an empty text when the form may be sent.
   * Fields of nothing but spaces count as missing, as they are sent trimmed.
   */
  private findFault(): string {
    if (!this.realname.trim()) return '请输入姓名';
    if (!this.code.trim()) return '请输入验证码';
    if (!this.idcard.trim()) return '请输入身份证号';
    if (this.selectedType < 0) return '请选择直播类型';
    // A photo has no path before it is picked, during its upload and after a failure. Only the
    // first such photo decides the message.
    const missing = this.photos.find(({ path }) => !path);
    if (missing?.progress === 'uploading') return '照片上传中，请稍候';
    return missing?.look.request ?? '';
  }

  private showLeft(seconds: number): void {
    this.countdown = seconds;
  }

  private async getMyApplyInfo(): Promise<void> {
    const answer = await ask.get(ServiceUrl.GET_ANCHOR, {}, readApplyInfo);
    if (this.#page.isClosing) return;
    if (!answer.ok) {
      ToastUtil.show(answer.message);
      return;
    }
    // Kept before the flag is cleared, because the choice about the dialog below still needs it.
    const isFirst = this.#isFirstLoad;
    this.#isFirstLoad = false;
    const application = answer.value;
    if (application?.state === Review.APPROVED) {
      pageStack.replace(this.#page, CustomRoute(ApplySuccessPage, {}));
      return;
    }
    // The dialog is left out for a refused application and for one found by a later load. So a
    // waiting one opens it when the page is first loaded, but not after the user has just
    // submitted it.
    const isKnown = application?.state === Review.REFUSED || (application !== null && !isFirst);
    if (!isKnown) FunctionUtil.popDialog(ApplyPlayDialog, {});
    if (application) runInAction(() => this.fill(application));
  }

  private fill(application: ApplyInfo): void {
    this.applyInfo = application;
    // -1 when the saved type is no longer on offer; the selection then stays as it is.
    const type = this.types.findIndex(({ id }) => id === application.roomTypeId);
    // What was typed before a refused one has come stays.
    const isFixed = application.state === Review.WAITING;
    if (isFixed || !this.realname) this.realname = application.realname;
    if (isFixed || !this.idcard) this.idcard = application.idcard;
    if (type >= 0 && (isFixed || this.selectedType < 0)) this.selectedType = type;
    const [front, back, hand] = this.photos;
    // The three restores run side by side and aren't waited for, so the text fields are there
    // before the pictures.
    void front.restore(application.cardFront);
    void back.restore(application.cardBack);
    void hand.restore(application.cardHand);
  }
}

/** One that waits for its review: a refused one is replaced. */
async function findApplication(): Promise<Answer<string | undefined>> {
  const application = await ask.get(ServiceUrl.GET_ANCHOR, {}, readApplyInfo);
  // A failed look-up is passed on as a failure, so that it isn't taken for "no application".
  if (!application.ok) return application;
  return { ok: true, value: application.value?.state === Review.WAITING ? '' : undefined };
}
