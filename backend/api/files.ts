// Uploads, and everything that is served as a file: pictures, uploads and the signed short videos.
import { randomUUID } from 'node:crypto';
import { existsSync } from 'node:fs';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { extname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import fastifyStatic from '@fastify/static';
import { Refusal, unixNow, type Api } from '../api';
import { clipFolder } from '../clips/clips';
import { makeReel } from '../clips/reels';
import { measure } from '../clips/measure';
import { settings } from '../settings';
import { md5 } from '../world/members';

/**
 * Stores uploads in a temporary folder and serves pictures, uploads and short videos. An uploaded
 * video gets a story path, and its measurements are kept in world.uploadedVideos under that path;
 * other files get an upload path. Story requests must carry a valid signature, and then come from
 * the upload folder or, failing that, from the clip folder, where makeReel prepares the file
 * first. The upload folder is removed when the server closes, so uploads don't outlive it.
 */
const pictures = fileURLToPath(new URL('../pictures/images', import.meta.url));
const SIGNATURE_LIFETIME = 6 * 3600;
const extensions = /^\.(jpe?g|png|gif|webp|mp4|mov|webm|m4a|aac|mp3)$/;

export async function fileRoutes(api: Api) {
  const { server, world } = api;
  const uploads = await mkdtemp(join(tmpdir(), 'uploads-'));
  server.addHook('onClose', () => rm(uploads, { recursive: true, force: true }));
  // Pages of another origin draw these pictures on canvases.
  server.addHook('onRequest', async (_request, reply) => {
    reply.header('access-control-allow-origin', '*');
  });
  // With serve off the plugin adds no routes of its own; it only provides reply.sendFile, and the
  // handlers below name the folder themselves.
  await server.register(fastifyStatic, { root: clipFolder, serve: false, maxAge: '1h' });

  server.get<{ Params: { '*': string } }>('/images/*', (request, reply) => {
    const name = request.params['*'];
    // The exact name goes first, so a picture that really ends in _500 is still found; otherwise
    // "a_500.jpg" falls back to "a.jpg".
    return reply.sendFile(existsSync(join(pictures, name)) ? name : withoutSize(name), pictures);
  });

  server.get<{ Params: { name: string } }>('/upload/:name', (request, reply) =>
    reply.sendFile(withoutSize(request.params.name), uploads),
  );

  server.get<{ Params: { first: string; second: string; file: string }; Querystring: { auth_key?: string } }>(
    '/story/:first/:second/:file',
    async (request, reply) => {
      const { first, second, file } = request.params;
      if (!isSigned(`${first}/${second}/${file}`, request.query.auth_key ?? ''))
        return reply.code(403).send();
      const uploaded = existsSync(join(uploads, file));
      // Has to finish before sendFile, which reads the result from clipFolder.
      if (!uploaded) await makeReel(file);
      return reply.sendFile(file, uploaded ? uploads : clipFolder);
    },
  );

  api.post('common/upload', async ({ request, member }) => {
    member();
    const part = await request.file({ limits: { fileSize: 500 * 1024 * 1024 } });
    const extension = extname(part?.filename ?? '').toLowerCase();
    if (part?.fieldname !== 'uFile' || !extensions.test(extension)) throw new Refusal('文件格式不正确');
    const name = `${randomUUID().replaceAll('-', '')}${extension}`;
    await writeFile(join(uploads, name), part.file);
    // The size limit cuts the stream short instead of failing the write, so truncation is known
    // only after writeFile has consumed it. The partial file must then be deleted.
    if (part.file.truncated) {
      await rm(join(uploads, name));
      throw new Refusal('文件大小超出上限！');
    }
    if (!/^\.(mp4|mov|webm)$/.test(extension)) return { path: `upload/${name}` };
    // The two leading segments have to be digits, since isSigned parses them and puts their
    // difference into the digest. The file itself is found by name alone.
    const path = `story/${unixNow() % 100_000}/1/${name}`;
    world.uploadedVideos.set(path, await measure(join(uploads, name)));
    return { path };
  });
}

/** "x_500.jpg" asks for x.jpg in another size; there is only one. */
const withoutSize = (name: string) => name.replace(/_500(\.\w+)$/, '$1');

/** A play address carries its time, a random digit and a digest over time, key and path. */
function isSigned(path: string, authKey: string): boolean {
  const [, first, second, word] = /^(\d+)\/(\d+)\/(\w+)/.exec(path) ?? [];
  const [time, , digest] = authKey.split('-');
  if (!word || Math.abs(unixNow() - Number(time)) > SIGNATURE_LIFETIME) return false;
  // For 12345/1/ab.mp4 the digest covers 12344, the time, the key and "ab": \w+ stops at the dot,
  // so the extension isn't signed.
  return digest === md5(`${Number(first) - Number(second)}${time}${settings.videoSignKey}${word}`);
}
