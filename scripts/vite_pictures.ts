// Small copies of the app's pictures, which the host hands to browsers that read them; one file with those that the
// service worker keeps, so that they show without a network; and in the script itself those of the first screen, which
// would else wait behind its requests.
import { readFile, readdir, writeFile } from 'node:fs/promises';
import { extname, join, sep } from 'node:path';
import sharp, { type WebpOptions } from 'sharp';
import type { Plugin } from 'vite';
import { SMALL_COPY } from '../host/site.ts';

/** Addresses, and the pictures as data addresses. */
export const KEPT_PICTURES = 'kept_pictures.json';

const FOLDER = join(import.meta.dirname, '../app/public');
const KEPT = /^assets\/images\/gold\//;
/** Every first visit fetches some, and browsers want PNGs. */
const LAUNCHER_ICON = /^icons\//;
/** Bytes. Larger ones are decoration. */
const MOST_KEPT = 10_000;
/** Bytes. These fill a screen, where nobody sees a coarser grain. */
const LARGE = 50_000;
/** Stands in for every cover that doesn't come. */
const DEFAULT_COVER = 'assets/images/gold/cover.jpg';
/** What stands on the first screen whatever the backend answers. */
const FIRST = [
  'home/BG2.png',
  'home/home_icon_search2.png',
  'personal_center/origin_profile.png',
  'home/tabar_home_selected.png',
  'competition/tabar_game_normal.png',
  'home/tabar_video_normal.png',
  'home/tabar_message_normal.png',
  'home/tabar_mine_normal.png',
];

export function smallPictures(): Plugin {
  const copies = new Map<string, Buffer>();
  const kept: Record<string, string> = {};
  return {
    name: 'small-pictures',
    apply: 'build',
    async config() {
      const pictures = FIRST.map(async (name) => {
        const path = `assets/images/gold/${name}`;
        const original = await readFile(join(FOLDER, path));
        return [name, dataAddress(path, original, await smallCopy(path, original))];
      });
      const first = Object.fromEntries(await Promise.all(pictures));
      return { define: { __FIRST_PICTURES__: JSON.stringify(first) } };
    },
    async buildStart() {
      const names = (await readdir(FOLDER, { recursive: true })).map((name) => name.replaceAll(sep, '/'));
      const pictures = names.filter((name) => ['.png', '.jpg', '.gif'].includes(extname(name)));
      await Promise.all(
        pictures.map(async (name) => {
          const original = await readFile(join(FOLDER, name));
          if (LAUNCHER_ICON.test(name)) {
            copies.set(name, await sharp(original).png({ palette: true, effort: 10 }).toBuffer());
            return;
          }
          const copy = await smallCopy(name, original);
          if (copy) copies.set(name + SMALL_COPY, copy);
          const { length } = copy ?? original;
          if (name !== DEFAULT_COVER && !(KEPT.test(name) && length <= MOST_KEPT)) return;
          kept[`/${name}`] = dataAddress(name, original, copy);
        }),
      );
      this.emitFile({
        type: 'asset',
        name: KEPT_PICTURES,
        source: JSON.stringify(Object.fromEntries(Object.entries(kept).sort())),
      });
    },
    async writeBundle({ dir = '' }) {
      await Promise.all([...copies].map(([name, copy]) => writeFile(join(dir, name), copy)));
    },
  };
}

/** Undefined where the original is small already. */
async function smallCopy(name: string, original: Buffer): Promise<Buffer | undefined> {
  const copy = await sharp(original, { animated: true }).webp(settingsFor(name, original)).toBuffer();
  return copy.length < original.length ? copy : undefined;
}

function dataAddress(name: string, original: Buffer, copy: Buffer | undefined): string {
  const type = copy ? 'webp' : extname(name).slice(1).replace('jpg', 'jpeg');
  return `data:image/${type};base64,${(copy ?? original).toString('base64')}`;
}

function settingsFor(name: string, { length }: Buffer): WebpOptions {
  if (name.endsWith('.gif')) return { lossless: true };
  return { quality: length > LARGE ? 35 : 82, alphaQuality: 90, effort: 6 };
}
