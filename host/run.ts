// Lets a host listen until it is told to end.
import type { FastifyInstance } from 'fastify';
import { outliveFaults } from './outlive';
import type { Settings } from './settings';
import { stopper } from './stop';

/** What hinders the start is told in one line. */
export async function run({ port }: Settings, create: () => Promise<FastifyInstance>) {
  try {
    const host = await create();
    const stop = stopper(host);
    let stopping: Promise<void> | undefined;
    for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'])
      // The same one again ends it by force.
      process.once(signal, () => (stopping ??= stop().finally(() => process.exit())));
    await host.listen({ port, host: '' });
    outliveFaults((fault) => host.log.error(fault));
    console.log('host ready');
  } catch (fault) {
    const isTaken = fault instanceof Error && 'code' in fault && fault.code === 'EADDRINUSE';
    console.error(
      isTaken
        ? `Port ${port} is taken. PORT sets another one.`
        : fault instanceof Error
          ? fault.message
          : fault,
    );
    process.exit(1);
  }
}
