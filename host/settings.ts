// What an operator can set: environment variables, or the same lines in a file `.env` in the folder where the
// host is started. The defaults fit the simulated backend on this machine.
import { existsSync, readFileSync } from 'node:fs';
import { parseEnv } from 'node:util';
import type { PublicSettings } from '../app/platform/settings';

type Environment = Readonly<Record<string, string | undefined>>;

export type Settings = ReturnType<typeof readSettings>;

export function readSettings(env: Environment = environment()) {
  const port = Number(env.PORT || 8080);
  const apiUrl = withSlash(env.API_URL || `http://127.0.0.1:${port + 1}/`);
  const webPush = {
    publicKey: env.VAPID_PUBLIC_KEY ?? '',
    privateKey: env.VAPID_PRIVATE_KEY ?? '',
    /** A mail or web address at which the browsers' push services reach the operator. */
    contact: env.VAPID_CONTACT ?? '',
  };
  const pushFeedUrl = env.PUSH_FEED_URL ?? (env.API_URL ? '' : `${apiUrl}vendor/push/feed`);
  const shown: PublicSettings = {
    appName: env.APP_NAME || '球场',
    wechatAppId: env.WECHAT_APP_ID || 'wx-simulated',
    wechatAuthorizeUrl: env.WECHAT_AUTHORIZE_URL ?? (env.API_URL ? '' : '/api/vendor/wechat/authorize'),
    wechatPayUrl: env.WECHAT_PAY_URL ?? (env.API_URL ? '' : '/api/vendor/wechat/pay'),
    sharingUrl: env.API_URL ? '' : '/api/vendor/sharing',
    webPushKey: webPush.publicKey,
    hasNoticeFeed: pushFeedUrl !== '',
  };
  return {
    port,
    tls: env.TLS_KEY && env.TLS_CERT ? { key: env.TLS_KEY, cert: env.TLS_CERT } : undefined,
    apiUrl,
    /** Hosts that /relay reaches besides those in the backend's configuration, each `name` or `name:port`. */
    streamHosts: (env.STREAM_HOSTS ?? '').split(/[\s,]+/).filter(Boolean),
    /** Must equal the key that the video host checks. */
    videoSignKey: env.VIDEO_SIGN_KEY || (env.API_URL ? '' : 'demo'),
    wechatSecret: env.WECHAT_APP_SECRET || 'simulated',
    wechatTokenUrl: env.WECHAT_TOKEN_URL || `${apiUrl}vendor/wechat/access_token`,
    webPush,
    /** Event stream that carries notices to open apps; '' where there is none. */
    pushFeedUrl,
    /** What a caller of /push/deliver must present; without one, nobody can. */
    pushDeliverKey: env.PUSH_DELIVER_KEY ?? '',
    /** The only part that reaches browsers. */
    shown,
  };
}

function environment(): Environment {
  const file = existsSync('.env') ? parseEnv(readFileSync('.env', 'utf8')) : {};
  return { ...file, ...process.env };
}

function withSlash(address: string) {
  return address.endsWith('/') ? address : `${address}/`;
}
