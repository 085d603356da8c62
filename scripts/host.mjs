// `npm run host`: the host alone, as beside a real backend.
import { existsSync } from 'node:fs';
import { run } from './setup.mjs';

if (!existsSync('dist/app') && !run('npm', ['run', 'build'])) process.exit(1);

const { register } = await import('tsx/esm/api');
register();
await import('../host/main.ts');
