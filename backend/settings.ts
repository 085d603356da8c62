// Where the simulated backend listens, and the addresses under which it is reached.
import { randomUUID } from 'node:crypto';

const port = (name: string, fallback: number) => Number(process.env[name] ?? fallback);

/** The name or address that clients use for this machine. */
const publicHost = process.env.PUBLIC_HOST ?? '127.0.0.1';
const httpPort = port('PORT_BACKEND', 8081);
const rtmpPort = port('PORT_RTMP', httpPort + 1);
const flvPort = port('PORT_FLV', httpPort + 2);

export const settings = {
  /** Only a backend with a public name listens beyond this machine. */
  listenOn: process.env.PUBLIC_HOST ? '0.0.0.0' : '127.0.0.1',
  httpPort,
  rtmpPort,
  flvPort,
  seed: port('SEED', 7),
  /** See liberties.ts. */
  liberties: process.env.LIBERTIES ?? '',
  /** The key shared with whoever signs the play addresses of short videos. */
  videoSignKey: process.env.VIDEO_SIGN_KEY ?? 'demo',
  /** Known to the media server too, which lets nobody publish without it. */
  publishSecret: process.env.PUBLISH_SECRET ?? randomUUID(),
  authority: `${publicHost}:${httpPort}`,
  httpUrl: `http://${publicHost}:${httpPort}/`,
  rtmpUrl: `rtmp://${publicHost}:${rtmpPort}/live/`,
  flvUrl: `http://${publicHost}:${flvPort}/live/`,
};
