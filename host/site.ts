// Serves the built app.
import { createHash } from 'node:crypto';
import { readFileSync, readdirSync } from 'node:fs';
import { join, sep } from 'node:path';
import fastifyStatic from '@fastify/static';
import type { FastifyInstance, FastifyReply } from 'fastify';
import type { PublicSettings } from '../app/platform/settings';

// Rooms play streams and pictures of any https server; plain http and sockets pass the relay.
const policy = (scripts: readonly string[]) =>
  [
    "default-src 'self'",
    `script-src 'self' 'wasm-unsafe-eval' ${scripts.join(' ')}`,
    "worker-src 'self' blob:",
    "style-src 'self' 'unsafe-inline'",
    "img-src 'self' https: data: blob:",
    "media-src 'self' https: data: blob:",
    "connect-src 'self' https: ws: wss: data: blob:",
    "frame-src 'self' https:",
    "object-src 'none'",
    "base-uri 'self'",
    "frame-ancestors 'self'",
  ].join('; ');

/** Where the build puts the files whose names change with their content. */
export const HASHED_FOLDER = 'built';

/** Added to a picture's name, it names a copy that is smaller and that most browsers read. */
export const SMALL_COPY = '.webp';

export function builtSite(folder: string, shown: PublicSettings) {
  const read = (name: string) => readFileSync(join(folder, name), 'utf8');
  const page = withSettings(read('index.html'), shown);
  const ownScripts = [...page.matchAll(/<script>(.*?)<\/script>/gs)].map(
    ([, script]) => `'sha256-${sha256(script, 'base64')}'`,
  );
  const manifest = {
    ...JSON.parse(read('manifest.webmanifest')),
    name: shown.appName,
    short_name: shown.appName,
  };
  // The worker keeps the page, so other settings must make it another worker.
  const version = sha256(page, 'hex').slice(0, 12);
  const worker = `self.pageVersion='${version}';${read('service_worker.js')}`;

  const smallCopies = new Set(
    readdirSync(join(folder, 'assets'), { recursive: true, encoding: 'utf8' }).filter((name) =>
      name.endsWith(SMALL_COPY),
    ),
  );

  const send = (reply: FastifyReply, type: string, text: string) =>
    reply.header('cache-control', 'no-cache').type(`${type}; charset=utf-8`).send(text);
  const sendPage = (reply: FastifyReply) =>
    send(reply.header('content-security-policy', policy(ownScripts)), 'text/html', page);

  return async (host: FastifyInstance) => {
    host.addHook('onSend', async (_request, reply) => {
      reply.header('x-content-type-options', 'nosniff');
      reply.header('referrer-policy', 'strict-origin-when-cross-origin');
    });
    host.get('/', (_request, reply) => sendPage(reply));
    host.get('/index.html', (_request, reply) => sendPage(reply));
    host.get('/service_worker.js', (_request, reply) => send(reply, 'text/javascript', worker));
    host.get('/manifest.webmanifest', (_request, reply) =>
      send(reply, 'application/manifest+json', JSON.stringify(manifest)),
    );
    await host.register(fastifyStatic, {
      root: folder,
      index: false,
      dotfiles: 'ignore',
      preCompressed: true,
      cacheControl: false,
      setHeaders: (reply, path) => {
        const hashed = path.startsWith(join(folder, HASHED_FOLDER) + sep);
        reply.header(
          'cache-control',
          hashed ? 'public, max-age=31536000, immutable' : 'public, max-age=3600',
        );
      },
    });
    host.get<{ Params: { '*': string } }>('/assets/*', (request, reply) => {
      const name = request.params['*'];
      const copy = name + SMALL_COPY;
      const isWanted = smallCopies.has(copy) && request.headers.accept?.includes('image/webp');
      return reply.header('vary', 'accept').sendFile(`assets/${isWanted ? copy : name}`);
    });
    host.setNotFoundHandler((request, reply) => {
      const navigation = request.method === 'GET' && request.headers.accept?.includes('text/html');
      return navigation ? sendPage(reply) : reply.code(404).send();
    });
  };
}

const sha256 = (text: string, form: 'hex' | 'base64') => createHash('sha256').update(text).digest(form);

/** Hands the public settings to the app without another request. */
export function withSettings(page: string, shown: PublicSettings) {
  const data = JSON.stringify(shown).replaceAll('<', '\\u003c');
  return page
    .replace(
      '<title></title>',
      () => `<title>${shown.appName.replaceAll('&', '&amp;').replaceAll('<', '&lt;')}</title>`,
    )
    .replace('</head>', () => `<script type="application/json" id="settings">${data}</script></head>`);
}
