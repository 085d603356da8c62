// The host with the app's sources instead of the built app: the page follows every change.
import { readFile } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import type { FastifyInstance } from 'fastify';
import { createServer } from 'vite';
import { run } from '../host/run';
import { createHost } from '../host/server';
import type { Settings } from '../host/settings';
import { withSettings } from '../host/site';

const sources = (settings: Settings) => async (host: FastifyInstance) => {
  const vite = await createServer({
    appType: 'custom',
    server: { middlewareMode: true, hmr: { server: host.server } },
  });
  host.addHook('onClose', () => vite.close());
  host.setNotFoundHandler((request, reply) => {
    reply.hijack();
    vite.middlewares(request.raw, reply.raw, async () => {
      const file = request.url.startsWith('/gallery') ? 'app/gallery/index.html' : 'app/index.html';
      const page = withSettings(await readFile(file, 'utf8'), settings.shown);
      reply.raw.setHeader('content-type', 'text/html; charset=utf-8');
      reply.raw.end(await vite.transformIndexHtml(request.url, page));
    });
  });
};

const isVite = ({ headers }: IncomingMessage) =>
  headers['sec-websocket-protocol']?.startsWith('vite-') ?? false;

// It ends with what restarts it, which a closed terminal always ends.
process.on('SIGHUP', () => process.kill(process.pid, 'SIGTERM'));
await run((settings) => createHost(settings, sources(settings), isVite));
