// Puts a finished build in the place of the one before it. Hosts that run there go on meanwhile, and the scripts of the
// release before stay beside the new ones, for the phones that still show it.
import { cp, readFile, readdir, rename, rm } from 'node:fs/promises';
import { join } from 'node:path';
import type { Plugin } from 'vite';
import { HASHED_FOLDER } from '../host/site.ts';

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
        await rename(place, old).catch(() => {});
        await rename(dir, place);
        await rm(old, { recursive: true, force: true });
      },
    },
  };
}

async function keepScripts(before: string, now: string) {
  const list = (build: string) => readFile(join(build, '.vite/manifest.json'), 'utf8');
  const files = await readdir(join(before, HASHED_FOLDER)).catch(() => []);
  if (files.length === 0) return;
  const own = await list(before);
  // Built again without a change, what it had kept is still the release before.
  const isSame = own === (await list(now));
  const kept = files.filter((name) => isSame || own.includes(name.replace(/\.(br|gz)$/, '')));
  const copy = (name: string) =>
    cp(join(before, HASHED_FOLDER, name), join(now, HASHED_FOLDER, name), { force: false });
  await Promise.all(kept.map(copy));
}
