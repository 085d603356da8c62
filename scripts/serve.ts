// Builds the app when its sources are newer, then runs the host and the simulated backend until they are stopped.
import { spawnSync } from 'node:child_process';
import { existsSync, readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { makeClips } from '../backend/clips/clips';
import { readSettings } from '../host/settings';
import { startBackend, startHost } from './servers';

const BUILT = 'dist/app/.vite/manifest.json';
const SOURCES = [
  'app',
  'package-lock.json',
  'vite.config.ts',
  'scripts/vite_app.ts',
  'scripts/vite_pictures.ts',
];

const fromSources = process.argv.includes('--dev');
if (!fromSources && !isBuilt() && spawnSync('npm', ['run', 'build'], { stdio: 'inherit' }).status !== 0)
  process.exit(1);

const { port, tls } = readSettings();
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => process.exit());
try {
  await makeClips();
  const servers = await Promise.all([startBackend({ port, fromSources }), startHost({ port, fromSources })]);
  console.log(`\nReady: ${tls ? 'https' : 'http'}://localhost:${port}\n`);
  await Promise.race(servers.map((server) => server.ended));
  console.error('A server has ended.');
} catch (error) {
  console.error(error instanceof Error ? error.message : error);
}
process.exit(1);

function isBuilt() {
  return existsSync(BUILT) && SOURCES.every((source) => changedAt(source) <= statSync(BUILT).mtimeMs);
}

function changedAt(path: string): number {
  const { mtimeMs } = statSync(path);
  if (!statSync(path).isDirectory()) return mtimeMs;
  return Math.max(mtimeMs, ...readdirSync(path).map((name) => changedAt(join(path, name))));
}
