// The app's own still pictures: its icon, and everything drawn into assets/images/gold.
import { buttons } from './backgrounds-buttons';
import { cards } from './backgrounds-cards';
import { emptyStates } from './backgrounds-empty';
import { headers } from './backgrounds-headers';
import { labels } from './backgrounds-labels';
import { people } from './backgrounds-people';
import { appIcons } from './icons-app';
import { launcherIcons } from './icons-launcher';
import { roomIcons } from './icons-room';
import { videoIcons } from './icons-video';
import type { Picture } from './render';

export async function goldPictures(): Promise<Picture[]> {
  const icons = [...appIcons, ...roomIcons, ...videoIcons, ...launcherIcons];
  // The lists are already built when their modules load, so a wrong glyph name fails on import,
  // before this call. It only joins them into a new array. Launcher icons carry paths under
  // public/icons, outside the gold folder.
  return [...icons, ...buttons, ...labels, ...cards, ...emptyStates, ...people, ...headers];
}
