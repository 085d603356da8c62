// Starts the host and the simulated backend as processes of their own, which end with this one.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createInterface } from 'node:readline';
import { readSettings } from '../host/settings';

const PATIENCE = 3_000;

interface ServerOptions {
  /** The host's port; the backend takes the three that follow. */
  port: number;
  /** Serve the app from its sources, and restart what changes. */
  fromSources?: boolean;
  /** All that the host has. With null it reads those of this machine, which may lead to a real backend. */
  settings?: Record<string, string> | null;
}

export function startHost(options: ServerOptions) {
  return startServer(options.fromSources ? 'scripts/dev_host.ts' : 'host/main.ts', 'host ready', options);
}

export function startBackend(options: ServerOptions) {
  return startServer('backend/main.ts', 'backend ready', options);
}

/** Resolves when the server says that it is ready. */
async function startServer(
  file: string,
  sign: string,
  { port, fromSources = false, settings = {} }: ServerOptions,
) {
  const args = fromSources ? ['node_modules/tsx/dist/cli.mjs', 'watch', file] : ['--import', 'tsx', file];
  const child = spawn(process.execPath, args, {
    env: {
      ...process.env,
      PORT: `${port}`,
      HOST_SETTINGS: settings ? JSON.stringify({ PORT: `${port}`, ...settings }) : '',
      PORT_BACKEND: `${port + 1}`,
      PORT_RTMP: `${port + 2}`,
      PORT_FLV: `${port + 3}`,
      // The host alone reads `.env`, and what it signs the backend checks.
      VIDEO_SIGN_KEY: readSettings(settings ?? undefined).videoSignKey,
    },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const ended = once(child, 'exit');
  const endWithThis = () => child.kill();
  process.once('exit', endWithThis);
  void ended.then(() => process.off('exit', endWithThis));

  const stop = async (patience = PATIENCE) => {
    child.kill();
    const hard = setTimeout(() => child.kill('SIGKILL'), patience);
    await ended;
    clearTimeout(hard);
  };

  const ready = new Promise<void>((resolve) => {
    createInterface({ input: child.stdout }).on('line', (line) => {
      if (line === sign) resolve();
      else console.log(line);
    });
  });
  const early = ended.then(() => {
    throw new Error(`${file} ended before it was ready`);
  });
  await Promise.race([ready, early]);
  return { stop, ended };
}
