// Puts a finished build in the place of the one before it. Hosts that run there go on meanwhile, and the scripts of the
// releases before stay beside the new ones, for the phones and hosts that still show them.
import { cp, readFile, readdir, rename, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import type { Plugin } from 'vite';
import { HASHED_FOLDER } from '../host/site.ts';

/** In milliseconds. */
const KEPT = 7 * 24 * 3600_000;

/** `folder` lies beside the one into which the build writes. */
export function takePlace(folder: string): Plugin {
  return {
    name: 'take-place',
    apply: 'build',
    writeBundle: {
      order: 'post',
      sequential: true,
      async handler({ dir = '' }) {
        const place = join(dir, '..', folder);
        await keepScripts(place, dir);
        const old = `${dir}.old`;
        // A build that was cut off may have left it.
        await rm(old, { recursive: true, force: true });
        await rename(place, old).catch(() => {});
        await rename(dir, place);
        await rm(old, { recursive: true, force: true });
      },
    },
  };
}

async function keepScripts(before: string, now: string) {
  const files = await readdir(join(before, HASHED_FOLDER)).catch(() => []);
  if (files.length === 0) return;
  const own = await readFile(join(before, '.vite/manifest.json'), 'utf8');
  for (const name of files) {
    const file = join(before, HASHED_FOLDER, name);
    const isOwn = own.includes(name.replace(/\.(br|gz)$/, ''));
    // A copy's time is that at which its release was replaced.
    if (isOwn || Date.now() - (await stat(file)).mtimeMs < KEPT)
      await cp(file, join(now, HASHED_FOLDER, name), { force: false, preserveTimestamps: !isOwn });
  }
}
