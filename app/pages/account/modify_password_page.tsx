// A new password: proved by a code, or set at once by who has just signed in with one.
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { hideKeyboard } from '../../platform/keyboard';
import { usePage, usePageState } from '../../routers/page_context';
import { CustomRoute, type PageEntry, pageStack } from '../../routers/page_stack';
import { SMSVerficationPage } from './pages';
import { carryOut } from '../../utils/carry_out';
import { ToastUtil } from '../../utils/toast_util';
import { BigButton } from '../../widget/buttons/big_button';
import { TitleBar } from '../../widget/bars/title_bar';
import { Account } from './account_requests';
import { PasswordBox } from './sign_in_parts';

export interface ModifyPasswordProps {
  /** The `first` one, `another` one, or one that needs no further code since the user has just `proved` to be it. */
  kind: 'first' | 'another' | 'proved';
  phone: string;
  area: string;
  /** The password was changed. Runs while this page still lies on top. */
  onDone?: () => void;
}

export class ModifyPasswordPageState {
  password = '';
  isHidden = true;
  readonly #page: PageEntry;
  readonly #props: ModifyPasswordProps;

  constructor(page: PageEntry, props: ModifyPasswordProps) {
    this.#page = page;
    this.#props = props;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  initState(): void {
    void SMSVerficationPage.preload();
  }

  get isAllowed(): boolean {
    return this.password.length >= 6 && this.password.length <= 16;
  }

  type(password: string): void {
    this.password = password;
  }

  toggle(): void {
    this.isHidden = !this.isHidden;
  }

  submit(): void {
    hideKeyboard();
    if (!this.isAllowed) return;
    if (this.#props.kind === 'proved') void this.setPassword();
    else this.askForCode();
  }

  private askForCode(): void {
    const { phone, area } = this.#props;
    const { password, leaveDone } = this;
    const props = { phone, area, password, isChangePassword: true, onDone: leaveDone };
    pageStack.push(CustomRoute(SMSVerficationPage, props));
  }

  private async setPassword(): Promise<void> {
    await carryOut(Account.setPassword(this.password), () => {
      // Also to somebody who has stopped waiting, but not left.
      if (!this.#page.isClosing) ToastUtil.show('重置密码成功');
      this.leaveDone();
    });
  }

  private leaveDone(): void {
    this.#props.onDone?.();
    this.#page.close();
  }
}

export const ModifyPasswordPage = observer(function ModifyPasswordPage(props: ModifyPasswordProps) {
  const page = usePage();
  const state = usePageState(() => new ModifyPasswordPageState(page, props));
  return (
    <div className="flex h-full flex-col bg-paper">
      <TitleBar title={props.kind === 'first' ? '设置密码' : '重置密码'} />
      <form className="px-16 pt-16" onSubmit={(event) => event.preventDefault()}>
        <PasswordBox
          value={state.password}
          hint={props.kind === 'first' ? '设置登录密码' : '输入新密码~'}
          isHidden={state.isHidden}
          isNew
          onType={state.type}
          onToggle={state.toggle}
        />
        <p className="mt-12 mb-24 text-12 text-slate">
          提示：密码为6-16位的数字、字符组合，下次可直接通过手机号和密码登录
        </p>
        <BigButton type="submit" isEnabled={state.isAllowed} onTap={state.submit}>
          {props.kind === 'proved' ? '保存修改' : '获取验证码'}
        </BigButton>
      </form>
    </div>
  );
});
