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
  shop: 10,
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

export type Subject = 'football' | 'basketball' | 'talk';

/** What the covers of short videos show, each by its first letter. */
const videoSubjects = 'fbffbftffbfbfftbbffbfffffbbftfbffbfffbtf';

/** Numbers of the covers that show it; every third cover is wide, the others are upright. */
export const videoCovers = (subject: Subject) =>
  Array.from({ length: pictureCounts.video }, (_, number) => number).filter(
    (number) => videoSubjects[number % videoSubjects.length] === subject[0],
  );

export const isUprightVideo = (number: number) => number % 3 !== 2;
