// The pictures that the simulated picture host serves, and the list of them for whoever seeds its data.
import { badgePictures } from './world_badges';
import { crestPictures } from './world_crests';
import { facePictures } from './world_faces';
import { scenePictures } from './world_scenes';
import { warePictures } from './world_wares';
import type { Picture } from './render';

const home = 'backend/pictures/images/';

export async function worldPictures(): Promise<Picture[]> {
  const pictures = [
    ...badgePictures(),
    ...crestPictures(),
    ...facePictures(),
    ...scenePictures(),
    ...warePictures(),
  ];
  const counts: Record<string, number> = {};
  for (const { path } of pictures) {
    // Pictures with this ending are made as well but left out of the counts.
    if (path.endsWith('_500.jpg')) continue;
    // Relies on each path starting with `home`: `backend/pictures/images/gift/3.png` is counted
    // under `gift`. A path with another start would be cut in the wrong place.
    const folder = path.slice(home.length, path.lastIndexOf('/'));
    counts[folder] = (counts[folder] ?? 0) + 1;
  }
  const list: Picture = {
    path: 'backend/pictures/index.json',
    make: () => Buffer.from(JSON.stringify({ counts }, null, 2) + '\n'),
  };
  return [...pictures, list];
}
