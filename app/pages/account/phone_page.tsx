// Pages that ask for nothing but a phone number, to which a code is sent next.
import { OnRefreshLoginStatusEvent } from '../../eventbus/events';
import type { WechatToken } from '../../platform/wechat';
import { usePageState } from '../../routers/page_context';
import { CustomRoute, type PageEntry, pageStack } from '../../routers/page_stack';
import { SMSVerficationPage } from './pages';
import { Lifetime } from '../../eventbus/lifetime';
import { BigButton } from '../../widget/buttons/big_button';
import type { Phone } from './account_requests';
import { PhoneForm } from './phone_form';
import { AgreementLine, PhoneBox, SignInFrame } from './sign_in_parts';

export class PhonePageState {
  readonly form: PhoneForm;
  private readonly life = new Lifetime();

  constructor(
    private readonly page: PageEntry,
    private readonly openCodePage: (phone: Phone) => void,
    start?: Phone,
  ) {
    this.form = new PhoneForm(start);
  }

  initState(): void {
    this.life.on(OnRefreshLoginStatusEvent, ({ loggedIn }) => loggedIn && this.page.close());
  }

  dispose(): void {
    this.life.end();
  }

  submit = (): void => {
    const { phone, area } = this.form;
    if (this.form.check()) this.openCodePage({ phone, area });
  };
}

interface Props {
  title: string;
  openCodePage: (phone: Phone) => void;
  /** What the field begins with. */
  start?: Phone;
}

function PhonePage({ title, openCodePage, start }: Props) {
  const state = usePageState((page) => new PhonePageState(page, openCodePage, start));
  return (
    <SignInFrame title={title}>
      <PhoneBox form={state.form} />
      <BigButton type="submit" className="mt-24" onTap={state.submit}>
        获取手机验证码
      </BigButton>
      <AgreementLine />
    </SignInFrame>
  );
}

export interface ForgottenPasswordProps extends Phone {
  /** The password was changed. */
  onDone: () => void;
}

/** The forgotten password: the phone's owner proves it by code, sets a new password, and signs in with that. */
export function LoginPage2({ onDone, ...typed }: ForgottenPasswordProps) {
  const askForCode = (phone: Phone) =>
    pageStack.push(CustomRoute(SMSVerficationPage, { ...phone, isResetPassword: true, onDone }));
  return <PhonePage title="输入手机号" openCodePage={askForCode} start={typed} />;
}

/** Somebody signs in with WeChat for the first time. */
export function LoginWxPage({ accessToken, openId }: WechatToken) {
  const askForCode = (phone: Phone) =>
    pageStack.push(CustomRoute(SMSVerficationPage, { ...phone, isBindPhone: true, accessToken, openId }));
  return <PhonePage title="绑定手机号" openCodePage={askForCode} />;
}
