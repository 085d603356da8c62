// The ways to sign in.
import { makeAutoObservable } from 'mobx';
import { OnRefreshLoginStatusEvent } from '../../eventbus/events';
import type { UserInfo } from '../../model/user_info';
import { wechat } from '../../platform/wechat';
import { CustomRoute, type PageEntry, pageStack } from '../../routers/page_stack';
import { LoginPage2, LoginWxPage, SMSVerficationPage } from './pages';
import { whileLoading } from '../../routers/waiting';
import { Lifetime } from '../../eventbus/lifetime';
import { ToastUtil } from '../../utils/toast_util';
import { Account } from './account_requests';
import { PhoneForm } from './phone_form';

export class LoginPageState {
  readonly form = new PhoneForm();
  password = '';
  isPasswordHidden = true;
  isCodeMode = true;
  readonly #life = new Lifetime();
  readonly #page: PageEntry;

  constructor(page: PageEntry) {
    this.#page = page;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  initState(): void {
    this.#life.on(OnRefreshLoginStatusEvent, ({ loggedIn }) => loggedIn && this.#page.close());
    void SMSVerficationPage.preload();
    if (wechat.hasLateAnswer) void this.signInByWechat();
  }

  dispose(): void {
    this.#life.end();
  }

  typePassword(password: string): void {
    this.password = password;
  }

  togglePassword(): void {
    this.isPasswordHidden = !this.isPasswordHidden;
  }

  switchMode(): void {
    this.isCodeMode = !this.isCodeMode;
  }

  openForgottenPassword(): void {
    const { phone, area } = this.form;
    const onDone = () => {
      // What was typed here is no password any more.
      this.typePassword('');
      forgotten.close();
    };
    const forgotten = pageStack.push(CustomRoute(LoginPage2, { phone, area, onDone }));
  }

  submit(): void {
    if (!this.form.check()) return;
    const { phone, area } = this.form;
    if (this.isCodeMode) pageStack.push(CustomRoute(SMSVerficationPage, { phone, area }));
    else if (this.password === '') ToastUtil.show('请输入密码');
    else void this.signInByPassword();
  }

  private async signInByPassword(): Promise<void> {
    const signIn = await whileLoading(Account.signInByPassword(this.form, this.password));
    if (signIn.ok) this.enter(signIn.value);
    else ToastUtil.show(signIn.message);
  }

  async signInByWechat(): Promise<void> {
    const allowed = await wechat.authorize();
    if (this.#page.isClosing) return;
    if (!allowed.ok) {
      ToastUtil.show(allowed.message);
      return;
    }
    const signIn = await whileLoading(Account.signInByWechat(allowed.value));
    if (!signIn.ok) ToastUtil.show(signIn.message);
    else if (signIn.value) this.enter(signIn.value);
    else pageStack.push(CustomRoute(LoginWxPage, allowed.value));
  }

  private enter(user: UserInfo): void {
    Account.enter(user);
    ToastUtil.show('登录成功');
    Account.announce();
  }
}
