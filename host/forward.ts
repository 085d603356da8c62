// Passes requests and sockets on to another server as they are: nothing is buffered, either side's end ends the other.
import http, { type IncomingHttpHeaders, type IncomingMessage, type ServerResponse } from 'node:http';
import https from 'node:https';
import { pipeline, type Duplex } from 'node:stream';

const CONNECT_TIMEOUT = 5_000;

// They concern one connection only. `transfer-encoding` of a request stays: it tells that there is a body.
const PER_CONNECTION = [
  'connection',
  'keep-alive',
  'proxy-connection',
  'proxy-authenticate',
  'te',
  'upgrade',
];

const agents = {
  'http:': new http.Agent({ keepAlive: true }),
  'https:': new https.Agent({ keepAlive: true }),
};

interface ForwardOptions {
  /** The headers to send, made from those of the browser. */
  requestHeaders?: (headers: IncomingHttpHeaders) => IncomingHttpHeaders;
  responseHeaders?: (headers: IncomingHttpHeaders) => IncomingHttpHeaders;
}

export function forward(
  request: IncomingMessage,
  response: ServerResponse,
  to: URL,
  options: ForwardOptions = {},
) {
  const { requestHeaders = same, responseHeaders = same } = options;
  const upstream = open(to, {
    method: request.method,
    headers: { ...requestHeaders(withoutConnection(request.headers)), 'x-forwarded-for': client(request) },
    agent: agents[to.protocol === 'https:' ? 'https:' : 'http:'],
  });
  upstream.on('response', (answer) => {
    const headers = responseHeaders(withoutConnection(answer.headers));
    response.writeHead(answer.statusCode ?? 502, headers);
    response.flushHeaders();
    pipeline(answer, response, ignore);
  });
  upstream.on('error', () => refuse(response, 502));
  response.on('close', () => upstream.destroy());
  request.pipe(upstream);
}

/**
 * Joins a browser's socket to one of another server. A browser drops a socket whose server doesn't repeat the
 * protocol that it offered, and many servers don't, so the answer repeats it for them.
 */
export function forwardSocket(request: IncomingMessage, browser: Duplex, head: Buffer, to: URL) {
  const headers = { ...without(request.headers, 'cookie', 'origin'), 'x-forwarded-for': client(request) };
  const upstream = open(to, { headers });
  upstream.on('upgrade', (answer, server, first) => {
    server.on('error', ignore);
    if (browser.destroyed) {
      server.destroy();
      return;
    }
    const offered = request.headers['sec-websocket-protocol'];
    const lines = Object.entries(answer.headers).filter(([name]) => name !== 'set-cookie');
    if (offered && !answer.headers['sec-websocket-protocol']) {
      lines.push(['sec-websocket-protocol', offered.split(',')[0].trim()]);
    }
    browser.write(
      ['HTTP/1.1 101 Switching Protocols', ...lines.map(([name, value]) => `${name}: ${value}`), '', ''].join(
        '\r\n',
      ),
    );
    browser.write(first);
    server.write(head);
    for (const socket of [server, request.socket]) {
      socket.setNoDelay(true);
      socket.setKeepAlive(true, 30_000);
    }
    // `end` still delivers what is on its way, such as the reason for closing.
    server.on('close', () => browser.end());
    browser.on('close', () => server.end());
    browser.pipe(server).pipe(browser);
  });
  upstream.on('response', (answer) => {
    answer.resume();
    const { statusCode = 502 } = answer;
    refuseSocket(browser, statusCode >= 400 ? statusCode : 502);
  });
  upstream.on('error', () => refuseSocket(browser, 502));
  browser.on('error', ignore);
  upstream.end();
}

export function refuseSocket(browser: Duplex, status: number) {
  browser.end(
    `HTTP/1.1 ${status} ${http.STATUS_CODES[status]}\r\nConnection: close\r\nContent-Length: 0\r\n\r\n`,
  );
}

export function refuse(response: ServerResponse, status: number) {
  if (response.headersSent) response.destroy();
  else response.writeHead(status).end();
}

function open(to: URL, options: http.RequestOptions) {
  const secure = to.protocol === 'https:' || to.protocol === 'wss:';
  const request = (secure ? https : http).request({
    ...options,
    protocol: secure ? 'https:' : 'http:',
    hostname: to.hostname.replace(/^\[|\]$/g, ''),
    port: to.port,
    path: to.pathname + to.search,
    headers: { ...options.headers, host: to.host },
  });
  request.on('socket', (socket) => {
    if (!socket.connecting) return;
    const timer = setTimeout(() => request.destroy(new Error('No connection')), CONNECT_TIMEOUT);
    for (const event of ['connect', 'close']) socket.once(event, () => clearTimeout(timer));
  });
  return request;
}

/** Whom the request came from: the other server sees only this one. */
function client({ headers, socket }: IncomingMessage) {
  return [headers['x-forwarded-for'], socket.remoteAddress].filter(Boolean).join(', ');
}

function withoutConnection(headers: IncomingHttpHeaders) {
  return without(headers, ...PER_CONNECTION, ...(headers.connection ?? '').toLowerCase().split(/\s*,\s*/));
}

export function without(headers: IncomingHttpHeaders, ...names: string[]): IncomingHttpHeaders {
  return Object.fromEntries(Object.entries(headers).filter(([name]) => !names.includes(name)));
}

function same(headers: IncomingHttpHeaders) {
  return headers;
}

function ignore() {}
