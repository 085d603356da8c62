// Signing in: by SMS code, by password or with WeChat.
import { observer } from 'mobx-react-lite';
import { wechat } from '../../platform/wechat';
import { usePageState } from '../../routers/page_context';
import { ownPicture } from '../../utils/pictures';
import { BigButton } from '../../widget/buttons/big_button';
import { AgreementLine, PasswordBox, PhoneBox, SignInFrame } from './sign_in_parts';
import { LoginPageState } from './login_page_state';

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
      <BigButton type="submit" className="mt-8" onTap={state.submit}>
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
