// @vitest-environment jsdom
// Uploads: a slow one arrives, one that stands still is given up.
import { once } from 'node:events';
import { type ServerResponse, createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { send } from './transport';

let received = { type: '', body: '' };
let answer: (response: ServerResponse) => void;
const server = createServer(async (request, response) => {
  response.setHeader('access-control-allow-origin', '*');
  received = { type: String(request.headers['content-type']), body: await text(request) };
  answer(response);
});
let url: string;

beforeAll(async () => {
  server.listen(0, '127.0.0.1');
  await once(server, 'listening');
  url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/upload`;
});
afterAll(() => {
  server.closeAllConnections();
  server.close();
});

const upload = () => {
  const body = new FormData();
  body.set('file', new Blob(['content']), 'a.txt');
  return send({ method: 'POST', url, headers: {}, body });
};

test('a file is sent as a form, and its answer comes back', async () => {
  answer = (response) => response.writeHead(200, { 'content-type': 'application/json' }).end('{"url":"a"}');
  const reply = await upload();
  expect([reply?.status, await reply?.body.text()]).toEqual([200, '{"url":"a"}']);
  expect(received.type).toMatch(/^multipart\/form-data; boundary/);
  expect(received.body).toContain('content');
});

test('the minute of patience begins anew with every part that moves', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const request = vi.spyOn(XMLHttpRequest.prototype, 'send').mockImplementation(() => {});
  const settled = vi.fn();
  void upload().then(settled);
  const [sending] = request.mock.contexts;
  if (!(sending instanceof XMLHttpRequest)) throw new Error('nothing was sent');
  for (let minute = 0; minute < 3; minute += 1) {
    await vi.advanceTimersByTimeAsync(59_000);
    sending.upload.dispatchEvent(new ProgressEvent('progress', { loaded: minute }));
  }
  expect(settled).not.toHaveBeenCalled();
  const abort = vi.spyOn(XMLHttpRequest.prototype, 'abort');
  await vi.advanceTimersByTimeAsync(60_000);
  expect(abort).toHaveBeenCalledOnce();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('what is urgent leaves the phone on a connection that has just answered, or not at all', async () => {
  const dead = new DOMException('Nobody answers', 'TimeoutError');
  const request = vi.spyOn(globalThis, 'fetch').mockRejectedValue(dead);
  const urgent = { method: 'PUT', url: '/api/room/finish', headers: {}, isUrgent: true };
  expect(await send(urgent)).toBeNull();
  expect(new Set(request.mock.calls.map(([address]) => address))).toEqual(new Set(['/']));
  // The old connection is dead, a new one isn't.
  request.mockImplementation(async () => new Response('ok')).mockRejectedValueOnce(dead);
  expect((await send(urgent))?.status).toBe(200);
  const asked = request.mock.calls.slice(-2).map(([address, options]) => [address, options?.credentials]);
  // Only requests without credentials share their connections.
  expect(asked).toEqual([
    ['/', 'omit'],
    ['/api/room/finish', 'omit'],
  ]);
  vi.restoreAllMocks();
});
