// Builds the app when its sources are newer, then runs the host and the simulated backend until they are stopped.
import { spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readdirSync, statSync } from 'node:fs';
import { createServer } from 'node:net';
import { join } from 'node:path';
import { makeClips } from '../backend/clips/clips';
import { readSettings } from '../host/settings';
import { startBackend, startHost } from './servers';

const BUILT = 'dist/app/.vite/manifest.json';
const SOURCES = ['app', 'scripts', 'host/site.ts', 'package.json', 'package-lock.json', 'vite.config.ts'];

/** In milliseconds; the host lets requests under way finish. */
const PATIENCE = 30_000;

const fromSources = process.argv.includes('--dev');
const servers: Awaited<ReturnType<typeof startHost>>[] = [];
const told = new Promise<void>((resolve) => {
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.once(signal, () => resolve());
});
try {
  await Promise.race([told, serve()]);
} catch (error) {
  console.error(error instanceof Error ? error.message : error);
  process.exitCode = 1;
}
await Promise.all(servers.map((server) => server.stop(PATIENCE)));
process.exit();

async function serve() {
  const { port, tls } = readSettings();
  for (const each of [port, port + 1, port + 2, port + 3]) await requireFree(each);
  const build = () => spawnSync('npm run build', { stdio: 'inherit', shell: true }).status;
  if (!fromSources && !isBuilt() && build() !== 0) throw new Error("The app wasn't built.");
  await makeClips();
  const options = { port, fromSources, settings: null };
  servers.push(...(await Promise.all([startBackend(options), startHost(options)])));
  console.log(`\nReady: ${tls ? 'https' : 'http'}://localhost:${port}\n`);
  await Promise.race(servers.map((server) => server.ended));
  throw new Error('A server has ended.');
}

async function requireFree(wanted: number) {
  const probe = createServer().listen(wanted);
  await once(probe, 'listening').catch((fault) => {
    if (fault.code !== 'EADDRINUSE') throw fault;
    throw new Error(`Port ${wanted} is taken. PORT sets others: that one and the three that follow.`);
  });
  probe.close();
  await once(probe, 'close');
}

function isBuilt() {
  return existsSync(BUILT) && SOURCES.every((source) => changedAt(source) <= statSync(BUILT).mtimeMs);
}

function changedAt(path: string): number {
  const { mtimeMs } = statSync(path);
  if (!statSync(path).isDirectory()) return mtimeMs;
  return Math.max(mtimeMs, ...readdirSync(path).map((name) => changedAt(join(path, name))));
}
