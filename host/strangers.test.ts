// What clients that mean harm, or lose their network, can't do to the others.
import { once } from 'node:events';
import { connect, type Socket } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import { promisify } from 'node:util';
import { beforeAll, expect, test, vi } from 'vitest';
import { WebSocket, WebSocketServer } from 'ws';
import { serve, startHost } from './servers_for_test';

const asked: (string | undefined)[] = [];
/** What the backend was asked for nobody, as if the host itself wanted it. */
const askedForNobody = new Set<string | undefined>();
const running = new Set<object>();
let backend: Awaited<ReturnType<typeof serve>>;
let host: string;
let port: number;

beforeAll(async () => {
  backend = await serve((request, response) => {
    asked.push(request.url);
    if (!request.headers['x-forwarded-for']) askedForNobody.add(request.url);
    if (request.url === '/v1/refusing') {
      // Reads the beginning, and nothing of the rest.
      request.once('data', () => {
        request.pause();
        response.writeHead(400).end('no such files here');
      });
      return;
    }
    request.resume();
    running.add(response);
    response.on('close', () => running.delete(response));
    if (request.url === '/v1/config') {
      // Slow enough for phones to leave while the host still asks whether it knows the address.
      setTimeout(
        () =>
          response.end(
            JSON.stringify({ url: { imUrl: backend.host, chatUploadUrl: `http://${backend.host}/chat/` } }),
          ),
        50,
      );
    } else if (request.url === '/live.flv') {
      const beat = setInterval(() => response.write('picture '), 1);
      response.on('close', () => clearInterval(beat));
    } else setTimeout(() => response.end(`for ${request.headers.authorization}`), 2);
  });
  const sockets = new WebSocketServer({ noServer: true });
  backend.server.on('upgrade', (request, socket, head) => {
    if (!request.headers['x-forwarded-for']) askedForNobody.add(request.url);
    if (request.url === '/refused') {
      socket.write('HTTP/1.1 403 Forbidden\r\nContent-Length: 0\r\n\r\n');
      return;
    }
    running.add(socket);
    socket.on('close', () => running.delete(socket));
    setTimeout(() => {
      sockets.handleUpgrade(request, socket, head, (peer) => {
        peer.on('error', () => {});
        peer.send('hello');
        peer.on('message', (said) => peer.send(said));
      });
    }, 2);
  });
  const api = `http://${backend.host}/v1/`;
  host = await startHost({
    API_URL: api,
    PUSH_FEED_URL: `${api}vendor/push/feed`,
    WECHAT_TOKEN_URL: `${api}vendor/wechat/access_token`,
  });
  port = Number(new URL(host).port);
});

async function open(text: string): Promise<Socket> {
  const socket = connect(port, '127.0.0.1');
  socket.on('error', () => {});
  await once(socket, 'connect');
  socket.write(text, 'latin1');
  return socket;
}

const lines = (...each: string[]) => [...each, '', ''].join('\r\n');

async function answerFor(token: string) {
  const answer = await fetch(`${host}/api/user`, { headers: { authorization: token } });
  return answer.text();
}

const handshake = (path: string, ...more: string[]) =>
  lines(
    `GET ${path} HTTP/1.1`,
    'Host: a',
    'Connection: Upgrade',
    'Upgrade: websocket',
    'Sec-WebSocket-Version: 13',
    'Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==',
    ...more,
  );

const get = (path: string, ...more: string[]) => lines(`GET ${path} HTTP/1.1`, 'Host: a', ...more);

const post = (path: string, body: string, ...more: string[]) =>
  lines(`POST ${path} HTTP/1.1`, 'Host: a', ...more) + body;

test('1,000 connections dropped at any moment leave everybody else their own answers', async () => {
  const kinds = [
    () => handshake(`/relay/ws/${backend.host}/chat`, 'Sec-WebSocket-Protocol: 1'),
    () => handshake('/relay/ws/unknown.example/chat'),
    () => post('/api/upload', 'the beginning', 'Content-Length: 100000'),
    () => get('/api/user', 'Authorization: dropped'),
    () => get(`/relay/http/${backend.host}/live.flv`),
  ];
  const drop = async (index: number) => {
    const text = kinds[index % kinds.length]();
    const isHalf = index % 6 === 0;
    const socket = await open(isHalf ? text.slice(0, Math.random() * text.length) : text);
    await pause(Math.random() * 12);
    if (Math.random() < 0.5) socket.resetAndDestroy();
    else socket.destroy();
  };
  for (let round = 0; round < 20; round++) {
    const dropped = Array.from({ length: 50 }, (_, index) => drop(round * 50 + index));
    const tokens = Array.from({ length: 5 }, (_, index) => `user ${round}.${index}`);
    const answers = await Promise.all(tokens.map(answerFor));
    expect(answers).toEqual(tokens.map((token) => `for ${token}`));
    await Promise.all(dropped);
  }
  await vi.waitFor(() => expect(running.size).toBe(0), 5_000);
}, 60_000);

test('a connection that asks for thousands of answers at once is ended, and takes none from the others', async () => {
  const socket = await open(get('/api/user', 'Authorization: greedy').repeat(5_000));
  const connections = promisify(backend.server.getConnections.bind(backend.server));
  for (let time = 0; time < 20; time++) {
    expect(await answerFor('ann')).toBe('for ann');
    expect(await connections()).toBeLessThan(300);
  }
  await vi.waitFor(() => expect(socket.closed).toBe(true), 10_000);
}, 20_000);

test("a request hidden in another's body is never asked, whatever the headers say", async () => {
  for (const method of ['GET', 'POST', 'DELETE']) {
    for (const named of ['content-length', 'transfer-encoding', 'content-length, transfer-encoding']) {
      asked.length = 0;
      const hidden = lines('GET /v1/hidden HTTP/1.1', 'Host: a', 'Authorization: somebody else');
      const socket = await open(
        lines(
          `${method} /api/seen HTTP/1.1`,
          'Host: a',
          `Connection: keep-alive, ${named}`,
          `Content-Length: ${hidden.length}`,
        ) + hidden,
      );
      await Promise.race([once(socket, 'data'), pause(500)]);
      const own = await Promise.all(['ann', 'ben', 'cat'].map(answerFor));
      socket.destroy();
      expect(own, `${method} ${named}`).toEqual(['for ann', 'for ben', 'for cat']);
      expect(asked).not.toContain('/v1/hidden');
    }
  }
}, 20_000);

test.each(['/api/../admin', '/api/%2e%2e/admin', '/api/a/..%2f../admin', '/api/..\\admin'])(
  '%s stays below the address of the API',
  async (path) => {
    asked.length = 0;
    const socket = await open(lines(`GET ${path} HTTP/1.1`, 'Host: a'));
    const [answer] = await once(socket, 'data');
    socket.destroy();
    expect(String(answer)).toMatch(/^HTTP\/1.1 400/);
    expect(asked.filter((url) => url?.includes('admin'))).toEqual([]);
  },
);

test('whatever strangers ask for, a user goes on chatting, watching and asking', async () => {
  const known = backend.host;
  const chunked = 'Transfer-Encoding: chunked';
  const json = 'Content-Type: application/json';
  const table: [status: number, request: string][] = [
    [101, handshake(`/relay/ws/${known}/chat`, 'Trailer: x')],
    [101, handshake(`/relay/ws/${known}/chat`, 'Content-Length: 300')],
    [101, handshake(`/relay/ws/${known}/chat`, 'User-Agent: \xff', 'Transfer-Encoding: chunked')],
    [403, handshake(`/relay/ws/${known}/refused`, 'Content-Length: 300')],
    [400, handshake(`/relay/ws/${known}/chat`, 'User-Agent: \0')],
    [403, handshake('/relay/ws/[::1/')],
    [403, handshake(`/relay/ws/${known}%2f@elsewhere/`)],
    [403, handshake('/relay/ws/elsewhere:99999/')],
    [404, handshake('/', 'Sec-WebSocket-Protocol: vite-hmr')],
    [200, get('/api/user', 'Connection: Upgrade', 'Upgrade: h2c')],
    [200, post('/api/user', 'x', 'Connection: Upgrade', 'Upgrade: h2c', 'Content-Length: 1')],
    [403, post(`/relay/http/${known}/live.flv`, 'x', 'Content-Length: 9')],
    [200, post(`/relay/http/${known}/chat/upload`, 'x', 'Content-Length: 1')],
    [403, post(`/relay/http/${known}/chat/upload/../../live.flv`, 'x', 'Content-Length: 1')],
    [403, lines(`PUT /relay/http/${known}/live.flv HTTP/1.1`, 'Host: a')],
    [403, get('/relay/http/[::1/')],
    [403, get('/relay/http/%00/')],
    [400, get(`/relay/http/${known}/%ff`)],
    [400, get(`/relay/http/${known}/..%2f`)],
    [400, get('/api/%')],
    [404, get('//x:99999/')],
    [431, get('/api/user', `X: ${'x'.repeat(20_000)}`)],
    [400, post('/api/user', '0\r\n\r\n', 'Content-Length: 5', chunked)],
    [400, post('/api/user', '0\r\n\r\n', 'Content-Length: 5', 'Content-Length: 6')],
    [400, post('/api/user', 'zz\r\n\r\n', chunked)],
    [417, post('/api/user', '', 'Expect: miracles')],
    [401, post('/voice/mp3', 'x', 'Content-Length: 19000000')],
    [400, post('/wechat/exchange', '['.repeat(1000), 'Content-Length: 1000', json)],
    [413, post('/wechat/exchange', '', 'Content-Length: 100000000', json)],
    [400, '\x16\x03\x01\x02\0'],
  ];

  const chat = new WebSocket(`${host.replace('http', 'ws')}/relay/ws/${known}/chat`);
  const said = vi.fn();
  chat.addEventListener('message', said);
  await vi.waitFor(() => expect(said).toHaveBeenCalledTimes(1));
  const stream = (await fetch(`${host}/relay/http/${known}/live.flv`)).body!.getReader();

  for (const [status, request] of table) {
    const strangers = await Promise.all(Array.from({ length: 5 }, () => open(request)));
    const answers = await Promise.all(strangers.map(async (socket) => String(await once(socket, 'data'))));
    for (const answer of answers) expect(answer, request.slice(0, 200)).toMatch(`HTTP/1.1 ${status} `);
    said.mockClear();
    chat.send('still there?');
    await vi.waitFor(() => expect(said).toHaveBeenCalledTimes(1));
    expect((await stream.read()).done).toBe(false);
    expect(await answerFor('ann')).toBe('for ann');
    for (const socket of strangers) socket.destroy();
  }
  chat.close();
  await stream.cancel();
  await vi.waitFor(() => expect(running.size).toBe(0), 5_000);
}, 30_000);

test('a refused socket is ended, whether its phone hangs up or not', async () => {
  const socket = await open(handshake('/', 'Sec-WebSocket-Protocol: vite-hmr'));
  socket.resume();
  await once(socket, 'close');
});

test('whatever a caller has the host ask, is asked for that caller, also for one who has left', async () => {
  const user = 'Authorization: token';
  const address = encodeURIComponent(`http://${backend.host}/web-page`);
  const requests = {
    '/web-page': get(`/web-page?address=${address}`),
    '/v1/any': get('/api/any', 'Connection: x-forwarded-for', 'X-Forwarded-For:'),
    '/relayed': get(`/relay/http/${backend.host}/relayed`),
    '/v1/vendor/push/feed': get('/push/events'),
    '/v1/user': post('/voice/mp3', 'x', 'Content-Length: 1', user),
    '/v1/vendor/wechat/access_token': post(
      '/wechat/exchange',
      '{"code":"1"}',
      'Content-Length: 12',
      'Content-Type: application/json',
    ),
    '/chat': handshake(`/relay/ws/${backend.host}/chat`),
  };
  for (const [path, request] of Object.entries(requests)) {
    asked.length = 0;
    const socket = await open(request);
    if (path !== '/chat') await vi.waitFor(() => expect(asked.join()).toContain(path));
    else await once(socket, 'data');
    socket.destroy();
    for (let time = 0; time < 5; time++) {
      const leaving = await open(request);
      await pause(time / 2);
      leaving.resetAndDestroy();
    }
  }
  await pause(100);
  // The host's own questions.
  expect([...askedForNobody]).toEqual(['/v1/config', '/v1/live/list?page=1&num=100']);
});

test('a body that the backend refuses unread holds nobody up, and its sender hears why', async () => {
  for (const size of [300, 300_000, 9_000_000]) {
    const sent = { method: 'POST', body: new Uint8Array(size) };
    const refusals = await Promise.all(Array.from({ length: 5 }, () => fetch(`${host}/api/refusing`, sent)));
    expect(await Promise.all(refusals.map((answer) => answer.text()))).toEqual(
      Array.from({ length: 5 }, () => 'no such files here'),
    );
    const tokens = Array.from({ length: 10 }, (_, index) => `after ${size}.${index}`);
    expect(await Promise.all(tokens.map(answerFor))).toEqual(tokens.map((token) => `for ${token}`));
  }
});

test('on the connection of a body that was refused halfway, the next request is answered', async () => {
  const socket = await open(post('/api/refusing', 'x'.repeat(100_000), 'Content-Length: 300000'));
  expect(String(await once(socket, 'data'))).toContain('HTTP/1.1 400');
  socket.write('x'.repeat(200_000) + get('/api/user', 'Authorization: next'));
  await vi.waitFor(async () => expect(String(await once(socket, 'data'))).toContain('for next'));
  socket.destroy();
});
