// What an operator can set: environment variables, or the same lines in a file `.env` in the folder where the
// host is started. The defaults fit the simulated backend on this machine.
import { existsSync, readFileSync } from 'node:fs';
import { createSecureContext } from 'node:tls';
import { parseEnv } from 'node:util';
import { setVapidDetails } from 'web-push';
import type { PublicSettings } from '../app/platform/settings';
import { hostsIn } from './known_hosts';

type Environment = Readonly<Record<string, string | undefined>>;

export type Settings = ReturnType<typeof readSettings>;

/** Throws where one can't work, and names it. */
export function readSettings(given: Environment = environment()) {
  // Files of secrets end with a line end, which ends up in their variables.
  const env = Object.fromEntries(Object.entries(given).map(([name, value]) => [name, value?.trim()]));
  checkAddresses(env);
  if (env.API_URL && env.WECHAT_AUTHORIZE_URL && !env.WECHAT_TOKEN_URL)
    throw new Error('WECHAT_TOKEN_URL is missing. WECHAT_AUTHORIZE_URL needs it.');
  const port = Number(env.PORT || 8080);
  const apiUrl = withSlash(env.API_URL || `http://127.0.0.1:${port + 1}/`);
  const webPush = {
    publicKey: env.VAPID_PUBLIC_KEY ?? '',
    privateKey: env.VAPID_PRIVATE_KEY ?? '',
    /** A mail or web address at which the browsers' push services reach the operator. */
    contact: env.VAPID_CONTACT ?? '',
  };
  if (env.PUSH_DELIVER_KEY) checkPush(webPush);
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
    tls: readCertificate(env),
    apiUrl,
    /** Hosts that /relay reaches besides those in the backend's configuration, each `name` or `name:port`. */
    streamHosts: listed(env.STREAM_HOSTS),
    /** Must equal the key that the video host checks. */
    videoSignKey: env.VIDEO_SIGN_KEY || (env.API_URL ? '' : 'demo'),
    wechatSecret: env.WECHAT_APP_SECRET || 'simulated',
    /** Is told the secret, so it is never guessed beside a real backend; '' where there is none. */
    wechatTokenUrl: env.WECHAT_TOKEN_URL || (env.API_URL ? '' : `${apiUrl}vendor/wechat/access_token`),
    webPush,
    /** Event stream that carries notices to open apps; '' where there is none. */
    pushFeedUrl,
    /** What a caller of /push/deliver must present; without one, nobody can. */
    pushDeliverKey: env.PUSH_DELIVER_KEY ?? '',
    /** The only part that reaches browsers. */
    shown,
  };
}

const WEB_ADDRESS = 'is no web address. It begins with https:// or http://';
const PAGE_ADDRESS = `${WEB_ADDRESS}, or with / for a page of the app's own address`;

const CHECKS: readonly [name: string, isRight: (value: string) => boolean, fault: string][] = [
  ['PORT', isPort, 'is no port. It is a number up to 65535'],
  ['API_URL', isBase, `${WEB_ADDRESS}, and has none of ?, # and @`],
  ['PUSH_FEED_URL', isWebAddress, WEB_ADDRESS],
  ['WECHAT_TOKEN_URL', isWebAddress, WEB_ADDRESS],
  ['WECHAT_AUTHORIZE_URL', isPageAddress, PAGE_ADDRESS],
  ['WECHAT_PAY_URL', isPageAddress, PAGE_ADDRESS],
  [
    'STREAM_HOSTS',
    (list) => listed(list).every((host) => hostsIn([host]).size > 0),
    'names no hosts. Each is `name` or `name:port`',
  ],
];

/** Secrets may stand in them, so they aren't repeated. */
function checkAddresses(env: Environment) {
  for (const [name, isRight, fault] of CHECKS) {
    const value = env[name];
    if (value && !isRight(value)) throw new Error(`${name} ${fault}.`);
  }
}

function isWebAddress(address: string) {
  return URL.canParse(address) && /^https?:$/.test(new URL(address).protocol);
}

/** Paths are put behind it, and nothing is asked of an address with a password. */
function isBase(address: string) {
  return isWebAddress(address) && !/[?#@]/.test(address);
}

function isPageAddress(address: string) {
  return address.startsWith('/') || isWebAddress(address);
}

function isPort(port: string) {
  return Number.isInteger(Number(port)) && Number(port) >= 0 && Number(port) <= 65_535;
}

function listed(words = '') {
  return words.split(/[\s,]+/).filter(Boolean);
}

/** Without one, closed apps get no notices. With a wrong one, each notice would fail. */
function checkPush({
  publicKey,
  privateKey,
  contact,
}: Record<'publicKey' | 'privateKey' | 'contact', string>) {
  if (!publicKey || !privateKey) return;
  try {
    setVapidDetails(contact, publicKey, privateKey);
  } catch (fault) {
    throw new Error(
      `VAPID_PUBLIC_KEY, VAPID_PRIVATE_KEY or VAPID_CONTACT is wrong: ${Object(fault).message}`,
    );
  }
}

function readCertificate({ TLS_KEY, TLS_CERT }: Environment) {
  if (!TLS_KEY && !TLS_CERT) return undefined;
  if (!TLS_KEY || !TLS_CERT)
    throw new Error(`${TLS_KEY ? 'TLS_CERT' : 'TLS_KEY'} is missing. One needs the other.`);
  const pair = { key: read('TLS_KEY', TLS_KEY), cert: read('TLS_CERT', TLS_CERT) };
  try {
    // Would pass, and no connection come about.
    if (!pair.key || !pair.cert) throw new Error('a file is empty');
    createSecureContext(pair);
  } catch (fault) {
    throw new Error(`TLS_KEY and TLS_CERT are no key with its certificate: ${Object(fault).message}`);
  }
  return pair;
}

function environment(): Environment {
  // The hosts of tests have these alone.
  const { HOST_SETTINGS } = process.env;
  if (HOST_SETTINGS) return JSON.parse(HOST_SETTINGS);
  const file = existsSync('.env') ? parseEnv(read('.env', '.env')) : {};
  return { ...file, ...process.env };
}

function read(name: string, file: string) {
  try {
    return readFileSync(file, 'utf8');
  } catch (fault) {
    throw new Error(`${name} can't be read: ${Object(fault).message}`);
  }
}

function withSlash(address: string) {
  return address.replace(/\/*$/, '/');
}
