// Exchanges the code of a WeChat authorisation for the user's token: it takes the app's secret, which stays here.
import type { FastifyInstance } from 'fastify';
import type { Settings } from './settings';

interface TokenAnswer {
  access_token?: string;
  openid?: string;
  errmsg?: string;
}

const schema = {
  body: { type: 'object', required: ['code'], properties: { code: { type: 'string' } } },
};

export async function wechatRoutes(host: FastifyInstance, settings: Settings) {
  host.post<{ Body: { code: string } }>('/wechat/exchange', { schema }, async (request, reply) => {
    const address = new URL(settings.wechatTokenUrl);
    address.search = new URLSearchParams({
      appid: settings.shown.wechatAppId,
      secret: settings.wechatSecret,
      code: request.body.code,
      grant_type: 'authorization_code',
    }).toString();
    let answer: TokenAnswer;
    try {
      answer = await (await fetch(address, { signal: AbortSignal.timeout(10_000) })).json();
    } catch {
      // Not passed on: the failure's text can hold the address and with it the secret.
      return reply.code(502).send({ message: '微信授权服务暂时不可用' });
    }
    if (!answer.access_token || !answer.openid) {
      return reply.code(400).send({ message: answer.errmsg || '微信授权失败' });
    }
    return { accessToken: answer.access_token, openId: answer.openid };
  });
}
