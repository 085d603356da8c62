// Starts the host and the simulated backend as processes of their own.
import { spawn, type ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { createInterface } from 'node:readline';

interface ServerOptions {
  /** The host's port; the backend takes the three that follow. */
  port: number;
  /** Serve the app from its sources, and restart what changes. */
  fromSources?: boolean;
  env?: Record<string, string>;
}

export async function startServers({ port, fromSources = false, env = {} }: ServerOptions) {
  const all = {
    ...process.env,
    PORT: `${port}`,
    PORT_BACKEND: `${port + 1}`,
    PORT_RTMP: `${port + 2}`,
    PORT_FLV: `${port + 3}`,
    ...env,
  };
  const start = (file: string) => {
    const args = fromSources ? ['node_modules/tsx/dist/cli.mjs', 'watch', file] : ['--import', 'tsx', file];
    return spawn(process.execPath, args, { env: all, stdio: ['ignore', 'pipe', 'inherit'] });
  };
  const backend = start('backend/main.ts');
  const host = start(fromSources ? 'scripts/dev_host.ts' : 'host/main.ts');
  const processes = [backend, host];
  const ended = Promise.all(processes.map(exit));

  const stop = async () => {
    for (const process of processes) process.kill('SIGTERM');
    const hard = setTimeout(() => processes.forEach((process) => process.kill('SIGKILL')), 3_000);
    await ended;
    clearTimeout(hard);
  };
  // None goes on without the other, nor without this process.
  for (const process of processes) process.once('exit', stop);
  process.once('exit', stop);

  try {
    await Promise.all([ready(backend, 'backend ready'), ready(host, 'host ready')]);
  } catch (error) {
    await stop();
    throw error;
  }
  return { backend, host, ended, stop };
}

async function ready(process: ChildProcess, sign: string) {
  if (!process.stdout) return;
  const lines = createInterface({ input: process.stdout });
  const ending = exit(process).then(() => {
    throw new Error(`A server ended before it said "${sign}"`);
  });
  const saying = new Promise<void>((resolve) => {
    lines.on('line', (line) => {
      if (line.includes(sign)) resolve();
      else console.log(line);
    });
  });
  await Promise.race([saying, ending]);
}

async function exit(process: ChildProcess) {
  if (process.exitCode === null && process.signalCode === null) await once(process, 'exit');
}
