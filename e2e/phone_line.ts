// A phone's line to the servers, which may be slow, or die without a word: no end of its connections hears of that.
import { once } from 'node:events';
import { type AddressInfo, type Socket, connect, createServer } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';

interface Connection {
  phone: Socket;
  host: Socket;
  /** What it was opened for: "GET /path". */
  request: string;
  isDead: boolean;
}

/** Both ends stay open, and nobody reads. */
const never = new Promise<void>(() => {});

export async function openLine(to: string) {
  const connections = new Set<Connection>();
  let freeAt = 0;
  let doomed: { request: string; onDeath: () => void } | null = null;
  const line = {
    address: '',
    /** For all that the phone sends. */
    bytesPerSecond: Infinity,
    /** Who connects meanwhile is never answered, not even later. */
    isDeadSpot: false,
    /** All connections, or those that were opened for `request`. */
    die(request = '') {
      for (const connection of connections) connection.isDead ||= connection.request.startsWith(request);
    },
    /** The next one, while the host's first word is on its way. Resolves then. */
    dieUnanswered: (request: string) =>
      new Promise<void>((resolve) => (doomed = { request, onDeath: resolve })),
    /** The phone has another network now. Its servers hear nothing of that. */
    change() {
      line.die();
      for (const { phone } of connections) phone.resetAndDestroy();
    },
    close() {
      server.close();
      for (const { phone, host } of connections) for (const end of [phone, host]) end.destroy();
    },
  };

  const send = async (connection: Connection) => {
    const { phone, host } = connection;
    for await (const bytes of phone) {
      connection.request ||= String(bytes);
      freeAt = Math.max(freeAt, performance.now()) + (1000 * bytes.length) / line.bytesPerSecond;
      await pause(freeAt - performance.now());
      if (connection.isDead) await never;
      host.write(bytes);
    }
    if (!connection.isDead) host.end();
  };
  const answer = async (connection: Connection) => {
    const { phone, host } = connection;
    for await (const bytes of host) {
      if (doomed && connection.request.startsWith(doomed.request)) {
        connection.isDead = true;
        doomed.onDeath();
        doomed = null;
      }
      if (connection.isDead) await never;
      phone.write(bytes);
    }
    if (!connection.isDead) phone.end();
  };

  const server = createServer({ allowHalfOpen: true }, (phone) => {
    const host = connect({ port: Number(new URL(to).port), host: '127.0.0.1', allowHalfOpen: true });
    const connection = { phone, host, request: '', isDead: line.isDeadSpot };
    connections.add(connection);
    for (const [end, other] of [
      [phone, host],
      [host, phone],
    ]) {
      end.on('error', () => {});
      end.on('close', () => connection.isDead || other.destroy());
    }
    send(connection).catch(() => {});
    answer(connection).catch(() => {});
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');
  line.address = `http://localhost:${(server.address() as AddressInfo).port}`;
  return line;
}
