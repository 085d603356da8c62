// Starts the host with the built app.
import { resolve } from 'node:path';
import { outliveFaults } from './outlive';
import { createHost } from './server';
import { readSettings } from './settings';
import { builtSite } from './site';

const settings = readSettings();
const host = await createHost(settings, builtSite(resolve('dist/app'), settings.shown));
await host.listen({ port: settings.port, host: '' });
console.log('host ready');

outliveFaults();
// Files on which it works go with it.
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => process.exit());
