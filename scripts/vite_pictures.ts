// Small copies of the app's pictures, which the host hands to browsers that read them, and one file with those that
// the service worker keeps, so that they show without a network.
import { readFile, readdir, writeFile } from 'node:fs/promises';
import { extname, join } from 'node:path';
import sharp, { type WebpOptions } from 'sharp';
import type { Plugin } from 'vite';
import { SMALL_COPY } from '../host/site.ts';

/** Addresses, and the pictures as data addresses. */
export const KEPT_PICTURES = 'kept_pictures.json';

const FOLDER = join(import.meta.dirname, '../app/public');
const KEPT = /^assets\/images\/gold\//;
/** Bytes. Larger ones are decoration. */
const MOST_KEPT = 10_000;
/** Bytes. These fill a screen, where nobody sees a coarser grain. */
const LARGE = 50_000;
/** Stands in for every cover that doesn't come. */
const DEFAULT_COVER = 'assets/images/gold/cover.jpg';

export function smallPictures(): Plugin {
  const copies = new Map<string, Buffer>();
  const kept: Record<string, string> = {};
  return {
    name: 'small-pictures',
    apply: 'build',
    async buildStart() {
      const names = await readdir(FOLDER, { recursive: true });
      const pictures = names.filter((name) => ['.png', '.jpg', '.gif'].includes(extname(name)));
      await Promise.all(
        pictures.map(async (name) => {
          const original = await readFile(join(FOLDER, name));
          const copy = await sharp(original, { animated: true }).webp(settingsFor(name, original)).toBuffer();
          const isSmaller = copy.length < original.length;
          if (isSmaller) copies.set(name, copy);
          const smallest = isSmaller ? copy : original;
          if (name !== DEFAULT_COVER && !(KEPT.test(name) && smallest.length <= MOST_KEPT)) return;
          const type = isSmaller ? 'webp' : extname(name).slice(1).replace('jpg', 'jpeg');
          kept[`/${name}`] = `data:image/${type};base64,${smallest.toString('base64')}`;
        }),
      );
      this.emitFile({
        type: 'asset',
        name: KEPT_PICTURES,
        source: JSON.stringify(Object.fromEntries(Object.entries(kept).sort())),
      });
    },
    async writeBundle({ dir = '' }) {
      await Promise.all([...copies].map(([name, copy]) => writeFile(join(dir, name + SMALL_COPY), copy)));
    },
  };
}

function settingsFor(name: string, { length }: Buffer): WebpOptions {
  if (name.endsWith('.gif')) return { lossless: true };
  return { quality: length > LARGE ? 50 : 82, alphaQuality: 90 };
}
