// The host as a process of its own, with a page in place of the app.
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { fileURLToPath } from 'node:url';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { WebSocket, WebSocketServer } from 'ws';
import { freePorts } from '../scripts/free_ports';
import { serve } from './servers_for_test';

// Each starts a process, which takes its time on a busy machine.
vi.setConfig({ testTimeout: 90_000 });

let folder: string;
const started: ChildProcess[] = [];

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'host-'));
  await mkdir(join(folder, 'dist/app/assets'), { recursive: true });
  for (const name of ['index.html', 'service_worker.js', 'manifest.webmanifest']) {
    await writeFile(join(folder, 'dist/app', name), '{}');
  }
});

afterAll(async () => {
  for (const host of started) host.kill('SIGKILL');
  await rm(folder, { recursive: true });
});

function start(env: Record<string, string>, cwd = folder) {
  const main = fileURLToPath(new URL('./main.ts', import.meta.url));
  const host = spawn(process.execPath, ['--import', import.meta.resolve('tsx'), main], {
    cwd,
    env: { PATH: process.env.PATH, ...env },
  });
  started.push(host);
  return host;
}

test('tells of a fault once and without its secrets; told to end, it finishes what is under way and lets go of its port', async () => {
  const backend = await serve((request, response) => {
    if (request.url === '/config') response.end(JSON.stringify({ url: { imUrl: backend.host } }));
    else if (request.url === '/slow') setTimeout(() => response.end('done'), 3_000);
    else if (request.url === '/endless') response.write('first');
    else request.socket.destroy();
  });
  new WebSocketServer({ server: backend.server });
  const port = await freePorts(1);
  const host = start({
    PORT: `${port}`,
    API_URL: `http://${backend.host}/`,
    VIDEO_SIGN_KEY: 'key',
  });
  const told = text(host.stdout);
  const address = `http://127.0.0.1:${port}`;
  await vi.waitFor(async () => expect((await fetch(`${address}/health`)).status).toBe(200), 60_000);

  for (let time = 0; time < 3; time++) {
    const headers = { authorization: 'secret' };
    expect((await fetch(`${address}/api/broken?token=secret`, { headers })).status).toBe(502);
    const stream = `${address}/relay/http/cdn-${time}.example/live.flv?token=secret`;
    expect((await fetch(stream, { headers })).status).toBe(403);
  }

  const chat = new WebSocket(`ws://127.0.0.1:${port}/relay/ws/${backend.host}/chat`);
  await once(chat, 'open');
  const stream = await fetch(`${address}/relay/http/${backend.host}/endless`);
  const order: string[] = [];
  const ends = [
    once(chat, 'close').then(() => order.push('chat')),
    stream.text().catch(() => order.push('stream')),
    fetch(`${address}/api/slow`).then(async (answer) => order.push(await answer.text())),
  ];
  // Started by npm, it is told twice.
  for (let time = 0; time < 2; time++) {
    await new Promise((resolve) => setTimeout(resolve, 500));
    host.kill();
  }
  const [status] = await once(host, 'exit');
  await Promise.all(ends);
  expect(status).toBe(0);
  expect(order.toSorted()).toEqual(['chat', 'done', 'stream']);
  expect(order[0]).toBe('chat');
  await expect(fetch(address)).rejects.toThrow();

  const lines = (await told).trim().split('\n');
  const faults = ['"response errored"', '"host":"cdn-0.example"'];
  expect(lines).toEqual(['host ready', ...faults.map((fault) => expect.stringContaining(fault))]);
  expect(lines.join()).not.toContain('secret');
});

test.each([
  ['a port that is taken', 'PORT', async () => ({ PORT: (await serve(() => {})).host.split(':')[1] })],
  ['no key beside a real backend', 'VIDEO_SIGN_KEY', async () => ({ API_URL: 'https://backend.test/' })],
  ['a wrong setting', 'API_URL', async () => ({ API_URL: 'backend.test' })],
  ['no built app', 'dist/app', async () => ({}), tmpdir()],
])('%s is told in one line', async (_name, word, env, cwd?: string) => {
  const host = start({ PORT: `${await freePorts(1)}`, ...(await env()) }, cwd);
  const [told, [status]] = await Promise.all([text(host.stderr), once(host, 'exit')]);
  expect(status).toBe(1);
  expect(told.trim().split('\n')).toEqual([expect.stringContaining(word)]);
});
