// The media server as strangers meet it, while somebody broadcasts and somebody watches.
import { fork, spawn } from 'node:child_process';
import { once } from 'node:events';
import { connect } from 'node:net';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { freePorts } from '../scripts/free_ports';
import { publishFolder } from './publish_address';
import { settings } from './settings';

/**
 * Filled in before the tests, once free ports are known. Functions below read it when they are
 * called.
 */
const ports = { rtmp: 0, flv: 0 };
/**
 * Each process adds its own ending as soon as it is started.
 */
const endings: (() => unknown)[] = [];
const news: unknown[] = [];
let server: ReturnType<typeof fork>;
let site: string;

beforeAll(async () => {
  const first = await freePorts(2);
  Object.assign(ports, { rtmp: first, flv: first + 1 });
  site = `http://127.0.0.1:${ports.flv}`;
  // A forked child has a channel to its parent, which is how its news arrives. It gets the same
  // publishing secret, so that folders worked out here are the ones it accepts.
  server = fork(new URL('./media_server.ts', import.meta.url), {
    execArgv: ['--import', 'tsx'],
    env: {
      ...process.env,
      PORT_RTMP: `${ports.rtmp}`,
      PORT_FLV: `${ports.flv}`,
      PUBLISH_SECRET: settings.publishSecret,
    },
  });
  endings.push(() => server.kill('SIGKILL'));
  server.on('message', (each) => news.push(each));
  // Until the server listens, fetch fails and is tried again. Then the bare address answers 404,
  // as it names no stream.
  await vi.waitFor(async () => expect((await fetch(site)).status).toBe(404), 60_000);
  const camera = broadcast(`${publishFolder('777')}/777`);
  endings.push(() => camera.kill('SIGKILL'));
  await vi.waitFor(() => expect(news).toContainEqual({ name: '777', event: 'begun' }), 30_000);
}, 120_000);

function broadcast(to: string) {
  // The command is split at spaces, so no argument may contain one. With -re the picture is sent
  // at its natural pace, and it goes on until the process is killed.
  const picture = '-nostdin -loglevel fatal -re -f lavfi -i testsrc=size=64x64:rate=15 -c:v libx264 -g 15';
  return spawn('ffmpeg', `${picture} -f flv rtmp://127.0.0.1:${ports.rtmp}/${to}`.split(' '));
}

afterAll(() => endings.forEach((end) => end()));

test('nobody takes a stream off the air, or ends the server with a name', async () => {
  // This viewer stays connected throughout, as the witness that the stream goes on.
  const viewer = (await fetch(`${site}/live/777.flv`)).body!.getReader();
  await viewer.read();

  for (const path of [
    '/',
    '/live',
    '/live/',
    '/live/%20',
    '/live/%20.flv',
    '/live/a.b.flv',
    '/live/777.flv',
  ]) {
    for (const method of ['POST', 'PUT', 'DELETE']) {
      expect((await fetch(site + path, { method, body: 'FLV' })).status).toBe(404);
    }
    // The real stream is left out, because a plain GET of it is answered.
    if (path !== '/live/777.flv') expect((await fetch(site + path)).status).toBe(404);
    for (const protocol of ['publisher', 'post', 'viewer']) {
      // The server has no listener for upgrades, so the handshake gets an ordinary answer and the
      // client reports an error.
      const socket = new WebSocket(site.replace('http', 'ws') + path, [protocol]);
      await once(socket, 'error');
    }
  }

  const strangers = ['live/778', `${publishFolder('777')}/778`, `${publishFolder('777')}/777?a/778`];
  // Each ffmpeg has to give up by itself once it is turned away.
  await Promise.all(strangers.map((address) => once(broadcast(address), 'close')));
  expect(news.filter((each) => JSON.stringify(each).includes('778'))).toEqual([]);

  const hello = Buffer.alloc(1 + 2 * 1536, 3);
  // The header claims a message of 16,777,215 bytes, above the 4 MiB that the server allows,
  // though just one byte follows.
  const longMessage = Buffer.from([3, 0, 0, 0, 255, 255, 255, 9, 0, 0, 0, 0, 1]);
  // Incoming data has to be drained, or the close would not be noticed.
  const publisher = connect(ports.rtmp, '127.0.0.1').resume();
  publisher.write(Buffer.concat([hello, longMessage]));
  await once(publisher, 'close');

  // Longer than the server keeps the name of a stream that has broken off.
  await new Promise((resolve) => setTimeout(resolve, 2_500));
  expect((await viewer.read()).done).toBe(false);
  expect(server.exitCode).toBe(null);
  expect(news).not.toContainEqual({ name: '777', event: 'ended' });
  await viewer.cancel();
}, 30_000);
