// Serves the built app.
import { createHash } from 'node:crypto';
import { readFileSync, readdirSync } from 'node:fs';
import { join, sep } from 'node:path';
import { gzipSync } from 'node:zlib';
import fastifyStatic from '@fastify/static';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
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

/** Browsers follow twenty redirects. */
const MOST_TRIES = 15;

/** Added to a picture's name, it names a copy that is smaller and that most browsers read. */
export const SMALL_COPY = '.webp';

export function builtSite(folder: string, shown: PublicSettings) {
  const read = (name: string) => readFileSync(join(folder, name), 'utf8');
  const page = withSettings(read('index.html'), shown);
  const ownScripts = [...page.matchAll(/<script(?: type="importmap")?>(.*?)<\/script>/gs)].map(
    ([, script]) => `'sha256-${sha256(script, 'base64')}'`,
  );
  const manifest = {
    ...JSON.parse(read('manifest.webmanifest')),
    name: shown.appName,
    short_name: shown.appName,
  };
  const pageHeaders = {
    'content-type': 'text/html; charset=utf-8',
    'content-security-policy': policy(ownScripts),
  };
  // The worker brings the page that it keeps: one that it fetched could be of another release than its files.
  const keptPage = JSON.stringify({ text: page, headers: pageHeaders });
  const worker = `self.page=${keptPage};${read('service_worker.js')}`;
  const version = sha256(worker, 'hex').slice(0, 12);

  const smallCopies = new Set(
    readdirSync(join(folder, 'assets'), { recursive: true, encoding: 'utf8' })
      .filter((name) => name.endsWith(SMALL_COPY))
      .map((name) => name.replaceAll(sep, '/')),
  );

  const sendPage = sender(page, pageHeaders);

  return async (host: FastifyInstance) => {
    host.addHook('onSend', async (_request, reply) => void reply.header('x-content-type-options', 'nosniff'));
    host.get('/', sendPage);
    // The files below refuse this one.
    host.get('//', sendPage);
    host.get('/index.html', sendPage);
    host.get(
      '/service_worker.js',
      sender(`self.version='${version}';${worker}`, { 'content-type': 'text/javascript; charset=utf-8' }),
    );
    host.get(
      '/manifest.webmanifest',
      sender(JSON.stringify(manifest), { 'content-type': 'application/manifest+json; charset=utf-8' }),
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
      const [path, tries] = request.url.split('?again=');
      if (path.startsWith(`/${HASHED_FOLDER}/`) && Number(tries ?? 0) < MOST_TRIES) {
        return askAgain(reply, `${path}?again=${Number(tries ?? 0) + 1}`);
      }
      const navigation = request.method === 'GET' && request.headers.accept?.includes('text/html');
      return navigation ? sendPage(request, reply) : reply.code(404).send();
    });
  };
}

/** Answers with a text that stays the same for as long as the host runs. */
function sender(text: string, headers: Record<string, string>) {
  const short = gzipSync(text);
  return (request: FastifyRequest, reply: FastifyReply) => {
    reply.headers({ ...headers, 'cache-control': 'no-cache', vary: 'accept-encoding' });
    const isShort = request.headers['accept-encoding']?.includes('gzip');
    return isShort ? reply.header('content-encoding', 'gzip').send(short) : reply.send(text);
  };
}

/**
 * While hosts are updated one after another, a page of the new release asks old ones for its scripts. The next host
 * behind the same address may have them.
 */
function askAgain(reply: FastifyReply, address: string) {
  // Kept for a moment, since the app fetches a script before it imports it.
  reply.header('cache-control', 'private, max-age=5');
  // On the same connection, some load balancers would lead to the same host.
  if (reply.request.raw.httpVersionMajor === 1) reply.header('connection', 'close');
  return reply.redirect(address);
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
