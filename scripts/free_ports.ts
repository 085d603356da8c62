// Ports for the servers of tests and benchmarks.
import { createServer } from 'node:net';

// Linux gives those from 32,768 on to outgoing connections, at any moment.
const LOWEST = 16_000;
const WORKERS = 16;
const OF_A_WORKER = 1_000;

/** The first of some ports in a row that nobody uses. Test files that run side by side choose from different ones. */
export async function freePorts(count: number): Promise<number> {
  const worker = Number(process.env.VITEST_POOL_ID ?? 0) % WORKERS;
  const first = LOWEST + worker * OF_A_WORKER + Math.floor(Math.random() * (OF_A_WORKER - count));
  const free = await Promise.all(Array.from({ length: count }, (_, index) => isFree(first + index)));
  return free.every(Boolean) ? first : freePorts(count);
}

function isFree(port: number) {
  return new Promise<boolean>((resolve) => {
    const server = createServer();
    server.once('error', () => resolve(false));
    server.listen(port, () => server.close(() => resolve(true)));
  });
}
