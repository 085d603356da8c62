// A network between phone and host that breaks a connection at the worst moment: the backend has done what it was asked
// for, and its answer is on the way.
import { once } from 'node:events';
import { connect, createServer, type AddressInfo } from 'node:net';

/** Breaks the first connection that brings `request` ("POST /path"), once its answer comes. */
export async function breakOnce(hostAddress: string, request: string) {
  /** How often the host was asked, and how often the phone got an answer. */
  const seen = { asked: 0, answered: 0 };
  const server = createServer((phone) => {
    const host = connect(Number(new URL(hostAddress).port), 'localhost');
    let isAwaited = false;
    phone.on('data', (piece) => {
      if (piece.includes(request)) {
        seen.asked += 1;
        isAwaited = true;
      }
      host.write(piece);
    });
    host.on('data', (piece) => {
      if (isAwaited && seen.asked === 1) {
        phone.resetAndDestroy();
        return;
      }
      if (isAwaited) seen.answered += 1;
      isAwaited = false;
      phone.write(piece);
    });
    for (const [one, other] of [
      [phone, host],
      [host, phone],
    ]) {
      one.on('error', () => {});
      one.on('close', () => other.destroy());
    }
  }).listen(0, 'localhost');
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;
  return { address: `http://localhost:${port}`, seen, stop: () => void server.close() };
}
