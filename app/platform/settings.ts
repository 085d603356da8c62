// The operator's settings that the app may know. The host writes them into index.html.

export interface PublicSettings {
  appName: string;
  wechatAppId: string;
  /** Where WeChat asks its user to allow the sign-in; '' where there is no WeChat. */
  wechatAuthorizeUrl: string;
  /** Its page on which users pay; '' where there is none. */
  wechatPayUrl: string;
  /** Stands in for the services that links are shared to; '' for the real ones. */
  sharingUrl: string;
  /** Public key for notices to a closed app; '' when the operator has set none. */
  webPushKey: string;
  /** Notices come to open apps as well. */
  hasNoticeFeed: boolean;
}

const fallback: PublicSettings = {
  appName: '球场',
  wechatAppId: '',
  wechatAuthorizeUrl: '',
  wechatPayUrl: '',
  sharingUrl: '',
  webPushKey: '',
  hasNoticeFeed: false,
};

export const settings: PublicSettings = { ...fallback, ...written() };

function written(): Partial<PublicSettings> {
  const text = globalThis.document?.getElementById('settings')?.textContent;
  return text ? JSON.parse(text) : {};
}
