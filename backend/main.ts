// Starts the simulated backend. Settings are environment variables; see settings.ts.
import { outliveFaults } from '../host/outlive';
import { createBackend } from './server';
import { filmShots } from './clips/reels';
import { settings } from './settings';
import { Streams } from './streams';

const streams = new Streams();
const { server, services } = await createBackend(streams);
services.tv.listen();
await server.listen({ port: settings.httpPort, host: settings.listenOn });
console.log('backend ready');
outliveFaults();
// Short videos are then there as soon as somebody looks at them.
filmShots().catch((error) => console.error('No short videos:', error));

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => {
    streams.close();
    void server.close().then(() => process.exit());
  });
}
