// A phone's line to the servers that takes only so many bytes a second, for all that the phone sends.
import { once } from 'node:events';
import { type AddressInfo, type Socket, connect, createServer } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';

export async function slowLine(to: string) {
  let freeAt = 0;
  /** Its ends, by those of the phone. */
  const connections = new Map<Socket, Socket>();
  const line = {
    address: '',
    bytesPerSecond: Infinity,
    /** The phone has another network now. Its servers hear nothing of that. */
    change() {
      for (const phone of connections.keys()) phone.resetAndDestroy();
    },
    close() {
      server.close();
      for (const socket of [...connections].flat()) socket.destroy();
    },
  };
  const carry = async (phone: Socket, host: Socket) => {
    for await (const bytes of phone) {
      freeAt = Math.max(freeAt, performance.now()) + (1000 * bytes.length) / line.bytesPerSecond;
      await pause(freeAt - performance.now());
      host.write(bytes);
    }
    host.end();
  };
  const server = createServer((phone) => {
    const host = connect(Number(new URL(to).port), '127.0.0.1');
    connections.set(phone, host);
    phone.on('error', () => {});
    host.on('error', () => {});
    host.on('close', () => {
      connections.delete(phone);
      phone.destroy();
    });
    host.pipe(phone);
    carry(phone, host).catch(() => {});
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');
  line.address = `http://localhost:${(server.address() as AddressInfo).port}`;
  return line;
}
