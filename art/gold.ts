// The app's own still pictures: everything drawn into assets/images/gold.
import { buttons } from './backgrounds-buttons';
import { emptyStates } from './backgrounds-empty';
import { headers } from './backgrounds-headers';
import { labels } from './backgrounds-labels';
import { appIcons } from './icons-app';
import { roomIcons } from './icons-room';
import { videoIcons } from './icons-video';
import type { Picture } from './render';

export async function goldPictures(): Promise<Picture[]> {
  return [...appIcons, ...roomIcons, ...videoIcons, ...buttons, ...labels, ...emptyStates, ...headers];
}
