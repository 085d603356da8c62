// A live stream in the form that every TV plays. FLV is for browsers; the same pictures and sound travel here in
// MPEG-TS. The TV comes to a port of this process, so it needs neither the host's certificate nor its balancer.
import { spawn } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import type { Caller } from '../caller';

export const TV_KIND = 'video/mpeg';
/** Ends the port that no TV comes to any more. */
const UNUSED_AFTER = 60_000;
/** How long a TV waits for a stream that has broken off: its anchor may come back. */
const LONGEST_GAP = 30_000;
const TRY_AGAIN_AFTER = 1_000;
/** Some servers give the last seconds of a stream that is over to everybody who asks. */
const LONGEST_REST = 10_000;

/**
 * An anchor who comes back soon finds the viewers still connected, and the times begin anew: `live_flv` follows them
 * back. With the threshold, it doesn't take a pause of the pictures alone for such a return.
 */
const READING =
  '-nostdin -loglevel fatal -protocol_whitelist http,https,tcp,tls -rw_timeout 15000000 -analyzeduration 500000 ' +
  '-dts_delta_threshold 3600 -f live_flv -i';
const WRITING = '-c copy -progress pipe:2 -f mpegts pipe:1';

/** Tells a TV where the stream is by now: addresses expire. */
type Source = (tv: Caller) => Promise<string>;

/** The address under which a TV in the network of `hostIp` gets the stream. */
export async function openTvStream(source: Source, hostIp: string): Promise<string> {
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
    else void convert(() => source(request), response);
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

/** Most TVs stop for good at a stream's end. So after a gap it goes on in the same answer, and so do its times. */
async function convert(source: () => Promise<string>, response: ServerResponse) {
  const leaving = new AbortController();
  response.on('close', () => leaving.abort());
  let time = 0;
  let end = Date.now() + LONGEST_GAP;
  while (Date.now() < end && !response.closed) {
    const address = await source().catch(() => '');
    const writing = ['-output_ts_offset', `${time}ms`, ...WRITING.split(' ')];
    const converter = spawn('ffmpeg', [...READING.split(' '), address, ...writing], {
      stdio: ['ignore', 'pipe', 'pipe'],
      signal: leaving.signal,
      killSignal: 'SIGKILL',
    });
    let length = 0;
    converter.stderr.on('data', (report) => {
      length = Number(/.*out_time_us=(\d+)\d{3}/s.exec(String(report))?.[1] ?? length);
    });
    converter.stdout.pipe(response, { end: false });
    await new Promise((resolve) => converter.on('error', resolve).on('close', resolve));
    if (length > 0) time += length + TRY_AGAIN_AFTER;
    if (length > LONGEST_REST) end = Date.now() + LONGEST_GAP;
    await pause(TRY_AGAIN_AFTER);
  }
  response.end();
}
