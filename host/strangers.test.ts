// What clients that mean harm, or lose their network, can't do to the others.
import { once } from 'node:events';
import { connect, type Socket } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import { beforeAll, expect, test, vi } from 'vitest';
import { WebSocketServer } from 'ws';
import { serve, startHost } from './servers_for_test';

const asked: (string | undefined)[] = [];
const running = new Set<object>();
let backend: Awaited<ReturnType<typeof serve>>;
let host: string;
let port: number;

beforeAll(async () => {
  backend = await serve((request, response) => {
    asked.push(request.url);
    request.resume();
    running.add(response);
    response.on('close', () => running.delete(response));
    if (request.url === '/v1/config') {
      // Slow enough for phones to leave while the host still asks whether it knows the address.
      setTimeout(() => response.end(JSON.stringify({ url: { imUrl: backend.host } })), 50);
    } else if (request.url === '/live.flv') {
      const beat = setInterval(() => response.write('picture '), 1);
      response.on('close', () => clearInterval(beat));
    } else setTimeout(() => response.end(`for ${request.headers.authorization}`), 2);
  });
  const sockets = new WebSocketServer({ noServer: true });
  backend.server.on('upgrade', (request, socket, head) => {
    running.add(socket);
    socket.on('close', () => running.delete(socket));
    setTimeout(() => {
      sockets.handleUpgrade(request, socket, head, (peer) => {
        peer.on('error', () => {});
        peer.send('hello');
      });
    }, 2);
  });
  host = await startHost({ API_URL: `http://${backend.host}/v1/` });
  port = Number(new URL(host).port);
});

async function open(text: string): Promise<Socket> {
  const socket = connect(port, '127.0.0.1');
  socket.on('error', () => {});
  await once(socket, 'connect');
  socket.write(text);
  return socket;
}

const lines = (...each: string[]) => [...each, '', ''].join('\r\n');

async function answerFor(token: string) {
  const answer = await fetch(`${host}/api/user`, { headers: { authorization: token } });
  return answer.text();
}

test('1,000 connections dropped at any moment leave everybody else their own answers', async () => {
  const handshake = (to: string) =>
    lines(
      `GET /relay/ws/${to}/chat HTTP/1.1`,
      'Host: a',
      'Connection: Upgrade',
      'Upgrade: websocket',
      'Sec-WebSocket-Version: 13',
      'Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==',
      'Sec-WebSocket-Protocol: 1',
    );
  const kinds = [
    () => handshake(backend.host),
    () => handshake('unknown.example'),
    () => `${lines('POST /api/upload HTTP/1.1', 'Host: a', 'Content-Length: 100000')}the beginning`,
    () => lines('GET /api/user HTTP/1.1', 'Host: a', 'Authorization: dropped'),
    () => lines(`GET /relay/http/${backend.host}/live.flv HTTP/1.1`, 'Host: a'),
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
    expect(asked).toEqual([]);
  },
);
