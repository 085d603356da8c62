// WeChat as the phone offers it: a window of its own asks the user, and comes back to the host's page
// /wechat/return, which hands the answer to the app.
import type { Answer } from '../http/ask';
import { NETWORK_ERROR } from '../http/dio_manager';
import { send } from './transport';
import { settings } from './settings';

/** What the backend needs to know a WeChat user by. */
export interface WechatToken {
  accessToken: string;
  openId: string;
}

interface WindowAnswer {
  state?: string;
  code?: string;
  errStr?: string;
}

const WATCH = 500;
const CANCELLED = '已取消微信授权';
const FAILED = '微信授权失败，请重试';

let dropEarlier = () => {};

export const wechat = {
  get isInstalled(): boolean {
    return settings.wechatAuthorizeUrl !== '';
  },

  /** To be called right in a tap: later, browsers open no window. */
  async authorize(): Promise<Answer<WechatToken>> {
    const answer = await askUser();
    if (!answer) return { ok: false, message: '' };
    if (!answer.code) return { ok: false, message: answer.errStr || CANCELLED };
    return exchange(answer.code);
  },
};

/** Null when another try took the place of this one. */
function askUser(): Promise<WindowAnswer | null> {
  dropEarlier();
  const state = crypto.getRandomValues(new Uint32Array(4)).join('-');
  const address = new URL(settings.wechatAuthorizeUrl, location.href);
  const fields = {
    appid: settings.wechatAppId,
    redirect_uri: `${location.origin}/wechat/return`,
    response_type: 'code',
    scope: 'snsapi_userinfo',
    state,
  };
  for (const [name, value] of Object.entries(fields)) address.searchParams.set(name, value);
  const opened = window.open(address, 'wechat');
  if (!opened) return Promise.resolve({ errStr: '浏览器拦截了微信授权窗口' });

  return new Promise((resolve) => {
    const channel = new BroadcastChannel('wechat');
    const finish = (answer: WindowAnswer | null) => {
      clearInterval(watch);
      channel.close();
      resolve(answer);
    };
    let wasClosed = false;
    const watch = setInterval(() => {
      // Some pages cut the tie to who opened them, and then count as closed: the user must be back as well.
      const isClosed = opened.closed && document.hasFocus();
      // The answer may arrive a moment after its window has gone.
      if (isClosed && wasClosed) finish({});
      wasClosed = isClosed;
    }, WATCH);
    channel.onmessage = ({ data }: MessageEvent<WindowAnswer>) => {
      if (data.state === state) finish(data);
    };
    dropEarlier = () => finish(null);
  });
}

/** Takes the app's secret, so the host does it. */
async function exchange(code: string): Promise<Answer<WechatToken>> {
  const reply = await send({
    method: 'POST',
    url: '/wechat/exchange',
    headers: {},
    body: JSON.stringify({ code }),
  });
  if (!reply) return { ok: false, message: NETWORK_ERROR };
  if (reply.status !== 200) return { ok: false, message: FAILED };
  const token: WechatToken = JSON.parse(await reply.body.text());
  return { ok: true, value: token };
}
