// The server beside the app: which address leads where.
import type { IncomingMessage } from 'node:http';
import { type Duplex, PassThrough } from 'node:stream';
import fastify, { type FastifyInstance, type FastifyReply, type FastifyRequest } from 'fastify';
import { castingRoutes } from './casting/casting';
import { clipRoutes } from './clips';
import { forward, prepareForwarding, relocated } from './forward';
import { refuseSocket } from './forward_socket';
import { KnownHosts, STARTING } from './known_hosts';
import { log } from './log';
import { MediaWork } from './media/media_work';
import { answerAsUsual, isForSocket } from './other_upgrades';
import { Publishing } from './publish/publishing';
import { pushRoutes } from './push';
import { Relay } from './relay';
import { refuseRepetitions } from './repetitions';
import { MOST_AT_ONCE, limitRequests } from './request_limit';
import { sandboxed } from './sandbox';
import { texts } from './schema';
import type { Settings } from './settings';
import { SignedIn } from './signed_in';
import { TO_BEGIN, limitTimes } from './time_limits';
import { signVideoPath } from './video_address';
import { voiceRoutes } from './voice';
import { webPageRoutes } from './web_page';
import { wechatRoutes } from './wechat';

/**
 * `site` serves the app itself: the built files, or the sources while one develops. `isTaken` tells of sockets that it
 * serves too.
 */
export async function createHost(
  settings: Settings,
  site: (host: FastifyInstance) => Promise<void>,
  isTaken: (socket: IncomingMessage) => boolean = () => false,
) {
  const host = createServer(settings);
  limitTimes(host);
  limitRequests(host);
  const known = new KnownHosts(settings.streamHosts, settings.apiUrl, host.log);
  const look = setTimeout(() => known.look(), STARTING);
  host.addHook('onClose', async () => clearTimeout(look));
  const relay = new Relay(known, host.log);
  const signedIn = new SignedIn(settings.apiUrl);
  const publishing = new Publishing(settings.apiUrl, signedIn, known, host.log);

  // An answer may be out before all of the body has come. The rest is read: the connection's next request follows it.
  host.addHook('onResponse', async ({ raw }) => void raw.resume());
  // Many CDNs keep an answer that says nothing of it, and know it by its address alone: the next user would get this
  // one's. What is relayed is the same for everybody who knows its address.
  host.addHook('onSend', async ({ url, headers }, reply) => {
    const mayBeKept = url.startsWith('/relay/')
      ? !isLive(reply)
      : reply.hasHeader('cache-control') && !headers.authorization;
    if (!mayBeKept) reply.header('cache-control', 'no-store');
  });
  // For load balancers.
  host.get('/health', async () => 'ok');
  await prepareForwarding(host, known);
  host.register(async (scope) => {
    refuseRepetitions(scope);
    // Bodies go on as they arrive.
    scope.removeAllContentTypeParsers();
    scope.addContentTypeParser('*', (_request, body, done) => done(null, apart(body)));
    const api = new URL(settings.apiUrl);
    const apiPath = ({ href }: URL) =>
      href.startsWith(api.href) ? `/api/${href.slice(api.href.length)}` : href;
    scope.all('/api/*', (request, reply) => {
      const path = request.url.slice('/api/'.length);
      return forward(request, reply, settings.apiUrl, path, {
        responseHeaders: (headers) => {
          const answered = relocated(headers, new URL(`./${path}`, api), apiPath);
          return isOwnPage(request, settings) ? answered : sandboxed(answered);
        },
      });
    });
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
  const media = new MediaWork(host, signedIn);
  voiceRoutes(media);
  clipRoutes(media, settings.apiUrl);
  const pauseBroadcasts = () => publishing.close();
  // For whoever stops the host.
  host.decorate('pauseBroadcasts', pauseBroadcasts);
  host.addHook('preClose', pauseBroadcasts);
  await site(host);

  const takeSocket = async (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    if (request.url?.startsWith('/relay/')) await relay.socket(request, socket, head);
    else if (publishing.isMeant(request)) await publishing.socket(request, socket, head);
    else refuseSocket(socket, 404);
  };
  // Newer versions of Node ask which requests are meant for sockets.
  Object.assign(host.server, { shouldUpgradeCallback: isForSocket });
  host.server.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    if (!isForSocket(request)) {
      answerAsUsual(host.server, request, socket, head);
      return;
    }
    // Node takes its own listener away here, and a socket without one ends the process when its phone drops it.
    socket.on('error', () => socket.destroy());
    if (isTaken(request)) return;
    takeSocket(request, socket, head).catch((fault) => {
      host.log.error(fault);
      refuseSocket(socket, 502);
    });
  });
  return host;
}

/** A cache would go on reading a stream after its last viewer. Pictures, too, may come without a length. */
function isLive(reply: FastifyReply) {
  const isPicture = `${reply.getHeader('content-type')}`.startsWith('image/');
  return reply.statusCode === 200 && !isPicture && !reply.hasHeader('content-length');
}

/** The pages that the operator's settings name answer the app that has opened them. */
function isOwnPage({ url }: FastifyRequest, { shown }: Settings) {
  const pages = [shown.wechatAuthorizeUrl, shown.wechatPayUrl, shown.sharingUrl];
  return pages.includes(url.split('?')[0]);
}

/** Whoever refuses a body destroys it, and with the request itself would go the connection that brings the answer. */
function apart(body: IncomingMessage) {
  const copy = new PassThrough();
  body.once(
    'close',
    () => body.complete || copy.destroy(new DOMException('The phone has left', 'AbortError')),
  );
  // The rest is read all the same, so that the request comes to its end.
  return body.pipe(copy).once('close', () => body.resume());
}

function createServer({ tls }: Settings): FastifyInstance {
  const options = { logger: log, forceCloseConnections: true, routerOptions: { maxParamLength: 10_000 } };
  if (!tls) return fastify(options);
  const https = {
    ...tls,
    handshakeTimeout: TO_BEGIN,
    settings: { maxConcurrentStreams: MOST_AT_ONCE },
    // For WebSockets, and for whoever doesn't speak HTTP/2.
    allowHTTP1: true,
  };
  // Both kinds of requests behave alike here, which the types don't know.
  return fastify({ ...options, http2: true, https }) as unknown as FastifyInstance;
}
