// WeChat as the phone offers it: a window of its own asks the user, and comes back to the host's page
// /wechat/return, which hands the answer to the app.
import { record, required, text } from '../model/codec';
import type { OrderInfo } from '../model/recharge';
import { askHost } from './host';
import { settings } from './settings';
import type { Answer } from './transport';

/** What the backend needs to know a WeChat user by. */
export interface WechatToken {
  accessToken: string;
  openId: string;
}

const TokenAnswer = record('TokenAnswer', { accessToken: required(text), openId: required(text) });

interface Permission {
  state?: string;
  code?: string;
  errStr?: string;
}

/** How a payment ended. */
export interface PayResult {
  /** As WeChat tells it: 0 paid, -2 cancelled, others failed. Null when its window went without a word. */
  errCode: number | null;
  /** Why WeChat couldn't even be asked. */
  errStr?: string;
}

const WATCH = 500;
const CANCELLED = '已取消微信授权';
const FAILED = '微信授权失败，请重试';

export const wechat = {
  get isInstalled(): boolean {
    return settings.wechatAuthorizeUrl !== '';
  },

  /** To be called right in a tap: later, browsers open no window. */
  async authorize(): Promise<Answer<WechatToken>> {
    const state = crypto.getRandomValues(new Uint32Array(4)).join('-');
    const address = addressOf(settings.wechatAuthorizeUrl, {
      appid: settings.wechatAppId,
      response_type: 'code',
      scope: 'snsapi_userinfo',
      state,
    });
    const opened = new WechatWindow(address);
    if (!opened.isOpen) return { ok: false, message: '浏览器拦截了微信授权窗口' };
    const allowed = await opened.answer<Permission>((data) => data.state === state);
    if (allowed === 'replaced') return { ok: false, message: '' };
    if (!allowed?.code) return { ok: false, message: allowed?.errStr || CANCELLED };
    return exchange(allowed.code);
  },

  /**
   * To be called right in a tap as well. The window opens at once, and `placeOrder` gives it something to pay;
   * without an order it closes, and the answer is null.
   */
  async pay(placeOrder: () => Promise<OrderInfo | null>): Promise<PayResult | null> {
    if (!settings.wechatPayUrl) return { errCode: -1, errStr: '暂不支持微信支付' };
    const opened = new WechatWindow('/wechat/opening');
    if (!opened.isOpen) return { errCode: -1, errStr: '浏览器拦截了微信支付窗口' };
    const order = await placeOrder();
    if (!order) {
      opened.close();
      return null;
    }
    const { appId, mchId, prepayId, nonceStr, timeStamp, paySign } = order;
    opened.goTo(
      addressOf(settings.wechatPayUrl, {
        appId,
        partnerId: mchId,
        prepayId,
        package: 'Sign=WXPay',
        nonceStr,
        timeStamp,
        sign: paySign,
      }),
    );
    const result = await opened.answer<{ prepayId?: string; errCode?: string }>(
      (data) => data.prepayId === prepayId,
    );
    const hasSpoken = result !== null && result !== 'replaced';
    return { errCode: hasSpoken ? Number(result.errCode) : null };
  },
};

function addressOf(page: string, fields: Record<string, string | null>): URL {
  const address = new URL(page, location.href);
  address.searchParams.set('redirect_uri', `${location.origin}/wechat/return`);
  for (const [name, value] of Object.entries(fields)) address.searchParams.set(name, value ?? '');
  return address;
}

/** The one window in which WeChat asks its user; each try takes it from the one before. */
class WechatWindow {
  static latest: WechatWindow | undefined;
  private readonly opened: Window | null;
  private giveUp = () => {};

  constructor(address: URL | string) {
    WechatWindow.latest?.giveUp();
    WechatWindow.latest = this;
    this.opened = window.open(address, 'wechat');
  }

  get isOpen(): boolean {
    return this.opened !== null;
  }

  private get isReplaced(): boolean {
    return WechatWindow.latest !== this;
  }

  goTo(address: URL): void {
    if (!this.isReplaced) this.opened?.location.replace(address);
  }

  close(): void {
    if (!this.isReplaced) this.opened?.close();
  }

  /** The first answer that is `isMine`; null when the user closes the window without one. */
  answer<A extends object>(isMine: (answer: A) => boolean): Promise<A | 'replaced' | null> {
    if (this.isReplaced) return Promise.resolve('replaced');
    return new Promise((resolve) => {
      const channel = new BroadcastChannel('wechat');
      const finish = (answer: A | 'replaced' | null) => {
        clearInterval(watch);
        channel.close();
        resolve(answer);
      };
      let wasClosed = false;
      const watch = setInterval(() => {
        // Some pages cut the tie to who opened them, and then count as closed: the user must be back as well.
        const isClosed = this.opened?.closed === true && document.hasFocus();
        // The answer may arrive a moment after its window has gone.
        if (isClosed && wasClosed) finish(null);
        wasClosed = isClosed;
      }, WATCH);
      channel.onmessage = ({ data }: MessageEvent<A>) => {
        if (isMine(data)) finish(data);
      };
      this.giveUp = () => finish('replaced');
    });
  }
}

/** Takes the app's secret, so the host does it. */
async function exchange(code: string): Promise<Answer<WechatToken>> {
  const token = await askHost('/wechat/exchange', TokenAnswer, { code });
  if (!token.ok) return { ok: false, message: token.message || FAILED };
  const { accessToken, openId } = token.value;
  return { ok: true, value: { accessToken: accessToken ?? '', openId: openId ?? '' } };
}
