// Stands in for WeChat: a page on which one allows or refuses a sign-in, the exchange of its code for a token,
// and a page on which one pays or cancels an order.
import { randomBytes } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import type { World } from '../world/world';

/**
 * In milliseconds: five minutes.
 */
const CODE_LIFETIME = 300_000;

/**
 * A sign-in passes through both maps: `allow` stores a code for a user, `exchange` trades it for a
 * token, and `isToken` later checks that token against the user. Both maps live in memory, so a
 * restart forgets codes and tokens.
 */
export class Wechat {
  readonly #codes = new Map<string, { openId: string; until: number }>();
  readonly #tokens = new Map<string, string>();

  /** Whether WeChat gave this token for this user. */
  isToken(accessToken: string, openId: string) {
    // An unknown token yields undefined, which equals no user id.
    return this.#tokens.get(accessToken) === openId;
  }

  /** The code that a client gets when its user allows the sign-in. */
  allow(openId: string): string {
    const code = randomBytes(12).toString('hex');
    this.#codes.set(code, { openId, until: Date.now() + CODE_LIFETIME });
    return code;
  }

  /**
   * The order matters: the code is deleted before it is checked, so it works once at most and an
   * expired one is gone too. Unknown, used and expired codes get the same error, in the body of an
   * ordinary answer and not as an HTTP status.
   */
  exchange(code: string) {
    const found = this.#codes.get(code);
    this.#codes.delete(code);
    if (!found || found.until < Date.now()) return { errcode: 40029, errmsg: 'invalid code' };
    const token = randomBytes(16).toString('hex');
    this.#tokens.set(token, found.openId);
    return { access_token: token, expires_in: 7200, openid: found.openId, scope: 'snsapi_userinfo' };
  }

  routes(server: FastifyInstance, world: World) {
    // Each page answers by going to its `redirect_uri`.
    server.get('/vendor/wechat/authorize', (_request, reply) =>
      reply.type('text/html; charset=utf-8').send(authorizePage),
    );
    // An input left empty sends '', which `??` would let through; `||` gives the default user for
    // that as well.
    server.post<{ Body: { openId?: string } }>('/vendor/wechat/allow', ({ body }) => ({
      code: this.allow(body.openId || 'wx-user-0001'),
    }));
    // A missing code becomes '', which `allow` never hands out, so it ends as an invalid code.
    server.get<{ Querystring: { code?: string } }>('/vendor/wechat/access_token', ({ query }) =>
      this.exchange(query.code ?? ''),
    );

    server.get('/vendor/wechat/pay', (_request, reply) =>
      reply.type('text/html; charset=utf-8').send(payPage),
    );
    server.get<{ Querystring: { prepayId?: string } }>('/vendor/wechat/order', ({ query }, reply) => {
      // The order id follows a prefix of two characters: 'ab17' looks for '17'. The settle route
      // below cuts it the same way, so both must change together.
      const order = world.orders.find((query.prepayId ?? '').slice(2));
      if (!order) return reply.code(404).send({ message: '订单不存在' });
      return { gold: order.package.gold, price: order.package.price, state: order.state };
    });
    server.post<{ Body: { prepayId?: string; paid?: boolean } }>(
      '/vendor/wechat/settle',
      ({ body }, reply) => {
        const order = world.orders.find((body.prepayId ?? '').slice(2));
        if (!order) return reply.code(404).send({ message: '订单不存在' });
        world.orders.settle(order, body.paid ? 'paid' : 'cancelled', world.members.get(order.memberId));
        // Read after settling, so the page learns the state the order really has and not the one
        // it asked for.
        return { state: order.state };
      },
    );
  }
}

/** A page for a thumb, with helpers for its script. */
export const frame = (title: string, body: string, script: string) => `<!doctype html>
<html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><link rel="icon" href="data:,">
<title>${title}</title>
<style>
  body { font: 16px/1.6 system-ui, sans-serif; margin: 0; padding: 18vh 32px 0; text-align: center; color: #23272d }
  h1 { font-size: 20px } p { color: #8a9098 } b { display: block; font-size: 38px; margin: 12px }
  button { display: block; width: 100%; max-width: 320px; margin: 14px auto; padding: 12px; border: 0; border-radius: 8px; font-size: 17px; background: #f2f3f6 }
  button.yes { background: #07a35a; color: #fff } input { font-size: 16px; padding: 8px; border: 1px solid #ddd; border-radius: 8px }
</style>
${body}
<script type="module">
  const query = new URLSearchParams(location.search);
  const post = (path, body) => fetch(path, { method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify(body) }).then((answer) => answer.json());
  function finish(result) {
    const back = query.get('redirect_uri');
    if (/^https?:/.test(back)) location.replace(back + (back.includes('?') ? '&' : '?') + new URLSearchParams(result));
  }
  ${script}
</script>
</html>`;

/**
 * The path 'allow' is relative to this page and so leads to /vendor/wechat/allow. Whatever the
 * user picks, `state` goes back unchanged, so the caller can match the answer to its question. A
 * code goes along only when the user allows; the two other buttons make no request.
 */
const authorizePage = frame(
  '微信授权（模拟）',
  `<h1>球场 申请使用你的微信昵称和头像</h1>
<p>微信号 <input id="user" value="wx-user-0001"></p>
<button class="yes" id="allow">允许</button><button id="refuse">拒绝</button><button id="fail">模拟失败</button>`,
  `const state = query.get('state') ?? '';
  allow.onclick = async () => finish({ ...(await post('allow', { openId: user.value })), errCode: 0, state });
  refuse.onclick = () => finish({ errCode: -4, errStr: '用户拒绝授权', state });
  fail.onclick = () => finish({ errCode: -1, errStr: '微信授权失败', state });`,
);

/**
 * The script awaits the order at its top level, which a module may do, so the buttons do nothing
 * until it has arrived. A price of 600 shows as ￥6.00; an unknown order has no price and shows its
 * message instead. After settling, a cancelled order gives -2, another state 0, and an answer
 * without a state -1. The fail button skips settling, so the order stays as it was.
 */
const payPage = frame(
  '微信支付（模拟）',
  `<h1 id="what">　</h1><b id="price">　</b>
<button class="yes" id="pay">支付</button><button id="cancel">取消</button><button id="fail">模拟失败</button>`,
  `const prepayId = query.get('prepayId');
  const order = await (await fetch('order?prepayId=' + encodeURIComponent(prepayId))).json();
  what.textContent = order.message ?? order.gold + ' 钻石';
  price.textContent = order.price ? '￥' + (order.price / 100).toFixed(2) : '';
  const settle = async (paid) => {
    const { state } = await post('settle', { prepayId, paid });
    const errCode = state === 'cancelled' ? -2 : state ? 0 : -1;
    finish({ errCode, prepayId });
  };
  pay.onclick = () => settle(true);
  cancel.onclick = () => settle(false);
  fail.onclick = () => finish({ errCode: -1, prepayId });`,
);
