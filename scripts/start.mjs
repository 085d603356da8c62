// `npm start`: everything from a fresh clone to a running app. `npm run dev`: the same from the sources, with reloads.
import { find, installPackages, installPrograms, run } from './setup.mjs';

installPackages();
if (!find('ffmpeg')) installPrograms('ffmpeg');
process.on('SIGINT', () => {}); // The servers end first.
if (!run(process.execPath, ['--import', 'tsx', 'scripts/serve.ts', ...process.argv.slice(2)]))
  process.exit(1);
