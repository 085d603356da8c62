// How many drawings of each kind the picture host has, and the paths under which it serves them.
import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

const atFirst = {
  face: 60,
  'cover/football': 20,
  'cover/basketball': 15,
  'cover/esports': 10,
  'cover/studio': 10,
  'logo/football': 40,
  'logo/basketball': 30,
  news: 30,
  video: 40,
  banner: 6,
  player: 20,
};
export type PictureKind = keyof typeof atFirst;

const index = fileURLToPath(new URL('./index.json', import.meta.url));
export const pictureCounts: Record<PictureKind, number> = {
  ...atFirst,
  ...(existsSync(index) ? JSON.parse(readFileSync(index, 'utf8')).counts : {}),
};

/** The path of a picture; numbers past the last one start again. */
export function picture(kind: PictureKind, number: number): string {
  const extension = kind.startsWith('logo') || kind === 'player' ? 'png' : 'jpg';
  const name = String((number % pictureCounts[kind]) + 1).padStart(2, '0');
  return `images/${kind}/${name}.${extension}`;
}

/** Of the covers of short videos every third is wide, the others are upright. */
export const isUprightVideo = (number: number) => (number % pictureCounts.video) % 3 !== 2;
