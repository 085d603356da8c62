// With a certificate, browsers get HTTP/2: requests share one connection, of which HTTP/1.1 allows six to all windows.
import { once } from 'node:events';
import { connect, constants } from 'node:http2';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { setTimeout as pause } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { WebSocket, WebSocketServer } from 'ws';
import { createHost } from './server';
import { serve, startHost } from './servers_for_test';
import { readSettings } from './settings';
import { stopper } from './stop';

// Key and certificate of nobody.
const TLS = join(import.meta.dirname, 'localhost_for_test.pem');

test('requests come over HTTP/2, sockets over HTTP/1.1', async () => {
  let underWay = 0;
  let most = 0;
  const backend = await serve(async (request, response) => {
    if (request.url === '/refused') {
      request.once('data', () => {
        request.pause();
        response.writeHead(400).end();
      });
      return;
    }
    most = Math.max(most, ++underWay);
    response.on('close', () => underWay--);
    if (request.url === '/x' && request.method === 'GET') await pause(1_000);
    const config = { url: { imUrl: backend.host } };
    // Those that are given up break off.
    const body = await text(request).catch(() => '');
    response.end(request.url === '/config' ? JSON.stringify(config) : `got ${body}`);
  });
  new WebSocketServer({ server: backend.server }).on('connection', (peer) => peer.send('hello'));
  const host = await startHost({ API_URL: `http://${backend.host}/`, TLS_KEY: TLS, TLS_CERT: TLS });

  const phone = connect(host, { rejectUnauthorized: false });
  const answers = ['a', 'b'].map((body) => {
    const request = phone.request({ ':method': 'POST', ':path': '/api/x', 'content-type': 'text/plain' });
    request.end(body);
    return text(request);
  });
  expect(await Promise.all(answers)).toEqual(['got a', 'got b']);

  // An upload that is refused unread comes to its end, and leaves the connection to the others.
  const upload = phone.request({ ':method': 'POST', ':path': '/api/refused', 'content-type': 'audio/mp4' });
  upload.end(Buffer.alloc(3e6));
  const [{ ':status': status }] = await once(upload, 'response');
  expect(status).toBe(400);
  upload.resume();
  await once(upload, 'close');

  // Of requests that are given up at once, the backend gets no more than of others. Too many end the connection. A
  // busy machine takes so long for them all that the first are over before the last are asked.
  const end = Date.now() + 700;
  phone.on('error', () => {});
  for (let time = 0; time < 50 && !phone.destroyed && Date.now() < end; time++) {
    const given = Array.from({ length: 20 }, () =>
      phone.request({ ':path': '/api/x' }).on('error', () => {}),
    );
    await pause(2);
    for (const request of given) request.close(constants.NGHTTP2_CANCEL);
  }
  await pause(500);
  expect(most).toBeLessThan(300);
  phone.destroy();

  const socket = new WebSocket(`${host.replace('https', 'wss')}/relay/ws/${backend.host}/ws`, {
    rejectUnauthorized: false,
  });
  const [greeting] = await once(socket, 'message');
  expect(String(greeting)).toBe('hello');
  socket.terminate();
});

test('a host that ends answers who waits, and waits for no stream', async () => {
  const backend = await serve(({ url }, response) => {
    if (url === '/slow') setTimeout(() => response.end('done'), 1_500);
    else response.write('first');
  });
  const feed = `http://${backend.host}/feed`;
  const env = { API_URL: `http://${backend.host}/`, PUSH_FEED_URL: feed, TLS_KEY: TLS, TLS_CERT: TLS };
  const host = await createHost(readSettings(env), async () => {});
  const stop = stopper(host);
  const phone = connect(await host.listen({ port: 0, host: '127.0.0.1' }), { rejectUnauthorized: false });
  const stream = phone.request({ ':path': '/push/events' });
  const ended = once(stream, 'close');
  await once(stream, 'response');
  const answer = text(phone.request({ ':path': '/api/slow' }));
  await pause(500);
  const begun = Date.now();
  await stop();
  expect(Date.now() - begun).toBeLessThan(15_000);
  expect(await answer).toBe('done');
  await ended;
}, 40_000);
