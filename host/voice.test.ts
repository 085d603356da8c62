import { execFileSync } from 'node:child_process';
import { beforeAll, expect, test } from 'vitest';
import { serve, startHost } from './servers_for_test';

let host: string;
beforeAll(async () => {
  const backend = await serve((_request, response) => response.end('{"id":"1"}'));
  host = await startHost({ API_URL: `http://${backend.host}/` });
});

const convert = (body: BodyInit) =>
  fetch(`${host}/voice/mp3`, { method: 'POST', headers: { authorization: 'token' }, body });

test.each([
  ['webm', '-c:a libopus -f webm'],
  ['mp4', '-c:a aac -f mp4 -movflags frag_keyframe+empty_moov'],
])('makes an MP3 of a recording in %s', async (_name, format) => {
  const recording = execFileSync('ffmpeg', `-loglevel error -f lavfi -i sine=d=1 ${format} -`.split(' '));
  const answer = await convert(new Uint8Array(recording));
  expect(answer.headers.get('content-type')).toBe('audio/mpeg');
  const mp3 = Buffer.from(await answer.arrayBuffer());
  const kind = execFileSync('ffprobe', ['-v', 'error', '-show_entries', 'format=format_name', '-'], {
    input: mp3,
  });
  expect(kind.toString()).toContain('mp3');
});

test('refuses what is no recording, and fetches nothing that it names', async () => {
  const asked: unknown[] = [];
  const other = await serve((request, response) => {
    asked.push(request.url);
    response.end();
  });
  const playlist = `#EXTM3U\n#EXT-X-TARGETDURATION:1\n#EXTINF:1,\nhttp://${other.host}/secret.ts\n#EXT-X-ENDLIST\n`;
  expect((await convert(playlist)).status).toBe(400);
  expect((await convert('')).status).toBe(400);
  expect(asked).toEqual([]);
});
