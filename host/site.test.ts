// The built app, asked for by addresses that browsers don't send but others do.
import { once } from 'node:events';
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { type IncomingMessage, request } from 'node:http';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { text } from 'node:stream/consumers';
import fastify from 'fastify';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { readSettings } from './settings';
import { builtSite } from './site';

const FILES = {
  'index.html': '<title></title><head></head>the page',
  'manifest.webmanifest': '{}',
  'service_worker.js': '',
  'assets/1.png': '',
};
const host = fastify();
let folder: string;
let port: number;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'site-'));
  for (const [name, content] of Object.entries(FILES)) {
    await mkdir(dirname(join(folder, name)), { recursive: true });
    await writeFile(join(folder, name), content);
  }
  await host.register(builtSite(folder, readSettings({}).shown));
  port = Number(new URL(await host.listen({ port: 0, host: '127.0.0.1' })).port);
});
afterAll(async () => {
  await host.close();
  await rm(folder, { recursive: true });
});

test.each([
  ['/', 200],
  ['//', 200],
  ['/index.html', 200],
  ['/room/7', 200],
  ['//index.html', 403],
  ['/./index.html', 403],
  ['/assets/..%2findex.html', 403],
  ['/assets/%2e%2e/index.html', 403],
])('no other site can frame what %s answers', async (path, status) => {
  const answer = await get(path);
  expect([answer.status, answer.body.includes('the page')]).toEqual([status, status === 200]);
  if (status === 200) expect(answer.headers['content-security-policy']).toContain("frame-ancestors 'self'");
});

/** Asks for the path as it stands, which `fetch` would tidy up. */
async function get(path: string) {
  const asked = request({ port, path, host: '127.0.0.1', headers: { accept: 'text/html' } }).end();
  const [answer]: IncomingMessage[] = await once(asked, 'response');
  return { status: answer.statusCode, headers: answer.headers, body: await text(answer) };
}
