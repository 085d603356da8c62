import { execFileSync } from 'node:child_process';
import type { IncomingMessage } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { serve, startHost } from './servers_for_test';

let host: string;
let uploads: { headers: IncomingMessage['headers']; body: Buffer }[];
let status: number;
beforeEach(() => {
  uploads = [];
  status = 200;
});
beforeAll(async () => {
  const backend = await serve(async (request, response) => {
    // The host also asks for the configuration, ten seconds after its start.
    if (request.method === 'GET') return response.end('{"id":"1"}');
    uploads.push({ headers: request.headers, body: await buffer(request) });
    return response.writeHead(status).end('{"path":"story/1/2/x.mp4","message":"太大","code":"01004"}');
  });
  host = await startHost({ API_URL: `http://${backend.host}/` });
});

const send = (what: string, body: BodyInit) =>
  fetch(`${host}/clip/${what}`, {
    method: 'POST',
    headers: { authorization: 'token', 'x-client-platform': 'IOS' },
    body,
  });

/** As browsers record: neither a length nor an index, and odd sizes. */
function clip(seconds: number): Uint8Array<ArrayBuffer> {
  const picture = `testsrc=s=161x121:r=2:d=${seconds}`;
  const format = '-c:v libvpx -deadline realtime -g 4 -f webm -live 1 -';
  const source = ['-loglevel', 'error', '-f', 'lavfi', '-i', picture];
  return new Uint8Array(execFileSync('ffmpeg', [...source, ...format.split(' ')]));
}

const probe = (file: Buffer, what: string) =>
  execFileSync('ffprobe', ['-v', 'error', '-of', 'csv=p=0', '-show_entries', what, '-'], { input: file })
    .toString()
    .trim();

// On a busy machine ffmpeg takes its time.
vi.setConfig({ testTimeout: 90_000 });

test.each([
  [0.4, 1],
  [25.3, 3],
])('a clip of %s s has %i frames to choose from', async (seconds, count) => {
  const frames: string[] = await (await send('frames', clip(seconds))).json();
  expect(frames).toHaveLength(count);
  expect(new Set(frames).size).toBe(count);
  const picture = Buffer.from(frames.at(-1)?.split(',')[1] ?? '', 'base64');
  expect(probe(picture, 'stream=codec_name,width')).toBe('mjpeg,161');
});

test('a clip reaches the backend as an MP4, sent by its user', async () => {
  const answer = await send('upload', clip(1));
  expect(await answer.json()).toMatchObject({ path: 'story/1/2/x.mp4' });
  const [{ headers, body }] = uploads;
  expect([headers.authorization, headers['user-agent']]).toEqual(['token', 'IOS']);
  expect(body.toString('latin1')).toMatch(/name="type"\r\n\r\n12\r\n/);
  const mp4 = body.subarray(body.indexOf('ftyp') - 4);
  expect(probe(mp4, 'stream=codec_name,width,height')).toBe('h264,160,120');
});

test('what is no clip is refused, and so is what the backend refuses', async () => {
  expect((await send('frames', 'hello')).status).toBe(400);
  expect((await send('upload', 'hello')).status).toBe(400);
  expect(uploads).toEqual([]);
  for (status of [400, 201]) {
    const refusal = await send('upload', clip(1));
    expect([refusal.status, await refusal.json()]).toEqual([
      status,
      expect.objectContaining({ code: '01004' }),
    ]);
  }
});
