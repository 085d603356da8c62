import { execFile } from 'node:child_process';
import { once } from 'node:events';
import { existsSync } from 'node:fs';
import { readFile, writeFile } from 'node:fs/promises';
import { connect } from 'node:net';
import { promisify } from 'node:util';
import fastify from 'fastify';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { SignedIn } from '../signed_in';
import { serve } from '../servers_for_test';
import { MediaWork } from './media_work';

const host = fastify({ forceCloseConnections: true });
let address: string;
/** Where the latest bodies were kept. */
const folders: string[] = [];
/** Long pieces of work begun. */
let working = 0;

beforeAll(async () => {
  const backend = await serve(({ headers }, response) => {
    const isKnown = headers.authorization?.startsWith('user');
    response.writeHead(isKnown ? 200 : 401).end(JSON.stringify({ id: headers.authorization }));
  });
  const media = new MediaWork(host, new SignedIn(`http://${backend.host}/`));
  const limits = { largest: 1000, longest: 1_000 };
  media.post('/echo', limits, async ({ file, user }) => {
    folders.push(file);
    await writeFile(`${file}.txt`, `${user}: ${await readFile(file, 'utf8')}`);
    return { file: `${file}.txt`, type: 'text/plain' };
  });
  media.post('/busy', limits, async ({ file, signal }) => {
    folders.push(file);
    await once(signal, 'abort');
    return { file, type: 'text/plain' };
  });
  const forSounds = { largest: 10_000, longest: 10_000 };
  const ring = { read: ['-stream_loop', '-1', '-re'], write: ['-t', '600'] };
  media.post('/long', { ...forSounds, longest: 60_000 }, async ({ make }) => {
    working++;
    return { file: await make('long.mp3', ring), type: 'audio/mpeg' };
  });
  media.post('/short', forSounds, async ({ make }) => ({
    file: await make('short.mp3', { write: [] }),
    type: 'audio/mpeg',
  }));
  address = await host.listen({ port: 0, host: '127.0.0.1' });
});
afterAll(() => host.close());

const send = (to: string, body: string | Uint8Array<ArrayBuffer>, user = 'user 1') =>
  fetch(address + to, { method: 'POST', headers: { authorization: user }, body });

test('the answer is made of the file that was sent, which is then deleted', async () => {
  const answer = await send('/echo', 'hello');
  expect(await answer.text()).toBe('user 1: hello');
  await vi.waitFor(() => expect(existsSync(folders.pop() ?? '')).toBe(false));
});

test.each([
  ['nobody', 'hello', 401],
  ['user 1', 'x'.repeat(1001), 413],
])('%s may not send that: %i', async (user, body, status) => {
  expect((await send('/echo', body, user)).status).toBe(status);
});

test('a length that nobody was told of is limited too', async () => {
  const body = new ReadableStream({
    pull: (controller) => controller.enqueue(new Uint8Array(400)),
  });
  const request = { method: 'POST', headers: { authorization: 'user 1' }, body, duplex: 'half' };
  expect((await fetch(`${address}/echo`, request)).status).toBe(413);
});

test('a user has two under way at most, and those end when the phone leaves or its time is over', async () => {
  const phone = connect(Number(new URL(address).port), '127.0.0.1');
  phone.write('POST /busy HTTP/1.1\r\nHost: a\r\nAuthorization: user 2\r\nContent-Length: 1\r\n\r\nx');
  await vi.waitFor(() => expect(folders).toHaveLength(1));
  const trickling = connect(Number(new URL(address).port), '127.0.0.1');
  trickling.on('error', () => {});
  trickling.write('POST /busy HTTP/1.1\r\nHost: a\r\nAuthorization: user 2\r\nContent-Length: 9\r\n\r\nx');
  await vi.waitFor(async () => expect((await send('/echo', '', 'user 2')).status).toBe(429));
  expect((await send('/echo', '', 'user 3')).status).toBe(200);

  phone.destroy();
  await vi.waitFor(async () => expect((await send('/echo', '', 'user 2')).status).toBe(200));
  expect(existsSync(folders[0])).toBe(false);
  await once(trickling, 'close');
});

test('what is done in no time never waits for what takes long', async () => {
  const options = '-loglevel fatal -f lavfi -i sine=duration=0.1 -c:a libopus -f ogg pipe:1'.split(' ');
  const { stdout } = await promisify(execFile)('ffmpeg', options, { encoding: 'buffer' });
  const sound = new Uint8Array(stdout);
  const leaving = new AbortController();
  for (const user of ['user 4', 'user 4', 'user 5', 'user 5']) {
    const request = { method: 'POST', headers: { authorization: user }, body: sound, signal: leaving.signal };
    fetch(`${address}/long`, request).catch(() => {});
  }
  await vi.waitFor(() => expect(working).toBe(4));
  expect((await send('/short', sound, 'user 6')).status).toBe(200);
  leaving.abort();
});
