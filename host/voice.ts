// /voice/mp3: makes an MP3 of what a browser recorded, since browsers write formats that not every phone plays.
import { spawn } from 'node:child_process';
import type { FastifyInstance } from 'fastify';

const LARGEST = 20 * 1024 * 1024;
const LONGEST = 30_000;
const AT_ONCE = 4;
// A playlist in place of a recording would have it fetch whatever the playlist names.
const ONLY_RECORDINGS = '-protocol_whitelist pipe -format_whitelist matroska,webm,mov,mp4,m4a,ogg';
const ARGUMENTS =
  `-loglevel error ${ONLY_RECORDINGS} -i pipe:0 -vn -ac 1 -ar 44100 -b:a 64k -f mp3 pipe:1`.split(' ');

export async function voiceRoutes(host: FastifyInstance) {
  let running = 0;
  host.removeAllContentTypeParsers();
  host.addContentTypeParser('*', { parseAs: 'buffer', bodyLimit: LARGEST }, (_request, body, done) =>
    done(null, body),
  );

  host.post<{ Body: Buffer }>('/voice/mp3', async (request, reply) => {
    if (!Buffer.isBuffer(request.body) || request.body.length === 0) return reply.code(400).send();
    if (running === AT_ONCE) return reply.code(503).send();
    running += 1;
    try {
      const mp3 = await convert(request.body);
      return mp3 ? reply.type('audio/mpeg').send(mp3) : reply.code(400).send();
    } finally {
      running -= 1;
    }
  });
}

/** Null for what isn't a recording. */
function convert(recording: Buffer): Promise<Buffer | null> {
  return new Promise((resolve) => {
    const encoder = spawn('ffmpeg', ARGUMENTS, { stdio: ['pipe', 'pipe', 'ignore'], timeout: LONGEST });
    const parts: Buffer[] = [];
    encoder.stdout.on('data', (part: Buffer) => parts.push(part));
    encoder.on('error', () => resolve(null));
    encoder.on('close', (status) => resolve(status === 0 && parts.length > 0 ? Buffer.concat(parts) : null));
    // It stops reading where it finds out that this is no recording.
    encoder.stdin.on('error', () => {});
    encoder.stdin.end(recording);
  });
}
