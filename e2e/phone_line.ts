// A phone's line to the servers, which may be slow, change, or die without a word: no end of a connection hears of that.
import { once } from 'node:events';
import { type AddressInfo, type Socket, connect, createServer } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';

interface Connection {
  phone: Socket;
  host: Socket;
  /** What it was last asked for: "GET /path". */
  request: string;
  isDead: boolean;
  /** It dies with the next answer. */
  onDeath?: () => void;
}

/** Both ends stay open, and nobody reads on. */
const never = new Promise<never>(() => {});

export async function openLine(to: string) {
  const connections = new Set<Connection>();
  let freeAt = 0;
  let awaited: { request: string; onDeath: () => void } | null = null;
  const line = {
    address: '',
    /** All that the phone has asked for, "GET /path" each. */
    requests: [] as string[],
    /** For all that the phone sends. */
    bytesPerSecond: Infinity,
    /** Milliseconds, each way. */
    delay: 0,
    /** Who connects meanwhile is never answered, not even later. */
    isDeadSpot: false,
    /** For so long (ms) nothing that the phone sends gets through; it comes later. */
    stall: (milliseconds: number) => void (freeAt = performance.now() + milliseconds),
    /** With all its connections, or with those that were last asked for `request`. */
    die(request?: string) {
      for (const connection of connections) connection.isDead ||= !request || connection.request === request;
    },
    /** The next connection that is asked for `request` dies with the host's answer. Resolves then. */
    loseAnswer: (request: string) => new Promise<void>((onDeath) => (awaited = { request, onDeath })),
    /** The phone has another network now. Its servers hear nothing of that. */
    change() {
      line.die();
      for (const { phone } of connections) phone.resetAndDestroy();
    },
    close() {
      server.close();
      for (const end of [...connections].flatMap(({ phone, host }) => [phone, host])) end.destroy();
    },
  };

  const later = (work: () => void) => (line.delay > 0 ? void setTimeout(work, line.delay) : work());
  const takeRequest = async (connection: Connection, bytes: Buffer) => {
    const [request] = /^[A-Z]+ [^ ?]+/.exec(String(bytes)) ?? [];
    if (request) line.requests.push((connection.request = request));
    if (request && request === awaited?.request) {
      connection.onDeath = awaited.onDeath;
      awaited = null;
    }
    freeAt = Math.max(freeAt, performance.now()) + (1000 * bytes.length) / line.bytesPerSecond;
    await pause(freeAt - performance.now());
  };
  const takeAnswer = (connection: Connection) => {
    if (!connection.onDeath) return;
    connection.isDead = true;
    connection.onDeath();
  };

  const server = createServer((phone) => {
    const host = connect(Number(new URL(to).port), '127.0.0.1');
    const connection = { phone, host, request: '', isDead: line.isDeadSpot };
    connections.add(connection);
    const carry = async (from: Socket, to: Socket, take: typeof takeRequest | typeof takeAnswer) => {
      from.on('error', () => {});
      try {
        for await (const bytes of from) {
          await take(connection, bytes);
          if (connection.isDead) await never;
          later(() => to.write(bytes));
        }
      } finally {
        if (!connection.isDead) later(() => to.end());
      }
    };
    carry(phone, host, takeRequest).catch(() => {});
    carry(host, phone, takeAnswer).catch(() => {});
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');
  line.address = `http://localhost:${(server.address() as AddressInfo).port}`;
  return line;
}
