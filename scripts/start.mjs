// `npm start`: everything from a fresh clone to a running app. `npm run dev`: the same from the sources, with reloads.
import { find, installPackages, installPrograms } from './setup.mjs';

installPackages();
if (!find('ffmpeg') && !installPrograms('ffmpeg')) process.exit(1);

const { register } = await import('tsx/esm/api');
register();
await import('./serve.ts');
