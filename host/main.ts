// Starts the host with the built app.
import { resolve } from 'node:path';
import { createHost } from './server';
import { readSettings } from './settings';
import { builtSite } from './site';

const settings = readSettings();
const host = await createHost(settings, builtSite(resolve('dist/app'), settings.shown));
await host.listen({ port: settings.port, host: '' });
console.log('host ready');

// A request whose fault nobody has foreseen ends alone.
for (const fault of ['uncaughtException', 'unhandledRejection']) process.on(fault, console.error);
// Files on which it works go with it.
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => process.exit());
