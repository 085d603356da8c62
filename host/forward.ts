// Passes requests on to other servers as they are, and their answers back while they come.
import type { IncomingHttpHeaders } from 'node:http';
import replyFrom from '@fastify/reply-from';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { headersFor, platformOf } from './caller';
import { ANSWER_TIMEOUT, ENDLESS, connections } from './connections';
import type { KnownHosts } from './known_hosts';
import { followOutside } from './redirects';

/** What other servers may learn of a request. */
const ASKED = [
  'accept',
  'accept-encoding',
  'accept-language',
  'authorization',
  'cache-control',
  'content-length',
  'content-type',
  'if-modified-since',
  'if-none-match',
  'if-range',
  'last-event-id',
  'range',
  'user-agent',
];

/** Marks a 503 of this host's own: nothing was done. Any other may come after the deed. */
const NOT_REACHED = 'x-not-reached';

// They concern one connection only, or are settled by this server.
const PER_CONNECTION = [
  'connection',
  'keep-alive',
  'proxy-connection',
  'te',
  'upgrade',
  'trailer',
  'alt-svc',
  NOT_REACHED,
];

interface ForwardOptions {
  /** The answer may have no end, and pause; or lie outside, see redirects.ts. */
  isStream?: boolean;
  /** The headers to send, made from those of the browser. */
  requestHeaders?: (headers: IncomingHttpHeaders) => IncomingHttpHeaders;
  responseHeaders?: (headers: IncomingHttpHeaders) => IncomingHttpHeaders;
}

/** Must be there before the first `forward`. */
export async function prepareForwarding(host: FastifyInstance, known: KnownHosts) {
  await host.register(replyFrom, {
    disableCache: true,
    disableRequestLogging: true,
    undici: connections.compose(followOutside(known)),
  });
}

/** `path` goes on below `base` and can't lead out of it. */
export function forward(
  request: FastifyRequest,
  reply: FastifyReply,
  base: string,
  path: string,
  { isStream = false, requestHeaders = same, responseHeaders = same }: ForwardOptions = {},
) {
  const [, search = ''] = /\?(.*)$/s.exec(path) ?? [];
  const { origin, pathname } = new URL(base);
  return reply.from(pathname + path.replace(/\?.*$/s, ''), {
    getUpstream: () => origin,
    timeout: isStream ? ENDLESS : ANSWER_TIMEOUT,
    // The package would ask ten times more of a backend that answers 503, which is told when it has too much to do.
    retryDelay: () => null,
    queryString: () => search,
    rewriteRequestHeaders: (_request, headers) =>
      headersFor(request.raw, {
        ...only(requestHeaders(headers), 'host', ...ASKED),
        // The package leaves it out, and not every server takes a body without.
        ...(request.body ? only(request.headers, 'content-length') : {}),
        'user-agent': platformOf(request.raw) ?? headers['user-agent'],
      }),
    rewriteHeaders: (headers) => responseHeaders(without(headers, ...PER_CONNECTION)),
    onResponse: (_request, answer, { stream }) => {
      // The package would hang up on a phone that still sends, which then hears no answer. A host that stops does.
      if ('shouldKeepAlive' in answer.raw && answer.raw.shouldKeepAlive) answer.removeHeader('connection');
      answer.send(stream);
    },
    // After 502 nobody knows what the other server has done.
    onError: (failed, { error }) =>
      isUnreached(error.cause)
        ? failed.code(503).header(NOT_REACHED, 'true').send()
        : failed.code(502).send(),
  });
}

/** A redirect leads to the other server: `lead` tells where this one passes such requests on. */
export function relocated(
  { location, ...rest }: IncomingHttpHeaders,
  from: URL,
  lead: (next: URL) => string,
): IncomingHttpHeaders {
  const next = location && URL.canParse(location, from.href) ? new URL(location, from) : undefined;
  return { ...rest, ...(next && { location: lead(next) }) };
}

// EADDRNOTAVAIL: this machine has no port left for another connection there.
const UNREACHED =
  /^(ECONNREFUSED|ENOTFOUND|EAI_AGAIN|EHOSTUNREACH|ENETUNREACH|EADDRNOTAVAIL|UND_ERR_CONNECT_TIMEOUT)$/;

function isUnreached(cause: unknown): boolean {
  return cause instanceof Error && 'code' in cause && UNREACHED.test(String(cause.code));
}

export function only(headers: IncomingHttpHeaders, ...names: string[]): IncomingHttpHeaders {
  return Object.fromEntries(Object.entries(headers).filter(([name]) => names.includes(name)));
}

export function without(headers: IncomingHttpHeaders, ...names: string[]): IncomingHttpHeaders {
  return Object.fromEntries(Object.entries(headers).filter(([name]) => !names.includes(name)));
}

function same(headers: IncomingHttpHeaders) {
  return headers;
}
