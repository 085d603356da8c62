// The host between a client and servers of which each behaves like one that the app meets.
import { once } from 'node:events';
import { readFileSync } from 'node:fs';
import { request } from 'node:http';
import { createServer } from 'node:https';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { beforeAll, expect, test, vi } from 'vitest';
import { WebSocket, WebSocketServer } from 'ws';
import { toProtocol } from '../app/platform/socket_protocol';
import { serve, startHost } from './servers_for_test';

let host: string;
let media: Awaited<ReturnType<typeof serve>>;
let secret: Awaited<ReturnType<typeof serve>>;
const streamClosed = vi.fn();
const askedBusy = vi.fn();

beforeAll(async () => {
  secret = await serve((_request, response) => response.end('secret'));
  media = await serve((request, response) => {
    if (request.url === '/moved') response.writeHead(302, { location: `http://${secret.host}/` }).end();
    else if (request.url === '/stream.flv') {
      response.write('first');
      response.on('close', streamClosed);
    } else if (request.headers['if-none-match']) response.writeHead(304).end();
    else {
      const { authorization, 'user-agent': agent } = request.headers;
      response.setHeader('clear-site-data', '"*"').setHeader('set-cookie', 'a=b');
      // Many pictures come without a length.
      response.setHeader('content-type', 'image/jpeg').flushHeaders();
      response.end(`${request.url} ${authorization} ${agent}`);
    }
  });
  const backend = await serve(async (request, response) => {
    response.setHeader('content-type', 'application/json');
    if (request.url === '/config') {
      response.end(
        JSON.stringify({
          url: {
            id: 1,
            imUrl: media.host,
            imgUrl: `http://${media.host}/images`,
            chatUploadUrl: `http://${media.host}/chat/`,
          },
        }),
      );
      return;
    }
    if (request.url === '/cut') request.socket.destroy();
    if (request.url === '/moved') {
      response.writeHead(307, { location: '/here' }).end();
      return;
    }
    if (request.url === '/busy') {
      askedBusy();
      response.setHeader('x-not-reached', 'true');
    }
    if (request.url === '/kept') response.setHeader('cache-control', 'max-age=60');
    const { method, url, headers } = request;
    const body = await text(request).catch(() => 'broken off');
    const { authorization, 'user-agent': agent, 'content-length': length } = headers;
    response
      .writeHead(url === '/frozen' ? 423 : url === '/busy' ? 503 : 200)
      .end(JSON.stringify({ method, url, body, authorization, agent, length }));
  });
  host = await startHost({ API_URL: `http://${backend.host}` });
});

test.each([
  ['GET', undefined],
  ['DELETE', '{"id":"1"}'],
  ['POST', 'not JSON at all'],
  ['PUT', ''],
  ['POST', 'x'.repeat(3e6)],
])('%s reaches the backend as it was sent', async (method, body) => {
  const answer = await fetch(`${host}/api/user/a%20b?x=1&x=2`, {
    method,
    body,
    headers: { authorization: 'token', 'x-client-platform': 'IOS', 'content-type': 'application/json' },
  });
  expect(await answer.json()).toEqual({
    method,
    url: '/user/a%20b?x=1&x=2',
    body: body ?? '',
    authorization: 'token',
    agent: 'IOS',
    length: body?.length.toString(),
  });
});

test.each([
  ['/api/kept', '', 'max-age=60'],
  ['/api/kept', 'token', 'no-store'],
  ['/api/any', '', 'no-store'],
  ['/relay/http/MEDIA/1.jpg', 'token', null],
])('a CDN may keep %s, asked for by “%s”: %s', async (path, authorization, told) => {
  const answer = await fetch(host + path.replace('MEDIA', media.host), { headers: { authorization } });
  expect([answer.status, answer.headers.get('cache-control')]).toEqual([200, told]);
});

test('a picture that a browser has stays in its cache', async () => {
  const headers = { 'if-none-match': '"1"' };
  const answer = await fetch(`${host}/relay/http/${media.host}/1.jpg`, { headers });
  expect([answer.status, answer.headers.get('cache-control')]).toEqual([304, null]);
});

test.each(['..%2fconfig', '..%5cconfig', 'a/%2e%2e%2f..%2fconfig', '..;/config'])(
  'nobody gets above the backend’s address by %s',
  async (path) => {
    const { host: name } = new URL(host);
    const below = await startHost({ API_URL: `http://${name}/api/user/` });
    expect(await (await fetch(`${below}/api/id`)).json()).toMatchObject({ url: '/user/id' });
    expect((await fetch(`${below}/api/${path}`)).status).toBe(400);
  },
);

test('statuses come back; a backend that is away is told from one that may have done something', async () => {
  expect((await fetch(`${host}/api/frozen`)).status).toBe(423);
  expect((await fetch(`${host}/api/cut`, { method: 'POST' })).status).toBe(502);
  const busy = await fetch(`${host}/api/busy`);
  expect([busy.status, busy.headers.get('x-not-reached')]).toEqual([503, null]);
  expect(askedBusy).toHaveBeenCalledOnce();
  const alone = await startHost({ API_URL: 'http://127.0.0.1:1/' });
  const lonely = await fetch(`${alone}/api/config`, { method: 'POST', body: 'x'.repeat(1e6) });
  expect([lonely.status, lonely.headers.get('x-not-reached')]).toEqual([503, 'true']);
});

test('what a browser sends again doesn’t reach the backend twice, whether it is done or still under way', async () => {
  const post = async (id: string) => {
    const headers = { 'x-client-try': id };
    return (await fetch(`${host}/api/gift`, { method: 'POST', headers, body: 'x'.repeat(1e5) })).status;
  };
  expect((await Promise.all([post('a'), post('a')])).toSorted()).toEqual([200, 502]);
  expect([await post('a'), await post('b')]).toEqual([502, 200]);
});

test('what surely did nothing may come again: an upload that broke off, and what was sent elsewhere', async () => {
  const [broken, moved] = ['broken', 'moved'].map((id) => ({ 'x-client-try': id }));
  const upload = request(`${host}/api/upload`, {
    method: 'POST',
    headers: { ...broken, 'content-length': 1e6, expect: '100-continue' },
  }).on('error', () => {});
  upload.flushHeaders();
  await once(upload, 'continue');
  upload.write('x'.repeat(1e5));
  expect((await fetch(`${host}/api/upload`, { method: 'POST', headers: broken, body: 'x' })).status).toBe(
    200,
  );
  expect((await fetch(`${host}/api/moved`, { method: 'POST', headers: moved, body: 'x' })).status).toBe(200);
});

test('documents of other servers have none of the rights of the app, except the pages that the settings name', async () => {
  const alone = await startHost({ PORT: `${Number(media.host.split(':')[1]) - 1}` });
  const documents = [
    [`${host}/api/any`, true],
    [`${host}/relay/http/${media.host}/any`, true],
    [`${alone}/api/any?redirect=/api/vendor/sharing`, true],
    [`${alone}/push/events`, true],
    [`${alone}/api/vendor/sharing?id=1`, false],
  ] as const;
  for (const [address, isSandboxed] of documents) {
    const { headers } = await fetch(address);
    const policy = headers.get('content-security-policy') ?? '';
    expect(/^sandbox\b/.test(policy) && !policy.includes('allow-same-origin'), address).toBe(isSandboxed);
    expect(headers.has('clear-site-data'), address).toBe(!isSandboxed);
  }
});

test('the relay reaches the hosts of the configuration only, and shows the token to that of uploads', async () => {
  const get = (path: string, headers = {}) => fetch(`${host}/relay/${path}`, { redirect: 'manual', headers });
  const user = { authorization: 'token', 'x-client-platform': 'IOS' };

  const picture = await get(`http/${media.host}/images/1.jpg?a=1`, user);
  expect(await picture.text()).toBe('/images/1.jpg?a=1 undefined IOS');
  expect(picture.headers.get('set-cookie')).toBeNull();

  const upload = { method: 'POST', body: 'x', headers: user };
  const sent = await fetch(`${host}/relay/http/${media.host}/chat/upload`, upload);
  expect(await sent.text()).toBe('/chat/upload token IOS');
  expect((await fetch(`${host}/relay/http/${media.host}/images/upload`, upload)).status).toBe(403);

  for (const path of [
    `http/${secret.host}/`,
    `http/${media.host}@${secret.host}/`,
    `file/${media.host}/etc/passwd`,
    'http/',
  ]) {
    expect((await get(path)).status, path).toBe(403);
  }
  expect((await get(`http/${media.host}/a.js`, { 'sec-fetch-dest': 'script' })).status).toBe(403);

  const followed = await fetch(`${host}/relay/http/${media.host}/moved`);
  expect(followed.status).toBe(403);
});

test('the page that takes payments hears whose user comes', async () => {
  const host = await startHost({ WECHAT_PAY_URL: 'https://pay.example/h5?a=1#top' });
  const { headers } = await fetch(`${host}/wechat/pay?prepayId=1`, { redirect: 'manual' });
  const told = ['location', 'referrer-policy'].map((name) => headers.get(name));
  expect(told).toEqual(['https://pay.example/h5?a=1&prepayId=1#top', 'strict-origin']);
});

test.each([
  [{ access_token: 'a', openid: 'ann' }, 200, { accessToken: 'a', openId: 'ann' }],
  [{ errcode: 40029, errmsg: 'invalid code' }, 400, { message: '微信授权失败' }],
  [{ access_token: 'a' }, 400, { message: '微信授权失败' }],
])('WeChat exchanges a code for %j', async (answer, status, body) => {
  const asked: (string | undefined)[] = [];
  const wechat = await serve(({ url }, response) => {
    asked.push(url);
    response.end(JSON.stringify(answer));
  });
  const address = await startHost({
    WECHAT_TOKEN_URL: `http://${wechat.host}/token`,
    WECHAT_APP_SECRET: 's',
  });
  const sent = { method: 'POST', headers: { 'content-type': 'application/json' }, body: '{"code":"c"}' };
  const reply = await fetch(`${address}/wechat/exchange`, sent);
  expect([reply.status, await reply.json()]).toEqual([status, body]);
  // Another backend isn't told the secret in place of WeChat.
  expect((await fetch(`${host}/wechat/exchange`, sent)).status).toBe(404);
  expect(asked).toEqual(['/token?appid=wx-simulated&secret=s&code=c&grant_type=authorization_code']);
});

test('a stream arrives while it runs, and ends when its viewer leaves', async () => {
  const leaving = new AbortController();
  const answer = await fetch(`${host}/relay/http/${media.host}/stream.flv`, { signal: leaving.signal });
  expect(answer.headers.get('cache-control')).toBe('no-store');
  const { value } = await answer.body!.getReader().read();
  expect(new TextDecoder().decode(value)).toBe('first');
  leaving.abort();
  await vi.waitFor(() => expect(streamClosed).toHaveBeenCalled());
});

test.each([
  ['repeats', undefined],
  ["doesn't repeat", () => false as const],
])(
  'a socket opens when the server %s the protocol, and closes with its code',
  async (_name, handleProtocols) => {
    const sockets = new WebSocketServer({ noServer: true, handleProtocols });
    media.server.removeAllListeners('upgrade');
    media.server.on('upgrade', (request, socket, head) => {
      sockets.handleUpgrade(request, socket, head, (peer) => {
        peer.send(`hello ${request.headers['sec-websocket-protocol']}`);
        peer.on('message', (data) => peer.close(4001, String(data)));
      });
    });

    const client = new WebSocket(`${host.replace('http', 'ws')}/relay/ws/${media.host}/ws`, ['room-1']);
    const [greeting] = await once(client, 'message');
    expect(String(greeting)).toBe('hello room-1');
    expect(client.protocol).toBe('room-1');
    client.send('bye');
    const [code, reason] = await once(client, 'close');
    expect([code, String(reason)]).toEqual([4001, 'bye']);
  },
);

test('what browsers take for no protocol reaches the service as it was', async () => {
  const token = 'Bearer a/b:c==';
  const sockets = new WebSocketServer({ noServer: true });
  media.server.removeAllListeners('upgrade');
  media.server.on('upgrade', (request, socket, head) => {
    const said = request.headers['sec-websocket-protocol'];
    delete request.headers['sec-websocket-protocol'];
    sockets.handleUpgrade(request, socket, head, (peer) => peer.send(`hello ${said}`));
  });
  const open = (protocol: string) =>
    new WebSocket(`${host.replace('http', 'ws')}/relay/ws/${media.host}/ws`, [protocol]);
  const client = open(toProtocol(token));
  const [greeting] = await once(client, 'message');
  expect(String(greeting)).toBe(`hello ${token}`);
  client.close();
  const [error] = await once(open(toProtocol('a\r\nb: c')), 'error');
  expect(error.message).toBe('Unexpected server response: 400');
});

test('a plain address is reached securely where that works, and from then on only so', async () => {
  const key = readFileSync(join(import.meta.dirname, 'localhost_for_test.pem'));
  vi.stubEnv('NODE_TLS_REJECT_UNAUTHORIZED', '0');
  const chat = createServer({ key, cert: key }).listen(0, '127.0.0.1');
  await once(chat, 'listening');
  const { port } = chat.address() as AddressInfo;
  new WebSocketServer({ server: chat }).on('connection', (peer) => peer.send('secure'));
  const address = await startHost({ API_URL: 'http://127.0.0.1:1/', STREAM_HOSTS: `127.0.0.1:${port}` });
  const open = () => new WebSocket(`${address.replace('http', 'ws')}/relay/ws/127.0.0.1:${port}/ws`);

  const client = open();
  expect(String((await once(client, 'message'))[0])).toBe('secure');
  client.terminate();
  chat.closeAllConnections();
  chat.close();
  const plain = new WebSocketServer({ port, host: '127.0.0.1' });
  await once(plain, 'listening');
  expect((await once(open(), 'error'))[0].message).toBe('Unexpected server response: 502');
  plain.close();
  vi.unstubAllEnvs();
});

test.each([
  ['unknown hosts', () => `ws/${secret.host}/ws`, 403],
  ['servers that refuse sockets', () => `ws/${media.host}/ws`, 502],
])('no socket to %s', async (_name, path, status) => {
  media.server.removeAllListeners('upgrade');
  const client = new WebSocket(`${host.replace('http', 'ws')}/relay/${path()}`, ['1']);
  const [error] = await once(client, 'error');
  expect(error.message).toBe(`Unexpected server response: ${status}`);
});
