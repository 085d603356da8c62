// Signing in: by SMS code, by password or with WeChat.
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { OnRefreshLoginStatusEvent } from '../../eventbus/events';
import type { UserInfo } from '../../model/user_info';
import { wechat } from '../../platform/wechat';
import { usePageState } from '../../routers/page_context';
import { CustomRoute, type PageEntry, pageStack } from '../../routers/page_stack';
import { LoginPage2, LoginWxPage, SMSVerficationPage } from './pages';
import { whileLoading } from '../../routers/waiting';
import { ownPicture } from '../../utils/pictures';
import { Lifetime } from '../../eventbus/lifetime';
import { ToastUtil } from '../../utils/toast_util';
import { BigButton } from '../../widget/buttons/big_button';
import { Account } from './account_requests';
import { AgreementLine, PasswordBox, PhoneBox, PhoneForm, SignInFrame } from './phone_form';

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
    pageStack.push(CustomRoute(LoginPage2, {}));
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

export const LoginPage = observer(function LoginPage() {
  const state = usePageState((page) => new LoginPageState(page));
  const { isCodeMode } = state;
  return (
    <SignInFrame title={isCodeMode ? '注册/登录' : '账号密码登录'}>
      <PhoneBox form={state.form} />
      {!isCodeMode && (
        <PasswordBox
          className="mt-12"
          value={state.password}
          hint="输入密码"
          isHidden={state.isPasswordHidden}
          onType={state.typePassword}
          onToggle={state.togglePassword}
        />
      )}
      <div className="flex justify-between text-14 text-slate">
        {!isCodeMode && (
          <button type="button" className="pressable py-12" onClick={state.openForgottenPassword}>
            忘记密码？
          </button>
        )}
        <button type="button" className="pressable ml-auto py-12" onClick={state.switchMode}>
          {isCodeMode ? '账号密码登录' : '手机验证码登录'}
        </button>
      </div>
      <BigButton className="mt-8" onTap={state.submit}>
        {isCodeMode ? '获取手机验证码' : '登录'}
      </BigButton>
      <AgreementLine />
      {wechat.isInstalled && (
        <div className="mt-auto flex flex-col items-center gap-16 pt-24 pb-32">
          <p className="flex items-center gap-12 text-12 text-mist before:h-1 before:w-40 before:bg-line after:h-1 after:w-40 after:bg-line">
            第三方登录
          </p>
          <button type="button" className="pressable" aria-label="微信登录" onClick={state.signInByWechat}>
            <img src={ownPicture('live/share_wechat')} alt="" className="size-44" />
          </button>
        </div>
      )}
    </SignInFrame>
  );
});
