// A live stream in the form that every TV plays. FLV is for browsers; the same pictures and sound travel here in
// MPEG-TS. The TV comes to a port of this process, so it needs neither the host's certificate nor its balancer.
import { spawn } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';

export const TV_KIND = 'video/mpeg';
/** Ends the port that no TV comes to any more. */
const UNUSED_AFTER = 60_000;

const READING =
  '-nostdin -loglevel fatal -protocol_whitelist http,https,tcp,tls -rw_timeout 15000000 -analyzeduration 500000 -f flv -i';
const WRITING = '-c copy -f mpegts pipe:1';

/** The address under which a TV in the network of `hostIp` gets the stream. */
export async function openTvStream(source: string, hostIp: string): Promise<string> {
  const path = `/${randomUUID()}.ts`;
  const server = createServer((request, response) => {
    unused.refresh();
    if (request.url !== path) {
      response.writeHead(404).end();
      return;
    }
    response.writeHead(200, {
      'content-type': TV_KIND,
      'transfermode.dlna.org': 'Streaming',
      'cache-control': 'no-store',
      connection: 'close',
    });
    if (request.method === 'HEAD') response.end();
    else convert(source, response);
    response.on('close', () => unused.refresh());
  });
  const unused = setTimeout(() => {
    server.getConnections((_fault, count) => (count ? unused.refresh() : server.close()));
  }, UNUSED_AFTER);
  unused.unref();
  server.listen(0, hostIp);
  await once(server, 'listening');
  server.unref();
  const { port } = server.address() as AddressInfo;
  return `http://${hostIp}:${port}${path}`;
}

function convert(source: string, response: ServerResponse) {
  const converter = spawn('ffmpeg', [...READING.split(' '), source, ...WRITING.split(' ')], {
    stdio: ['ignore', 'pipe', 'ignore'],
  });
  converter.on('error', () => response.end());
  converter.stdout.pipe(response);
  response.on('close', () => converter.kill('SIGKILL'));
}
