// The media server, a process of its own so that it can be restarted: takes RTMP, gives RTMP and HTTP-FLV.
// It names to its parent every stream that somebody watches: at once, and again for as long as they do.
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import NodeMediaServer, { type Session } from 'node-media-server';
import { settings } from './settings';

const REMIND_EVERY = 20_000;

// It writes a line for every session.
console.log = () => {};

const server = new NodeMediaServer({
  bind: settings.listenOn,
  rtmp: { port: settings.rtmpPort },
  http: { port: settings.flvPort },
  store: { path: join(tmpdir(), `media-${settings.rtmpPort}`) },
  webadmin: { enable: false },
});

const watching = new Set<Session>();
server.on('postPlay', (session) => {
  watching.add(session);
  process.send?.(session.streamName);
});
server.on('donePlay', (session) => watching.delete(session));
setInterval(() => {
  for (const name of new Set([...watching].map((session) => session.streamName))) process.send?.(name);
}, REMIND_EVERY);

process.on('disconnect', () => process.exit());
await server.run();
