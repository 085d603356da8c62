// The built app with a simulated backend, for a test file or a benchmark.
import { startBackend, startHost } from '../scripts/servers';
import { freePorts } from '../scripts/free_ports';

const TRIES = 3;

/** Another program may take a port in the last moment: then others are tried. */
export async function startServers({ fromSources = false } = {}, tries = TRIES) {
  const port = await freePorts(4);
  const starting = [startBackend({ port }), startHost({ port, fromSources })] as const;
  const [backend, host] = await Promise.allSettled(starting);
  if (backend.status === 'fulfilled' && host.status === 'fulfilled') {
    return { port, backend: backend.value, host: host.value };
  }
  // The one that has started would outlive the tests.
  for (const server of [backend, host]) if (server.status === 'fulfilled') await server.value.stop();
  if (tries === 1) throw new Error('The servers of the test did not start, see above');
  return startServers({ fromSources }, tries - 1);
}
