// The server beside the app: which address leads where.
import { readFileSync } from 'node:fs';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import fastify, { type FastifyInstance } from 'fastify';
import { castingRoutes } from './casting/casting';
import { forward, prepareForwarding, without } from './forward';
import { refuseSocket } from './forward_socket';
import { KnownHosts } from './known_hosts';
import { MediaWork } from './media/media_work';
import { pushRoutes } from './push';
import { Relay } from './relay';
import { texts } from './schema';
import type { Settings } from './settings';
import { SignedIn } from './signed_in';
import { signVideoPath } from './video_address';
import { voiceRoutes } from './voice';
import { webPageRoutes } from './web_page';
import { wechatRoutes } from './wechat';

// Pages can't set `User-Agent`, by which the backend tells the platforms apart.
const PLATFORM = 'x-client-platform';

/** `site` serves the app itself: the built files, or the sources while one develops. */
export async function createHost(settings: Settings, site: (host: FastifyInstance) => Promise<void>) {
  const host: FastifyInstance = fastify({
    https: settings.tls
      ? { key: readFileSync(settings.tls.key), cert: readFileSync(settings.tls.cert) }
      : null,
    forceCloseConnections: true,
    routerOptions: { maxParamLength: 10_000 },
  });
  const known = new KnownHosts(settings.streamHosts, settings.apiUrl);
  const relay = new Relay(known);

  await prepareForwarding(host);
  host.register(async (scope) => {
    // Bodies go on as they arrive.
    scope.removeAllContentTypeParsers();
    scope.addContentTypeParser('*', (_request, body, done) => done(null, body));
    scope.all('/api/*', (request, reply) =>
      forward(request, reply, settings.apiUrl, request.url.slice('/api/'.length), {
        requestHeaders: (headers) => ({
          ...without(headers, 'cookie', PLATFORM),
          ...(headers[PLATFORM] && { 'user-agent': String(headers[PLATFORM]) }),
        }),
      }),
    );
    scope.all('/relay/*', (request, reply) => relay.request(request, reply));
  });
  host.get<{ Querystring: { path: string } }>(
    '/sign/video',
    { schema: { querystring: texts('path') } },
    (request) => ({
      path: signVideoPath(request.query.path, settings.videoSignKey),
    }),
  );
  host.register(wechatRoutes, settings);
  host.register(pushRoutes, settings);
  host.register(webPageRoutes, known);
  host.register(castingRoutes, settings);
  voiceRoutes(new MediaWork(host, new SignedIn(settings.apiUrl)));
  await site(host);

  // Sockets that another listener serves are left alone; the server ends those that nobody takes.
  host.server.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    // Node takes its own listener away here, and a socket without one ends the process when its phone drops it.
    socket.on('error', () => socket.destroy());
    if (request.url?.startsWith('/relay/')) relay.socket(request, socket, head);
    else if (request.headers['sec-websocket-protocol'] !== 'vite-hmr') refuseSocket(socket, 404);
  });
  return host;
}
