// The list of covers, news, clips and banners: which scene each shows, and with whom.
import { type BasketballShot, basketballScene } from './world_basketball';
import { Dice, type Shot, shoot } from './world_cast';
import { type FootballShot, footballScene } from './world_football';
import { type StudioShot, studioScene } from './world_studio';
import type { Picture } from './render';

/** A kind of scene, and the number of the match or set. */
type Entry =
  | [kind: FootballShot, match: number]
  | [kind: `b:${BasketballShot}`, match: number]
  | [kind: `s:${StudioShot}`, set: number];

/**
 * The prefix is needed because sports share names such as `joy` and `overview`. It is cut off
 * before the call, so `b:dunk` arrives as `dunk`. The casts check nothing at run time; the `Entry`
 * type guards the lists instead. Football takes whatever is left, so a new prefix must be tested
 * before the last line.
 */
function sceneOf([kind, number]: Entry, dice: Dice): Shot {
  if (kind.startsWith('b:')) return basketballScene(dice, kind.slice(2) as BasketballShot, number);
  if (kind.startsWith('s:')) return studioScene(dice, kind.slice(2) as StudioShot, number);
  return footballScene(dice, kind as FootballShot, number);
}

/**
 * A row's place decides its file name and its seed; the number inside only picks the match. `race`
 * appears here with matches 0, 9 and 5.
 */
const football: Entry[] = [
  ['race', 0],
  ['overview', 1],
  ['joy', 7],
  ['finish', 3],
  ['solo', 4],
  ['corner', 5],
  ['challenge', 6],
  ['overview', 8],
  ['keeper', 2],
  ['race', 9],
  ['joy', 0],
  ['solo', 1],
  ['freeKick', 2],
  ['race', 5],
  ['overview', 4],
  ['challenge', 3],
  ['lineUp', 8],
  ['finish', 6],
  ['solo', 9],
  ['joy', 1],
];
const basketball: Entry[] = [
  ['b:dunk', 0],
  ['b:duel', 1],
  ['b:overview', 4],
  ['b:layup', 3],
  ['b:jumpShot', 7],
  ['b:joy', 5],
  ['b:tipOff', 6],
  ['b:dunk', 2],
  ['b:duel', 4],
  ['b:overview', 1],
  ['b:layup', 0],
  ['b:dunk', 5],
  ['b:jumpShot', 3],
  ['b:duel', 6],
  ['b:joy', 7],
  ['b:tipOff', 1],
];
const studio: Entry[] = [
  ['s:pair', 0],
  ['s:host', 1],
  ['s:commentary', 0],
  ['s:panel', 2],
  ['s:standing', 4],
  ['s:host', 3],
  ['s:commentary', 1],
  ['s:pair', 5],
  ['s:standing', 1],
  ['s:host', 0],
  ['s:pair', 4],
  ['s:panel', 3],
  ['s:host', 2],
  ['s:commentary', 3],
];
/**
 * These use the `s:` prefix as well, since the gaming shots are merged into the same table as the
 * studio ones.
 */
const esports: Entry[] = [
  ['s:gamer', 0],
  ['s:stage', 1],
  ['s:shoulder', 0],
  ['s:cup', 0],
  ['s:gamer', 1],
  ['s:shoulder', 3],
  ['s:gamer', 2],
  ['s:stage', 2],
  ['s:cup', 3],
  ['s:gamer', 3],
];
const news: Entry[] = [
  ['joy', 2],
  ['restingBall', 0],
  ['b:dunk', 3],
  ['s:standing', 0],
  ['lineUp', 1],
  ['keeper', 4],
  ['finish', 9],
  ['b:restingBall', 1],
  ['corner', 8],
  ['s:cup', 1],
  ['overview', 2],
  ['b:joy', 0],
  ['solo', 6],
  ['s:pair', 2],
  ['race', 7],
  ['b:overview', 6],
  ['challenge', 0],
  ['freeKick', 4],
  ['b:jumpShot', 2],
  ['joy', 5],
  ['s:host', 4],
  ['restingBall', 5],
  ['lineUp', 3],
  ['b:duel', 7],
  ['overview', 7],
  ['solo', 8],
  ['b:layup', 5],
  ['keeper', 9],
  ['s:stage', 0],
  ['race', 2],
];
/**
 * Place in this list also decides the shape. Index 2, `joy` with match 4, is 640 by 360, while the
 * two before it are 405 by 720. A row put in the middle reshapes clips after it, not just
 * renumbers them.
 */
const clips: Entry[] = [
  ['solo', 0],
  ['b:dunk', 6],
  ['joy', 4],
  ['race', 3],
  ['b:jumpShot', 0],
  ['keeper', 1],
  ['s:gamer', 0],
  ['finish', 7],
  ['solo', 5],
  ['b:duel', 2],
  ['joy', 9],
  ['b:layup', 4],
  ['corner', 1],
  ['challenge', 8],
  ['s:host', 5],
  ['b:joy', 3],
  ['b:tipOff', 4],
  ['freeKick', 6],
  ['restingBall', 3],
  ['b:dunk', 1],
  ['solo', 2],
  ['race', 8],
  ['joy', 6],
  ['overview', 5],
  ['solo', 7],
  ['b:duel', 5],
  ['b:restingBall', 7],
  ['joy', 3],
  ['s:cup', 2],
  ['corner', 7],
  ['b:jumpShot', 5],
  ['race', 6],
  ['joy', 8],
  ['b:dunk', 7],
  ['solo', 3],
  ['finish', 1],
  ['keeper', 7],
  ['b:layup', 6],
  ['s:shoulder', 1],
  ['challenge', 9],
];
const banners: Entry[] = [
  ['joy', 0],
  ['b:dunk', 0],
  ['race', 4],
  ['s:cup', 0],
  ['finish', 1],
  ['b:overview', 7],
];

/** Every third clip lies on its side; the others were taken with an upright phone. */
const isUpright = (index: number) => index % 3 !== 2;

export function scenePictures(): Picture[] {
  // One count runs through the folders in the order they are returned: football takes seeds 1 to
  // 20, basketball 21 to 36, and so on. Adding a football row therefore changes the seeds of the
  // later folders too.
  let seed = 0;
  const folder = (
    name: string,
    entries: Entry[],
    size: (index: number) => [number, number],
    quality = 74,
  ): Picture[] =>
    entries.map((entry, index) => {
      // The seed is taken while the list is built, not inside `make`, so the order in which
      // pictures are drawn cannot change it.
      const dice = new Dice(++seed);
      // File numbers start again at 1 in each folder, unlike the seed: index 0 becomes `01.jpg`
      // and index 39 becomes `40.jpg`.
      return {
        path: `backend/pictures/images/${name}/${String(index + 1).padStart(2, '0')}.jpg`,
        // Nothing is drawn until this is called, so building the whole list stays cheap.
        make: () => shoot(sceneOf(entry, dice), ...size(index), quality),
      };
    });
  const wide = (): [number, number] => [640, 360];
  return [
    ...folder('cover/football', football, wide),
    ...folder('cover/basketball', basketball, wide),
    ...folder('cover/studio', studio, wide),
    ...folder('cover/esports', esports, wide),
    ...folder('news', news, () => [480, 320]),
    ...folder('video', clips, (index) => (isUpright(index) ? [405, 720] : [640, 360])),
    ...folder('banner', banners, () => [1035, 420], 66),
  ];
}
