import { spawn } from 'node:child_process';
import { buffer, text } from 'node:stream/consumers';
import { expect, test } from 'vitest';
import { serve } from '../servers_for_test';
import { openTvStream } from './tv_stream';

const CAMERA =
  '-nostdin -loglevel fatal -f lavfi -i testsrc=size=64x64:rate=10 -t 2 -c:v libx264 -preset ultrafast -f flv pipe:1';
/** Bytes, once for each connection. */
const HEADER = 13;
const TIMES = '-loglevel fatal -copyts -i pipe:0 -c copy -f framecrc pipe:1';

test('a TV sees a stream that breaks off go on, from where it is by then', async () => {
  const asked: string[] = [];
  const film = await buffer(spawn('ffmpeg', CAMERA.split(' ')).stdout);
  const { host } = await serve(({ url = '' }, response) => {
    asked.push(url);
    if (asked.length === 2) response.writeHead(404);
    // Servers keep their viewers while an anchor is away for a moment. Then only the times begin anew.
    else response.write(Buffer.concat([film, film.subarray(HEADER)]));
    response.end();
  });
  let known = 0;
  const address = await openTvStream(async () => `http://${host}/${++known}`, '127.0.0.1');
  const reader = spawn('ffmpeg', TIMES.split(' '));
  const times = text(reader.stdout);
  const leaving = new AbortController();
  const tv = await fetch(address, { signal: leaving.signal });
  const watch = async () => {
    for await (const piece of tv.body ?? []) {
      reader.stdin.write(piece);
      if (asked.length > 3) leaving.abort();
    }
  };
  await watch().catch(() => reader.stdin.end());
  expect(asked.slice(0, 3)).toEqual(['/1', '/2', '/3']);
  const shown = [...(await times).matchAll(/^0,\s*(\d+)/gm)].map(([, time]) => Number(time) / 90_000);
  expect(shown.length).toBeGreaterThan(75);
  const steps = shown.slice(1).map((time, index) => time - shown[index]);
  expect([Math.min(...steps) > 0.05, Math.max(...steps) < 2]).toEqual([true, true]);
}, 30_000);
