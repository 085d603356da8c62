// Addresses of the app's pictures.
import { Constant } from '../constant/constant';
import { reach } from '../platform/relay';

/** One of the app's own pictures: `ownPicture('home/icon_play2')`, or with its ending where it isn't a PNG. */
export function ownPicture(name: string): string {
  return `/assets/images/gold/${name}${name.includes('.') ? '' : '.png'}`;
}

/** A picture of the backend's, by its path or full address; empty for as long as nobody knows where paths lead. */
export function picture(path: string | null): string {
  if (!path) return '';
  if (/^https?:/.test(path)) return reach(path);
  return Constant.pictureUrl && reach(Constant.pictureUrl + path.replace(/^\//, ''));
}
