// The media server, a process of its own so that it can be restarted: takes RTMP, gives RTMP and HTTP-FLV.
// It tells its parent of every stream that somebody watches, at once and again for as long as they do, and of those
// that begin and end.
import type { RequestListener } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import NodeMediaServer, { type Session } from 'node-media-server';
import Rtmp from 'node-media-server/src/protocol/rtmp.js';
import { outliveFaults } from '../host/outlive';
import { MOVED, STREAM_LINE } from './liberties';
import { publishFolder } from './publish_address';
import { settings } from './settings';

export interface StreamNews {
  name: string;
  event: 'wanted' | 'begun' | 'ended';
}

const REMIND_EVERY = 20_000;
/** A stream that breaks off and comes back sooner has not ended. */
const GRACE = 2_000;

/** Of RTMP: a picture, at most. */
const LONGEST_MESSAGE = 4 * 1024 * 1024;
/** Of a stream, by one who watches: far more than players keep up with. */
const MOST_UNREAD = 8 * 1024 * 1024;
const STREAM = /^\/live\/[\w-]+\.flv(\?|$)/;

// It writes a line for every session.
console.log = () => {};

const server = new NodeMediaServer({
  bind: settings.listenOn,
  rtmp: { port: settings.rtmpPort },
  http: { port: settings.flvPort },
  store: { path: join(tmpdir(), `media-${settings.rtmpPort}`) },
  webadmin: { enable: false },
});

// The package would also let anybody publish by POST or over a socket, and ends the process with names it refuses.
const web = server.httpServer.httpServer;
const [give] = web.listeners('request') as RequestListener[];
web.removeAllListeners('request').removeAllListeners('upgrade');
web.on('request', (request, response) => {
  const { method, url = '' } = request;
  if (url.startsWith(MOVED)) {
    response.writeHead(302, { location: settings.flvUrl + url.slice(MOVED.length) }).end();
    return;
  }
  if (method !== 'GET' || !STREAM.test(url)) return response.writeHead(404).end();
  if (url.includes('line=')) {
    if (!url.split(/[?&]/).includes(STREAM_LINE) || url.split('?').length > 2)
      return response.writeHead(403).end();
    // Only pages of the server's own origin may then read the stream.
    const { setHeader } = response;
    response.setHeader = (name, value) =>
      /^access-control-/i.test(name) ? response : setHeader.call(response, name, value);
  }
  give(request, response);
});

// It would also make room for whatever lengths a client claims, until nobody else gets an answer.
const { packetAlloc, parserData, onPublish } = Rtmp.prototype;
Rtmp.prototype.packetAlloc = function () {
  if (this.parserPacket.header.length > LONGEST_MESSAGE) throw new Error('No stream');
  packetAlloc.call(this);
};
Rtmp.prototype.parserData = function (bytes) {
  try {
    return parserData.call(this, bytes);
  } catch (fault) {
    return String(fault);
  }
};

Rtmp.prototype.onPublish = function (message) {
  if (this.streamApp !== publishFolder(message.streamName)) throw new Error('Not the anchor');
  this.streamApp = 'live';
  onPublish.call(this, message);
};

const tell = (event: StreamNews['event'], { streamName: name }: Session) =>
  name && process.send?.({ name, event } satisfies StreamNews);

const watching = new Set<Session>();
server.on('postPlay', (session) => {
  watching.add(session);
  tell('wanted', session);
});
server.on('donePlay', (session) => watching.delete(session));
setInterval(() => {
  for (const session of watching) {
    tell('wanted', session);
    // All that one viewer hasn't read yet stays in memory.
    const connection = session.res ?? session.socket;
    if (connection.writableLength > MOST_UNREAD) connection.destroy();
  }
}, REMIND_EVERY);
server.on('postPublish', (session) => {
  // It is told of before it is refused.
  if (session.broadcast.publisher) return;
  session.broadcast.publishGraceMs = GRACE;
  tell('begun', session);
});
server.on('donePublish', (session) => tell('ended', session));

process.on('disconnect', () => process.exit());
// Without a parent from the start, it is undefined.
if (process.connected === false) process.exit();
await server.run();
outliveFaults();
