// The pages that only this feature opens; `routers/pages.ts` has those that others open too.
import type { ModifyPasswordProps } from './modify_password_page';
import type { ForgottenPasswordProps } from './phone_page';
import type { SMSVerficationProps } from './sms_verfication_page_state';
import type { WechatToken } from '../../platform/wechat';
import { type Page, lazyPage, publicPage } from '../../routers/lazy_page';

export const LoginPage2: Page<ForgottenPasswordProps> = publicPage(
  async () => (await import('./phone_page')).LoginPage2,
);

export const LoginWxPage: Page<WechatToken> = publicPage(
  async () => (await import('./phone_page')).LoginWxPage,
);

export const SMSVerficationPage: Page<SMSVerficationProps> = lazyPage(
  async () => (await import('./sms_verfication_page')).SMSVerficationPage,
);

export const CountryPage: Page<{ onChoose: (code: string) => void }> = publicPage(
  async () => (await import('./country/country_page')).CountryPage,
);

export const ModifyPasswordPage: Page<ModifyPasswordProps> = lazyPage(
  async () => (await import('./modify_password_page')).ModifyPasswordPage,
);

export const ModifyUsernamePage: Page = lazyPage(
  async () => (await import('./modify_username_page')).ModifyUsernamePage,
);
