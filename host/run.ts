// Lets a host listen until it is told to end.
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
    for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'])
      // Often comes twice: a terminal or systemd tells all processes, and npm passes on what it hears.
      process.on(signal, () => (stopping ??= stop().finally(() => process.exit())));
    await host.listen({ port: settings.port, host: '' });
    outliveFaults((fault) => host.log.error(fault));
    console.log('host ready');
  } catch (fault) {
    const { code, port, message = fault } = Object(fault);
    console.error(code === 'EADDRINUSE' ? `Port ${port} is taken. PORT sets another one.` : message);
    process.exit(1);
  }
}
