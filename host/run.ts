// Lets a host listen until it is told to end.
import { Server } from 'node:tls';
import { isatty } from 'node:tty';
import type { FastifyInstance } from 'fastify';
import { outliveFaults } from './outlive';
import { type Settings, readSettings } from './settings';
import { stopper } from './stop';

/** What hinders the start is told in one line. */
export async function run(create: (settings: Settings) => Promise<FastifyInstance>) {
  try {
    const settings = readSettings();
    const host = await create(settings);
    const stop = stopper(host);
    let stopping: Promise<void> | undefined;
    // Often comes twice: a terminal or systemd tells all processes, and npm passes on what it hears.
    const end = () => (stopping ??= stop().finally(() => process.exit()));
    for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, end);
    // Node undoes what `nohup` has set. Whoever has nothing of a terminal needn't end with it.
    process.on('SIGHUP', [0, 1, 2].some(isatty) ? end : () => {});
    await host.listen({ port: settings.port, host: '' });
    outliveFaults((fault) => host.log.error(fault));
    const { server } = host;
    // Certificates are renewed while the host runs. A fault leaves the present one.
    if (server instanceof Server)
      setInterval(() => {
        const { tls } = readSettings();
        if (tls) server.setSecureContext(tls);
      }, 3_600_000).unref();
    console.log('host ready');
  } catch (fault) {
    const { code, port, message = fault } = Object(fault);
    console.error(code === 'EADDRINUSE' ? `Port ${port} is taken. PORT sets another one.` : message);
    process.exit(1);
  }
}
