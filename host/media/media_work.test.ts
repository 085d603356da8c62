import { execFile } from 'node:child_process';
import { once } from 'node:events';
import { existsSync } from 'node:fs';
import { readFile, rm, writeFile } from 'node:fs/promises';
import { connect } from 'node:net';
import { dirname } from 'node:path';
import { promisify } from 'node:util';
import fastify from 'fastify';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { SignedIn } from '../signed_in';
import { serve } from '../servers_for_test';
import { isDone, startFfmpeg } from './ffmpeg';
import { MediaWork } from './media_work';

const host = fastify({ forceCloseConnections: true });
let address: string;
/** Where the latest bodies were kept. */
const folders: string[] = [];
/** Has the answer wait until nobody does any more. */
const WAIT = 'w';
/** Whose work has no end. */
const GREEDY = 'user without end';
/** How much of that has begun. */
let working = 0;

beforeAll(async () => {
  const backend = await serve(({ headers }, response) => {
    const isKnown = headers.authorization?.startsWith('user');
    response.writeHead(isKnown ? 200 : 401).end(JSON.stringify({ id: headers.authorization }));
  });
  const media = new MediaWork(host, new SignedIn(`http://${backend.host}/`));
  const limits = { largest: 1000, longest: 1_000, plays: 60 };
  media.post('/echo', limits, async ({ file, user, signal }) => {
    folders.push(file);
    const said = await readFile(file, 'utf8');
    if (said === WAIT) await once(signal, 'abort');
    await writeFile(`${file}.txt`, `${user}: ${said}`);
    return { file: `${file}.txt`, type: 'text/plain' };
  });
  const endless = { read: ['-stream_loop', '-1', '-re'], write: ['-t', '600'] };
  for (const [url, name, plays] of [
    ['/sound', 'sound.mp3', 60],
    ['/other', 'sound.mp3', 60],
    ['/clip', 'clip.webm', 600],
  ] as const) {
    media.post(url, { largest: 10_000, longest: 30_000, plays }, async ({ make, user }) => {
      if (user.startsWith(GREEDY)) working++;
      const options = user.startsWith(GREEDY) ? endless : { write: [] };
      return { file: await make(name, options), type: 'audio/mpeg' };
    });
  }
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
  phone.write(`POST /echo HTTP/1.1\r\nHost: a\r\nAuthorization: user 2\r\nContent-Length: 1\r\n\r\n${WAIT}`);
  await vi.waitFor(() => expect(folders).toHaveLength(1));
  const trickling = connect(Number(new URL(address).port), '127.0.0.1');
  trickling.on('error', () => {});
  trickling.write('POST /echo HTTP/1.1\r\nHost: a\r\nAuthorization: user 2\r\nContent-Length: 9\r\n\r\nx');
  await vi.waitFor(async () => expect((await send('/echo', '', 'user 2')).status).toBe(429));
  expect((await send('/echo', '', 'user 3')).status).toBe(200);

  phone.destroy();
  await vi.waitFor(async () => expect((await send('/echo', '', 'user 2')).status).toBe(200));
  expect(existsSync(folders[0])).toBe(false);
  await once(trickling, 'close');
});

test('a body that trickles is given up once it should have kept pace', async () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  const phone = connect(Number(new URL(address).port), '127.0.0.1');
  phone.write('POST /sound HTTP/1.1\r\nHost: a\r\nAuthorization: user 7\r\nContent-Length: 5000\r\n\r\n');
  const drops = setInterval(() => {
    vi.advanceTimersByTime(61_000);
    phone.write('x');
  }, 20);
  expect(String(await once(phone, 'data'))).toContain('HTTP/1.1 408');
  clearInterval(drops);
  phone.destroy();
  vi.useRealTimers();
});

async function record(options: string) {
  const { stdout } = await promisify(execFile)('ffmpeg', `-loglevel fatal ${options} pipe:1`.split(' '), {
    encoding: 'buffer',
  });
  return new Uint8Array(stdout);
}

/** Resolves once all of them wait or work, which goes on until they leave. */
async function begin(to: string, body: Uint8Array<ArrayBuffer>, leaving: AbortController, users: string[]) {
  const before = working;
  for (const user of users) {
    const headers = { authorization: GREEDY + user };
    fetch(address + to, { method: 'POST', headers, body, signal: leaving.signal }).catch(() => {});
  }
  await vi.waitFor(() => expect(working).toBe(before + users.length), 10_000);
}

test('who sends much waits, and nobody else, least of all at another address', async () => {
  const sound = await record('-f lavfi -i sine=duration=0.1 -c:a libopus -f ogg');
  const leaving = new AbortController();
  await begin('/sound', sound, leaving, ['1', '1', '2', '2']);
  expect((await send('/sound', sound, 'user 6')).status).toBe(200);
  await begin('/sound', sound, leaving, ['3', '4']);
  expect((await send('/other', sound, 'user 6')).status).toBe(200);
  leaving.abort();
});

test('long clips never take all turns', async () => {
  const clip = (seconds: number) =>
    record(`-f lavfi -i color=s=16x16:r=1/${seconds} -frames:v 2 -c:v libvpx -f webm`);
  const leaving = new AbortController();
  await begin('/clip', await clip(150), leaving, ['1', '2', '3', '4']);
  expect((await send('/clip', await clip(1), 'user 6')).status).toBe(200);
  leaving.abort();
});

test('a few bytes that claim to play for hours are refused', async () => {
  const clip = await record('-f lavfi -i color=s=16x16:r=1/39600 -frames:v 2 -c:v libvpx -f webm');
  const answer = await send('/sound', clip);
  expect([answer.status, await answer.json()]).toMatchObject([400, { message: '文件时长超出上限！' }]);
});

test.each(['SIGTERM', 'SIGKILL'] as const)(
  'a recording isn’t to blame where somebody else ends ffmpeg by %s',
  async (end) => {
    const { signal } = new AbortController();
    const write = ['-progress', 'pipe:1', '-f', 'null', '-'];
    const ffmpeg = startFfmpeg({ from: 'pipe:0', write, signal });
    ffmpeg.stdin.write(await record('-f lavfi -i sine=duration=20 -c:a libopus -f ogg'));
    await once(ffmpeg.stdout, 'data');
    ffmpeg.kill(end);
    // Since version 7, ffmpeg ends on SIGTERM only once it waits for nothing more to read.
    ffmpeg.stdin.end();
    await expect(isDone(ffmpeg)).rejects.toMatchObject({ statusCode: 503 });
  },
);

test('a system that clears its temporary files away ends nothing for good', async () => {
  await send('/echo', 'hello');
  await rm(dirname(dirname(folders.pop() ?? '')), { recursive: true, force: true });
  expect((await send('/echo', 'hello')).status).toBe(200);
});
