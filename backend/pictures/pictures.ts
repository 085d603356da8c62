// How many drawings of each kind the picture host has, and the paths under which it serves them.
import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { twoDigits } from '../world/matches';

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

const index = fileURLToPath(new URL('./images/index.json', import.meta.url));
export const pictureCounts: Record<PictureKind, number> = {
  ...atFirst,
  ...(existsSync(index) ? JSON.parse(readFileSync(index, 'utf8')) : {}),
};

/** The path of a picture; numbers past the last one start again. */
export function picture(kind: PictureKind, number: number): string {
  const extension = kind.startsWith('logo') || kind === 'player' ? 'png' : 'jpg';
  return `images/${kind}/${twoDigits((number % pictureCounts[kind]) + 1)}.${extension}`;
}
