// WeChat as the phone offers it: a window of its own asks the user, and comes back to the host's page
// /wechat/return, which hands the answer to the app.
import { type RecordOf, record, required, text } from '../model/codec';
import type { OrderInfo } from '../model/recharge';
import { AnsweringWindow } from './answering_window';
import { device } from './device';
import { askHost } from './host';
import { randomId } from './random_id';
import { settings } from './settings';
import { SpUtil } from './sp_util';
import type { Answer } from './transport';

/** What the backend needs to know a WeChat user by. */
export interface WechatToken {
  accessToken: string;
  openId: string;
}

const TokenAnswer = record('TokenAnswer', { accessToken: required(text), openId: required(text) });

const Permission = record('Permission', { state: text, code: text, errStr: text });
type Permission = RecordOf<typeof Permission>;

/** How a payment ended. */
export interface PayResult {
  /** As WeChat tells it: 0 paid, -2 cancelled, others failed. Null when its window went without a word. */
  errCode: number | null;
  /** Why WeChat couldn't even be asked. */
  errStr?: string;
  /** Its window was taken for a newer order. */
  isReplaced?: boolean;
}

/** The latest try, and the answer that WeChat's window has left for it: between them the phone may discard the app. */
const BEGUN = 'wechatBegun';
const ANSWER = 'wechatAnswer';
/** Milliseconds for which WeChat's word is good. */
const GOOD_FOR = 300_000;
/** In milliseconds, how long WeChat's page may take to come. */
const LEAVES_WITHIN = 10_000;
/** The one that this page waits for itself. */
let awaited = '';

const CANCELLED = '已取消微信授权';
const FAILED = '微信授权失败，请重试';

export const wechat = {
  get isInstalled(): boolean {
    return settings.wechatAuthorizeUrl !== '';
  },

  /** The user has answered, and the page that asked is gone. */
  get hasLateAnswer(): boolean {
    const { state, userId } = SpUtil.getObject(BEGUN) ?? {};
    const answer = SpUtil.getObject(ANSWER);
    const isGood = userId === SpUtil.getString('userId') && Date.now() - Number(answer?.time) < GOOD_FOR;
    return isGood && state !== awaited && state === answer?.state;
  },

  /** To be called right in a tap, unless there is a late answer: later, browsers open no window. */
  async authorize(): Promise<Answer<WechatToken>> {
    if (!wechat.isInstalled) return { ok: false, message: '暂不支持微信授权' };
    if (wechat.hasLateAnswer) return take(Permission.fromJson(SpUtil.getObject(ANSWER)));
    const state = randomId();
    SpUtil.putObject(BEGUN, { state, userId: SpUtil.getString('userId') });
    // It wants them in this order, and the hash.
    const address = addressOf(settings.wechatAuthorizeUrl, {
      appid: settings.wechatAppId,
      redirect_uri: returnAddress(),
      response_type: 'code',
      scope: isForEveryBrowser(settings.wechatAuthorizeUrl) ? 'snsapi_login' : 'snsapi_userinfo',
      state,
    });
    address.hash = 'wechat_redirect';
    const opened = openWindow(address);
    if (!opened) {
      await leaveFor(address);
      return { ok: false, message: '' };
    }
    awaited = state;
    const allowed = await opened.answer<Permission>((data) => data.state === state);
    if (allowed === 'replaced') return { ok: false, message: '' };
    return take(allowed);
  },

  /**
   * To be called right in a tap as well. The window opens at once, and `placeOrder` gives it something to pay;
   * without an order it closes, and the answer is null. Without a window, WeChat takes the place of the app.
   */
  async pay(placeOrder: (hasWindow: boolean) => Promise<OrderInfo | null>): Promise<PayResult | null> {
    if (!settings.wechatPayUrl) return { errCode: -1, errStr: '暂不支持微信支付' };
    const opened = openWindow('/wechat/opening');
    const order = await placeOrder(opened !== null);
    if (!order) {
      opened?.close();
      return null;
    }
    if (!opened) {
      await leaveFor(paymentOf(order));
      return { errCode: null };
    }
    opened.goTo(paymentOf(order));
    const { prepayId } = order;
    const result = await opened.answer<{ prepayId?: string; errCode?: string }>(
      (data) => data.prepayId === prepayId,
    );
    if (result === 'replaced') return { errCode: null, isReplaced: true };
    return { errCode: result && Number(result.errCode) };
  },
};

function paymentOf({ appId, mchId, prepayId, nonceStr, timeStamp, paySign }: OrderInfo): URL {
  return addressOf('/wechat/pay', {
    redirect_uri: returnAddress(),
    appId,
    partnerId: mchId,
    prepayId,
    package: 'Sign=WXPay',
    nonceStr,
    timeStamp,
    sign: paySign,
  });
}

/** Null where there is none for it, or the browser refuses it. */
function openWindow(address: URL | string): AnsweringWindow | null {
  const opened = device.hasOneWindow ? null : new AnsweringWindow('wechat', address);
  return opened?.isOpen ? opened : null;
}

/** WeChat takes the place of the app, which then starts anew and finds its answer. Resolves as the app goes. */
function leaveFor(address: URL): Promise<unknown> {
  address.searchParams.set('redirect_uri', `${returnAddress()}/here`);
  location.assign(address);
  return new Promise((gone) => {
    window.addEventListener('pagehide', gone, { once: true });
    // iPhones may show it over the app instead.
    setTimeout(gone, LEAVES_WITHIN);
  });
}

const returnAddress = () => `${location.origin}/wechat/return`;

/** WeChat has two pages: one shows a code to scan, the other works in WeChat's own browser only. */
const isForEveryBrowser = (page: string) => page.includes('/qrconnect');

function addressOf(page: string, fields: Record<string, string | null>): URL {
  const address = new URL(page, location.href);
  for (const [name, value] of Object.entries(fields)) address.searchParams.set(name, value ?? '');
  return address;
}

async function take(allowed: Permission | null): Promise<Answer<WechatToken>> {
  for (const key of [BEGUN, ANSWER]) SpUtil.putString(key, null);
  return allowed?.code ? exchange(allowed.code) : { ok: false, message: allowed?.errStr || CANCELLED };
}

/** Takes the app's secret, so the host does it. */
async function exchange(code: string): Promise<Answer<WechatToken>> {
  const token = await askHost('/wechat/exchange', TokenAnswer, { code });
  if (!token.ok) return { ok: false, message: token.message || FAILED };
  const { accessToken, openId } = token.value;
  return { ok: true, value: { accessToken: accessToken ?? '', openId: openId ?? '' } };
}
