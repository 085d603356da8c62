import { join } from 'node:path';
import { expect, test } from 'vitest';
import { generateVAPIDKeys } from 'web-push';
import { readSettings } from './settings';

const PEM = join(import.meta.dirname, 'localhost_for_test.pem');

const keys = generateVAPIDKeys();
const push = {
  VAPID_PUBLIC_KEY: keys.publicKey,
  VAPID_PRIVATE_KEY: keys.privateKey,
  PUSH_DELIVER_KEY: 'key',
};

test.each([
  ['PORT', { PORT: 'http' }],
  ['PORT', { PORT: '80800' }],
  ['API_URL', { API_URL: 'api.example.com' }],
  ['API_URL', { API_URL: 'localhost:8081/' }],
  ['API_URL', { API_URL: 'ws://api.example.com/' }],
  ['API_URL', { API_URL: 'https://api.example.com/?key=1' }],
  ['API_URL', { API_URL: 'https://api.example.com/#v1' }],
  ['API_URL', { API_URL: 'https://user:password@api.example.com/' }],
  ['PUSH_FEED_URL', { PUSH_FEED_URL: 'nonsense' }],
  ['WECHAT_TOKEN_URL', { WECHAT_TOKEN_URL: '/token' }],
  [
    'WECHAT_TOKEN_URL',
    { API_URL: 'https://api.example.com/', WECHAT_AUTHORIZE_URL: 'https://wx.example.com/' },
  ],
  ['WECHAT_AUTHORIZE_URL', { WECHAT_AUTHORIZE_URL: 'example.com/qrconnect' }],
  ['WECHAT_PAY_URL', { WECHAT_PAY_URL: 'https://' }],
  ['VAPID_.* VAPID_CONTACT', { ...push, VAPID_CONTACT: 'nonsense' }],
  ['STREAM_HOSTS', { STREAM_HOSTS: 'cdn.example.com, cdn.example.com:rtmp' }],
  ['TLS_KEY', { TLS_CERT: PEM }],
  ['TLS_CERT', { TLS_KEY: PEM }],
  ['TLS_CERT', { TLS_KEY: PEM, TLS_CERT: '/no/such/file' }],
  ['TLS_KEY', { TLS_KEY: import.meta.filename, TLS_CERT: PEM }],
  ['TLS_KEY', { TLS_KEY: PEM, TLS_CERT: '/dev/null' }],
])('a wrong %s is named: %j', (name, env: Record<string, string>) => {
  expect(() => readSettings(env)).toThrow(new RegExp(`^${name} .+$`));
});

test('what works is taken as it is', () => {
  const plain = {
    PORT: '0',
    API_URL: 'HTTPS://api.example.com/v1',
    PUSH_FEED_URL: '',
    WECHAT_PAY_URL: '/api/pay',
  };
  const others = { TLS_KEY: PEM, TLS_CERT: PEM, STREAM_HOSTS: 'a:90 [::1]:80,rtmp://b/live,\n*.c ' };
  const { apiUrl, streamHosts, tls } = readSettings({ ...plain, ...others });
  expect(apiUrl).toBe('HTTPS://api.example.com/v1/');
  expect(streamHosts).toEqual(['a:90', '[::1]:80', 'rtmp://b/live', '*.c']);
  expect(tls?.key).toContain('PRIVATE KEY');
  expect(readSettings({ API_URL: '', TLS_KEY: '', STREAM_HOSTS: '' })).toEqual(readSettings({}));
});

test('blanks, line ends and slashes too many behind a setting change nothing', () => {
  const right = { API_URL: 'https://api.example.com/v1/', VIDEO_SIGN_KEY: 'key', PUSH_FEED_URL: '' };
  const careless = { API_URL: 'https://api.example.com/v1// ', VIDEO_SIGN_KEY: 'key\n', PUSH_FEED_URL: ' ' };
  expect(readSettings(careless)).toEqual(readSettings(right));
});
