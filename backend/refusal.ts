// What every part of the backend needs to refuse a request and to tell the time.
import type { FastifyRequest } from 'fastify';

/** The request is refused with this status and message. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly status = 400,
  ) {
    super(message);
  }
}

export const unixNow = () => Math.floor(Date.now() / 1000);

/** As clocks in China show it: "2025-06-01T20:45:00.000Z". */
export const chinaTime = (time: number) => new Date((time + 8 * 3600) * 1000).toISOString();

/** A proxy on this machine names the one it speaks for. */
export async function refuseStrangers({ socket, headers }: FastifyRequest) {
  const isLocal = ['127.0.0.1', '::1', '::ffff:127.0.0.1'].includes(socket.remoteAddress ?? '');
  if (!isLocal || headers['x-forwarded-for']) throw new Refusal('only from this machine', 403);
}
