// How every part of the backend refuses a request.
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

/** A proxy on this machine names the one it speaks for. */
export async function refuseStrangers({ socket, headers }: FastifyRequest) {
  const isLocal = ['127.0.0.1', '::1', '::ffff:127.0.0.1'].includes(socket.remoteAddress ?? '');
  if (!isLocal || 'x-forwarded-for' in headers) throw new Refusal('only from this machine', 403);
}
