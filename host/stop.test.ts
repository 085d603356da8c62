import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { Agent, type IncomingMessage, get } from 'node:http';
import { expect, test, vi } from 'vitest';
import { WebSocket, WebSocketServer } from 'ws';
import { ON_AIR, PUBLISH_PATH, READY_MADE } from '../app/platform/publish_protocol';
import { freePorts } from '../scripts/free_ports';
import { createHost } from './server';
import { serve } from './servers_for_test';
import { readSettings } from './settings';
import { stopper } from './stop';

async function start(backend: string) {
  const host = await createHost(readSettings({ API_URL: `http://${backend}/` }), async () => {});
  const stop = stopper(host);
  return { stop, address: await host.listen({ port: 0, host: '127.0.0.1' }) };
}

test('a proxy that keeps its connections is told to use them no more, and none of its requests is cut off', async () => {
  const backend = await serve((_request, response) => void setTimeout(() => response.end('done'), 300));
  const { stop, address } = await start(backend.host);
  const agent = new Agent({ keepAlive: true });
  const ask = async () => {
    const [answer]: IncomingMessage[] = await once(get(`${address}/api/slow`, { agent }), 'response');
    await once(answer.resume(), 'end');
    return answer.headers.connection;
  };
  await Promise.all([ask(), ask()]);
  const asked = ask();
  await new Promise((resolve) => setTimeout(resolve, 100));
  const stopped = stop();
  expect(await Promise.all([asked, ask()])).toEqual(['close', 'close']);
  await stopped;
  agent.destroy();
});

test('who is hung up on doesn’t come back to the host that stops, not even over connections that a proxy keeps', async () => {
  const backend = await serve(({ url }, response) => {
    const config = JSON.stringify({ url: { imUrl: backend.host } });
    setTimeout(() => response.end(config), url === '/slow' ? 1500 : 0);
  });
  new WebSocketServer({ server: backend.server });
  const { stop, address } = await start(backend.host);
  const agent = new Agent({ keepAlive: true });
  const ask = async (path: string) => {
    const [answer]: IncomingMessage[] = await once(get(`${address}/api/${path}`, { agent }), 'response');
    await once(answer.resume(), 'end');
  };
  const dial = () => new WebSocket(`${address.replace('http', 'ws')}/relay/ws/${backend.host}/ws`, { agent });
  await Promise.all([ask('quick'), ask('quick'), ask('quick')]);
  const chat = dial();
  await once(chat, 'open');
  const asked = ask('slow');
  await new Promise((resolve) => setTimeout(resolve, 100));
  const stopped = stop();
  await once(chat, 'close');
  await expect(once(dial(), 'open')).rejects.toThrow('socket hang up');
  await asked;
  await stopped;
  agent.destroy();
});

test('viewers hear that a broadcast pauses before their connections end', async () => {
  const media = `rtmp://127.0.0.1:${await freePorts(1)}/live`;
  const backend = await serve(({ url = '' }, response) => {
    const answers: Record<string, object> = {
      '/user': { id: 'anchor' },
      '/room?roomId=anchor': { pushUrl: media },
      '/config': { url: { imUrl: backend.host, pullUrl: 'http://127.0.0.1/live/' } },
    };
    response.end(JSON.stringify(answers[url] ?? 'ok'));
    if (url === '/room/pause') setTimeout(() => chats.clients.forEach((viewer) => viewer.send('pause')), 200);
  });
  const chats = new WebSocketServer({ server: backend.server });
  const { stop, address } = await start(backend.host);
  const server = spawn(
    'ffmpeg',
    `-nostdin -loglevel fatal -listen 1 -analyzeduration 0 -i ${media}/anchor -c copy -f null -`.split(' '),
  );
  const sockets = address.replace('http', 'ws');
  const phone = new WebSocket(`${sockets}${PUBLISH_PATH}?${READY_MADE}`, ['publish', 'token.YW5jaG9y']);
  await once(phone, 'open');
  const camera = spawn('ffmpeg', [
    ...'-nostdin -loglevel fatal -re -f lavfi -i testsrc=size=64x64:rate=15 -f lavfi -i sine'.split(' '),
    ...'-c:v libx264 -pix_fmt yuv420p -g 15 -c:a libopus -f matroska -live 1 pipe:1'.split(' '),
  ]);
  camera.stdout.on('data', (part: Buffer) => phone.send(part));
  phone.once('close', () => camera.kill());
  expect(String((await once(phone, 'message'))[0])).toBe(ON_AIR);

  const viewer = new WebSocket(`${sockets}/relay/ws/${backend.host}/ws`);
  await once(viewer, 'open');
  const order: string[] = [];
  viewer.on('message', (word) => order.push(String(word)));
  viewer.on('close', () => order.push('close'));
  await stop();
  await vi.waitFor(() => expect(order).toEqual(['pause', 'close']));
  server.kill();
}, 60_000);
