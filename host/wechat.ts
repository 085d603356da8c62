// WeChat's window: the page it opens with, and the one to which it comes back. And for sign-in the exchange of the
// code that it brings for the user's token, which takes the app's secret.
import type { FastifyInstance } from 'fastify';
import { fetchFor } from './caller';
import { texts } from './schema';
import type { Settings } from './settings';

interface TokenAnswer {
  access_token?: string;
  openid?: string;
}

const page = (title: string, text: string) => `<!doctype html>
<html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><link rel="icon" href="data:,">
<title>${title}</title>
<p style="font: 16px system-ui, sans-serif; margin-top: 30vh; text-align: center">${text}</p>`;

// Browsers open windows only in a tap, when there is no order to pay yet.
const openingPage = page('微信支付', '正在打开微信支付…');

// Hands the answer to the app, whose window may have lost sight of this one.
const returnPage = `${page('微信', '请关闭此页面，返回应用')}
<script>
  const answer = Object.fromEntries(new URLSearchParams(location.search));
  history.replaceState(null, '', location.pathname);
  try {
    // A phone may have discarded the app meanwhile: it looks here when it starts again.
    if (answer.state) localStorage.setItem('sp:wechatAnswer', JSON.stringify({ ...answer, time: Date.now() }));
  } catch {}
  new BroadcastChannel('wechat').postMessage(answer);
  // Closing what has taken the place of the app could close the other app around it.
  if (location.pathname.endsWith('/here')) location.replace('/');
  else window.close();
</script>`;

export async function wechatRoutes(host: FastifyInstance, settings: Settings) {
  host.get('/wechat/opening', (_request, reply) => reply.type('text/html').send(openingPage));
  host.get('/wechat/return/:place?', (_request, reply) =>
    reply
      .headers({ 'cache-control': 'no-store', 'referrer-policy': 'no-referrer' })
      .type('text/html')
      .send(returnPage),
  );
  // WeChat takes payments only from pages that it knows, and the app's own names itself to nobody.
  host.get('/wechat/pay', ({ url }, reply) => {
    const [page, hash = ''] = settings.shown.wechatPayUrl.split(/(?=#)/);
    const order = url.replace('/wechat/pay?', page.includes('?') ? '&' : '?');
    return reply.header('referrer-policy', 'strict-origin').redirect(page + order + hash);
  });
  if (!settings.wechatTokenUrl) return;
  host.post<{ Body: { code: string } }>(
    '/wechat/exchange',
    { schema: { body: texts('code') } },
    async (request, reply) => {
      const address = new URL(settings.wechatTokenUrl);
      address.search = new URLSearchParams({
        appid: settings.shown.wechatAppId,
        secret: settings.wechatSecret,
        code: request.body.code,
        grant_type: 'authorization_code',
      }).toString();
      let answer: TokenAnswer;
      try {
        const told = await fetchFor(request.raw, address, { signal: AbortSignal.timeout(10_000) });
        answer = (await told.json()) as TokenAnswer;
      } catch {
        // Not passed on: the failure's text can hold the address and with it the secret.
        return reply.code(502).send({ message: '微信授权服务暂时不可用' });
      }
      if (!answer.access_token || !answer.openid) {
        return reply.code(400).send({ message: '微信授权失败' });
      }
      return { accessToken: answer.access_token, openId: answer.openid };
    },
  );
}
