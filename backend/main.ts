// Starts the simulated backend. Settings are environment variables; see settings.ts.
import { createBackend } from './server';
import { settings } from './settings';

const { server } = await createBackend();
await server.listen({ port: settings.httpPort, host: settings.listenOn });
console.log('backend ready');
