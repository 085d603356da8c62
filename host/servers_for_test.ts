// Small servers and a host between them, which end with the test file.
import { once } from 'node:events';
import { createServer, type RequestListener } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll } from 'vitest';
import { createHost } from './server';
import { readSettings } from './settings';

const endings: (() => unknown)[] = [];
afterAll(async () => {
  for (const end of endings.reverse()) await end();
});

export async function serve(answer: RequestListener) {
  const server = createServer(answer).listen(0, '127.0.0.1');
  await once(server, 'listening');
  endings.push(() => {
    server.closeAllConnections();
    server.close();
  });
  const { port } = server.address() as AddressInfo;
  return { server, host: `127.0.0.1:${port}` };
}

export async function startHost(env: Record<string, string>) {
  const host = await createHost(readSettings(env), async () => {});
  const address = await host.listen({ port: 0, host: '127.0.0.1' });
  endings.push(() => host.close());
  return address;
}
