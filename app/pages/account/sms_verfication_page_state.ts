// The way of a code: asked for, counted down, and used for what the opening page wants.
import { makeAutoObservable, runInAction } from 'mobx';
import { OnRefreshLoginStatusEvent } from '../../eventbus/events';
import type { Answer } from '../../http/ask';
import { DioManager } from '../../http/dio_manager';
import type { UserInfo } from '../../model/user_info';
import { hideKeyboard } from '../../platform/keyboard';
import { CustomRoute, type PageEntry, pageStack } from '../../routers/page_stack';
import { ModifyPasswordPage } from './pages';
import { whileLoading } from '../../routers/waiting';
import { Lifetime } from '../../eventbus/lifetime';
import { countDown } from '../../utils/count_down';
import { ToastUtil } from '../../utils/toast_util';
import { Account, maskedPhone } from './account_requests';
import { signedIn } from '../../http/signed_in';

export interface SMSVerficationProps {
  phone: string;
  area: string;
  isBindPhone?: boolean;
  isResetPassword?: boolean;
  isChangePassword?: boolean;
  /** The WeChat account to bind. */
  accessToken?: string;
  openId?: string;
  /** The new password, as typed. */
  password?: string;
  /** The password was changed. Runs while this page still lies on top. */
  onDone?: () => void;
}

const WAIT = 30;

export class SMSVerficationPageState {
  hint: string;
  /** Until another code may be asked for. */
  secondsLeft = 0;
  isRequesting = false;
  /** Another code begins with empty cells. */
  attempt = 0;
  /** The code in the cells, once it was tried. */
  private tried = '';
  /** The first countdown follows on the label that the page opens with. */
  private countFrom = WAIT - 1;
  readonly #life = new Lifetime();
  readonly #page: PageEntry;
  readonly #props: SMSVerficationProps;

  constructor(page: PageEntry, props: SMSVerficationProps) {
    this.#page = page;
    this.#props = props;
    this.hint = `已将短信发送至手机${maskedPhone(props.phone)}`;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get title(): string {
    return this.#props.isBindPhone ? '绑定手机号' : '请输入手机验证码';
  }

  get resendLabel(): string {
    if (this.isRequesting) return `重新获取${WAIT}s`;
    return this.secondsLeft > 0 ? `重新获取${this.secondsLeft}s` : '重新发送';
  }

  initState(): void {
    if (!this.#props.isChangePassword) {
      // In another tab, it may be.
      this.#life.on(OnRefreshLoginStatusEvent, ({ loggedIn }) => loggedIn && this.#page.close());
    }
    void this.getSms();
  }

  dispose(): void {
    this.#life.end();
  }

  resend(): void {
    if (this.secondsLeft > 0 || this.isRequesting) return;
    // What is typed until the answer comes may be the new one.
    const { tried } = this;
    void this.getSms().then((isSent) => isSent && tried && tried === this.tried && this.tryAgain());
  }

  type(): void {
    this.tried = '';
  }

  /** Whether one is on its way. */
  async getSms(): Promise<boolean> {
    this.isRequesting = true;
    const sent = await Account.requestCode(this.#props);
    if (this.#page.isClosing) return false;
    runInAction(() => {
      this.isRequesting = false;
      if (sent.ok) {
        this.hint = `已将短信发送至手机${maskedPhone(this.#props.phone)}`;
        this.reGetCountdown();
      } else if (sent.message) {
        this.hint = sent.message;
      }
    });
    ToastUtil.show(sent.ok ? this.hint : sent.message);
    return sent.ok;
  }

  reGetCountdown(): void {
    countDown(this.#life, this.countFrom, this.showLeft);
    this.countFrom = WAIT;
  }

  private showLeft(seconds: number): void {
    this.secondsLeft = seconds;
  }

  useCode(code: string): void {
    hideKeyboard();
    this.tried = code;
    const { isBindPhone, isResetPassword, isChangePassword } = this.#props;
    if (isBindPhone) void this.bindPhone(code);
    else if (isChangePassword && !isResetPassword) void this.modifyPassword(code);
    else void this.doLogin(code);
  }

  async doLogin(code: string): Promise<void> {
    const user = await this.wait(Account.signInByCode(this.#props, code));
    if (!user) return;
    Account.enter(user);
    if (this.#props.isResetPassword) this.resetPassword(user);
    else this.leaveSignedIn('登录成功');
  }

  async bindPhone(code: string): Promise<void> {
    const { accessToken = '', openId = '' } = this.#props;
    const user = await this.wait(Account.bindPhone(this.#props, code, { accessToken, openId }));
    if (!user) return;
    Account.enter(user);
    this.leaveSignedIn('绑定成功');
  }

  async modifyPassword(code: string): Promise<void> {
    const { password = '' } = this.#props;
    const change = Account.changePassword(this.#props, code, password);
    void change.then(({ ok }) => {
      if (!ok) return;
      // Also to somebody who has stopped waiting, but not left.
      if (!this.#page.isClosing) ToastUtil.show('重置密码成功');
      this.leaveDone();
    });
    await this.wait(change);
  }

  /** The code signs in just for setting the password; the user then proves to know it. */
  private resetPassword({ token }: UserInfo): void {
    const signOut = () => {
      if (signedIn.token === token) DioManager.getInstance().signOut();
    };
    const onDone = () => {
      signOut();
      this.leaveDone();
    };
    const { phone, area } = this.#props;
    const reset = pageStack.push(CustomRoute(ModifyPasswordPage, { kind: 'proved', phone, area, onDone }));
    void reset.closed.then(() => {
      signOut();
      if (!this.#page.isClosing) this.tryAgain();
    });
  }

  private leaveSignedIn(message: string): void {
    ToastUtil.show(message);
    Account.announce();
    this.#page.close();
  }

  private leaveDone(): void {
    this.#props.onDone?.();
    this.#page.close();
  }

  private async wait<T>(use: Promise<Answer<T>>): Promise<T | null> {
    const answer = await whileLoading(use);
    if (answer.ok) return answer.value;
    ToastUtil.show(answer.message);
    // A code that never reached the backend is still good.
    if ((answer.status ?? 500) < 500) this.tryAgain();
    return null;
  }

  private tryAgain(): void {
    this.attempt += 1;
    this.tried = '';
  }
}
