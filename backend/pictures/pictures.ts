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

/** What the pictures of articles show. */
const newsSubjects = 'ffbtfffbftfbftfbffbftffbffbfef';

export interface Illustration {
  path: string;
  width: number;
  height: number;
}

/** Pictures for articles about football, basketball, e-sports and the rest, in this order. */
export const illustrations: Illustration[][] = [
  newsPictures('f'),
  newsPictures('b'),
  [...newsPictures('e'), ...covers('cover/esports')],
  [...newsPictures('t'), ...covers('cover/studio')],
];

function newsPictures(subject: string): Illustration[] {
  const numbers = Array.from({ length: pictureCounts.news }, (_, number) => number);
  return numbers
    .filter((number) => newsSubjects[number % newsSubjects.length] === subject)
    .map((number) => ({ path: picture('news', number), width: 480, height: 320 }));
}

function covers(kind: PictureKind): Illustration[] {
  return Array.from({ length: pictureCounts[kind] }, (_, number) => ({
    path: picture(kind, number),
    width: 640,
    height: 360,
  }));
}

export const isUprightVideo = (number: number) => number % 3 !== 2;
