// What the account pages ask of the backend, and what follows from its answers.
import { md5 } from 'js-md5';
import { OnRefreshLoginStatusEvent } from '../../eventbus/events';
import { type Answer, ask } from '../../http/ask';
import { type Fields } from '../../http/dio_manager';
import { ServiceUrl } from '../../http/service_url';
import { one, record, text } from '../../model/codec';
import { UserInfo } from '../../model/user_info';
import { device } from '../../platform/device';
import { pushId } from '../../platform/push';
import type { WechatToken } from '../../platform/wechat';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { UserInfoUtil } from '../../utils/user_info_util';
import { signedIn } from '../../http/signed_in';

/** By then (ms) a slow backend has usually changed a password whose answer was lost. */
const CHANGED_WITHIN = 10_000;

const SignInAnswer = record('SignInAnswer', { token: text, data: one(() => UserInfo) });

/** Null where the WeChat user has no phone yet. */
function readWechatUser(json: unknown): UserInfo | null {
  const { token, data } = SignInAnswer.fromJson(json);
  if (!token) return null;
  if (!data?.id) throw new TypeError('a token without its user');
  return { ...data, token };
}

function readUser(json: unknown): UserInfo {
  const user = readWechatUser(json);
  if (!user) throw new TypeError('no token');
  return user;
}

/** Passwords leave the phone in this form only: as typed, blanks included. */
const digest = (password: string): string => md5(password);

async function withPhoneIds(fields: Fields): Promise<Fields> {
  return { ...fields, jpushId: await pushId(), deviceId: device.id() };
}

export interface Phone {
  phone: string;
  /** Dial code. */
  area: string;
}

export const Account = {
  requestCode({ phone, area }: Phone): Promise<Answer<unknown>> {
    return ask.post(ServiceUrl.GET_SMS_CODE, { phone, area });
  },

  async signInByPassword({ phone, area }: Phone, password: string): Promise<Answer<UserInfo>> {
    const fields = await withPhoneIds({ area, phone, password: digest(password) });
    return ask.post(ServiceUrl.DO_USER_PWLOGIN, fields, readUser, { ifLost: 'retry' });
  },

  async signInByCode({ phone, area }: Phone, code: string): Promise<Answer<UserInfo>> {
    const fields = await withPhoneIds({ phone, area, code, method: 'appPhone' });
    return ask.post(ServiceUrl.DO_USER_LOGIN, fields, readUser, { ifLost: 'retry' });
  },

  /** While a user is signed in, this binds the WeChat account to the user. */
  async signInByWechat(wechat: WechatToken): Promise<Answer<UserInfo | null>> {
    const fields = await withPhoneIds({ ...wechat });
    return ask.post(ServiceUrl.DO_USER_WXLOGIN, fields, readWechatUser, {
      ifLost: signedIn.user ? { find: findWechatBound } : 'retry',
    });
  },

  async bindPhone({ phone, area }: Phone, code: string, wechat: WechatToken): Promise<Answer<UserInfo>> {
    const fields = await withPhoneIds({ phone, area, code, ...wechat, method: 'appWechat' });
    return ask.put(ServiceUrl.DO_USER_BIND_PHONE, fields, readUser, { ifLost: 'retry' });
  },

  /** Its code works once only: after a lost answer, the new password is tried instead. */
  async changePassword({ phone, area }: Phone, code: string, password: string): Promise<Answer<unknown>> {
    const userId = signedIn.id;
    const fields = { password: digest(password), code, phone, area };
    const changed = await ask.put(ServiceUrl.DO_USER_PASSWORD_MOD, fields, () => true, { ifLost: 'tell' });
    if (changed.ok || !changed.isLost) return changed;
    // Once only, when the backend has had its time: wrong ones are counted, and too many lock the account.
    await new Promise((resolve) => setTimeout(resolve, CHANGED_WITHIN));
    if (signedIn.id !== userId) return changed;
    const user = await Account.signInByPassword({ phone, area }, password);
    if (!user.ok) return changed;
    // The new session may have ended the old one.
    signedIn.refresh(userId, user.value, user.value.token);
    return { ok: true, value: true };
  },

  setPassword(password: string): Promise<Answer<unknown>> {
    const fields = { password: digest(password) };
    return ask.put(ServiceUrl.DO_USER_PASSWORD_SET, fields);
  },

  /** Changes the signed-in user's record and takes over the new one. */
  async changeProfile(url: string, fields: Partial<UserInfo>): Promise<Answer<UserInfo>> {
    const askedFor = signedIn.id;
    const changed = await ask.put(url, fields, UserInfo.fromJson, {
      ifLost: { find: () => findProfile(fields) },
    });
    if (changed.ok) Account.takeProfile(askedFor, changed.value);
    return changed;
  },

  /** False when the record isn't of who is signed in. */
  takeProfile(askedFor: string, user: UserInfo, token?: string): boolean {
    const isTaken = signedIn.refresh(askedFor, user, token);
    if (isTaken) Account.announce();
    return isTaken;
  },

  /** The user is signed in from here on; the pages hear of it by `announce`. */
  enter(user: UserInfo): void {
    signedIn.save(user);
    void UserInfoUtil.doAgent();
  },

  announce(): void {
    HotEventBusUtils.fire(new OnRefreshLoginStatusEvent(true, false));
  },
};

/** WeChat's word can be used once only. */
async function findWechatBound(): Promise<Answer<UserInfo | undefined>> {
  const user = await ask.get(ServiceUrl.DO_USER, {}, UserInfo.fromJson);
  if (!user.ok) return user;
  const { token } = signedIn;
  return { ok: true, value: user.value.wxOpenid ? { ...user.value, token } : undefined };
}

/** A name may be changed once a month only. */
async function findProfile(fields: Partial<UserInfo>): Promise<Answer<UserInfo | undefined>> {
  const user = await ask.get(ServiceUrl.DO_USER, {}, UserInfo.fromJson);
  if (!user.ok) return user;
  const record: Fields = user.value;
  const isChanged = Object.entries(fields).every(([name, value]) => record[name] === value);
  return { ok: true, value: isChanged ? user.value : undefined };
}

/** 13800000001 gives "138****0001"; what is too short to hide stays whole. */
export function maskedPhone(phone: string): string {
  return phone.length > 4 ? `${phone.slice(0, 3)}****${phone.slice(-4)}` : phone;
}
