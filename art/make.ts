// Makes the pictures: `npx tsx art/make.ts [part of a path …]`. Without a filter it makes all of them.
import { mkdir, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { emojiPictures } from './emoji';
import { goldPictures } from './gold';
import { loopPictures } from './moving';
import { vectorAnimations } from './moving_vector';
import type { Picture } from './render';
import { worldPictures } from './world';

/** Each family of drawings is a module that lists its pictures. */
const families: (() => Promise<Picture[]>)[] = [
  goldPictures,
  emojiPictures,
  loopPictures,
  vectorAnimations,
  worldPictures,
];

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const filters = process.argv.slice(2);
let made = 0;

for (const family of families) {
  for (const { path, make } of await family()) {
    if (filters.length > 0 && !filters.some((filter) => path.includes(filter))) continue;
    const file = join(root, path);
    await mkdir(dirname(file), { recursive: true });
    await writeFile(file, await make());
    made++;
  }
}
console.log(`${made} pictures`);
